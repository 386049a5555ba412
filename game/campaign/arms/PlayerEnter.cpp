#include "game/campaign/arms/PlayerEnter.h"

#include "engine/assets/Template.h"
#include "game/campaign/arms/FieldGun.h"
#include "game/campaign/arms/view/Weapon.h"
#include "game/core/Singleton.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/player/PlayerSetting.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

constexpr PlayerEnter::Way kRun{"Run", "run1"}, kJump{"Jump", "Jump"}, kWallEnter{"WallEnter"},
    kRope{"Rope", nullptr, "Cable_drop", "sheng_zi"}, kCrawlEnter{"CrawlEnter"}, kButtress{"Buttress"},
    kEnter1{"Enter1"}, kEnter2{"Enter2"}, kWithBow{"JX_Player_Enter", nullptr, nullptr, "JX_SZ_Enter", true};

template <const PlayerEnter::Way& way>
class Enters : public PlayerEnter {
  public:
    Enters() : PlayerEnter(way) {}
};
template <const PlayerEnter::Way&... ways>
bool AddAll() {
    return (EnterKinds::Add<Enters<ways>>(ways.name) && ...);
}
[[maybe_unused]] const bool knowsPlayerEnter =
    AddAll<kRun, kJump, kWallEnter, kRope, kCrawlEnter, kButtress, kEnter1, kEnter2, kWithBow>();

void PlaySound(const char* name) {
    if (name) AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Battle_Effect, name);
}

} // namespace

std::shared_ptr<PlayerEnter> PlayerEnter::Create(PlayerEnterAnim kind) {
    if (kind == PlayerEnterAnim::None) return nullptr;
    return std::dynamic_pointer_cast<PlayerEnter>(EnterKinds::Make(ToText(kind)));
}

PlayerEnter::PlayerEnter(const Way& way) : way_(way) {
    PlaySound(way.atOnce);
    const Ref<Role> hunter = Player::player->role;
    if (!way.prop || !hunter) return;
    const std::string path = std::string("Role/") + way.prop;
    if (!Assets::Exists("Assets/HotRes/" + path)) return;
    // The prop is attached below "Rig", where the clip of the arms can move it.
    const Ref<SceneObject> rig = hunter->viewMode->Child("Rig");
    if (auto prop = AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<ObjectTree>(path))
        prop_ = Instantiate(prop, rig ? rig : hunter->viewMode);
    if (prop_) prop_->name = way.prop;
}

PlayerEnter::~PlayerEnter() {
    running_.Stop();
    if (prop_) Destroy(prop_);
}

void PlayerEnter::Run(std::function<void()> onEnd) {
    running_ = StartOnRoot(Play(std::move(onEnd)));
}

Routine PlayerEnter::Play(std::function<void()> onEnd) {
    while (!Player::player->role) co_await NextFrame();
    co_await Arrive(Player::player->role);
    if (onEnd) onEnd();
}

Routine PlayerEnter::Enter(Role& role, std::shared_ptr<PlayerEnterKind> self) {
    const auto life = std::move(self);
    co_await Arrive(&role);
}

Routine PlayerEnter::Arrive(Ref<Role> hunter) {
    while (hunter && !(way_.withWeapon ? bool(Weapon::InHand()) : bool(hunter->gun))) co_await NextFrame();
    if (!hunter) co_return;
    hunter->ActiveRenderer(true);
    if (PlayerSetting::playerSetting->openAudio()) PlaySound(way_.onTheWay);
    const auto hasArrived = std::make_shared<bool>(false); // the clip may outlive this routine
    const auto arrive = [hasArrived] { *hasArrived = true; };
    if (way_.withWeapon)
        MoveWithWeapon(arrive);
    else
        MoveArms(*hunter, arrive);
    // Any other animation of the arms also ends the arrival.
    const Ref<ClipPlayer> arms = hunter->viewMode->Get<ClipPlayer>();
    const std::shared_ptr<ClipState> moves = arms ? arms->Current() : nullptr;
    while (!*hasArrived && arms && (way_.withWeapon || arms->Current() == moves)) co_await NextFrame();
    if (prop_) Destroy(prop_);
    IsDone = true;
}

void PlayerEnter::MoveArms(Role& hunter, std::function<void()> onEnd) {
    const std::string clips = "PlayerEnterAnim/Hands.glb";
    auto clip =
        Assets::Exists("Assets/HotRes/" + clips)
            ? AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<AnimationClip>(clips + "#" + way_.name)
            : nullptr;
    hunter.gun->PlayPlayerAnim(clip, std::move(onEnd));
}

void PlayerEnter::MoveWithWeapon(std::function<void()> onEnd) {
    const Ref<Weapon> weapon = Weapon::InHand();
    auto play = weapon->animatorCtrl ? weapon->animatorCtrl->Play(RoleAnimType::Enter, way_.name) : nullptr;
    if (play)
        play->OnComplete(std::move(onEnd));
    else
        onEnd();
}

} // namespace game
