#include "game/campaign/arms/PlayerEnter.h"

#include <algorithm>

#include "engine/assets/Template.h"
#include "game/campaign/arms/FieldGun.h"
#include "game/core/Singleton.h"
#include "game/core/Util.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

struct Way {
    PlayerEnterAnim kind;
    const char *atOnce, *onTheWay; // sounds; may be none
    const char* prop;              // in his hands until he is there
};
constexpr Way kWays[] = {
    {PlayerEnterAnim::Run, "run1", nullptr, nullptr},
    {PlayerEnterAnim::Jump, "Jump", nullptr, nullptr},
    {PlayerEnterAnim::WallEnter, nullptr, nullptr, nullptr},
    {PlayerEnterAnim::Rope, nullptr, "Cable_drop", "sheng_zi"},
    {PlayerEnterAnim::CrawlEnter, nullptr, nullptr, nullptr},
};
const Way* WayOf(PlayerEnterAnim kind) {
    const Way* found = std::ranges::find(kWays, kind, &Way::kind);
    return found == std::end(kWays) ? nullptr : found;
}

void PlaySound(const char* name) {
    if (name) AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Battle_Effect, name);
}

} // namespace

std::shared_ptr<PlayerEnter> PlayerEnter::Create(PlayerEnterAnim kind) {
    return WayOf(kind) ? std::make_shared<PlayerEnter>(kind) : nullptr;
}

PlayerEnter::PlayerEnter(PlayerEnterAnim kind) : kind_(kind) {
    const Way& way = *WayOf(kind);
    PlaySound(way.atOnce);
    const Ref<Role> hunter = Player::player->role;
    if (!way.prop || !hunter) return;
    auto prop =
        AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<ObjectTree>(std::string("Role/") + way.prop);
    if (prop) rope_ = Instantiate(prop, hunter->viewMode);
}

PlayerEnter::~PlayerEnter() {
    running_.Stop();
    if (rope_) Destroy(rope_);
}

void PlayerEnter::Run(std::function<void()> onEnd) {
    running_ = StartOnRoot(Play(std::move(onEnd)));
}

engine::Routine PlayerEnter::Play(std::function<void()> onEnd) {
    while (!Player::player->role || !Player::player->role->gun) co_await engine::NextFrame();
    const Ref<Role> hunter = Player::player->role;
    hunter->ActiveRenderer(true);
    PlaySound(WayOf(kind_)->onTheWay);
    auto clip =
        AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<AnimationClip>("PlayerEnterAnim/" + ToText(kind_));
    const auto hasArrived = std::make_shared<bool>(false); // the clip may outlive this
    if (auto gun = std::dynamic_pointer_cast<FieldGun>(hunter->gun))
        gun->PlayPlayerAnim(clip, [hasArrived] { *hasArrived = true; });
    else
        *hasArrived = true;
    while (!*hasArrived && hunter && hunter->gun) co_await engine::NextFrame();
    if (rope_) Destroy(rope_);
    IsDone = true;
    if (onEnd) onEnd();
}

} // namespace game
