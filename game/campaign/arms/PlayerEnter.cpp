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

constexpr PlayerEnter::Arrival kRun{"Run", "run1"}, kJump{"Jump", "Jump"}, kWallEnter{"WallEnter"},
    kRope{"Rope", nullptr, "Cable_drop", "sheng_zi"}, kCrawlEnter{"CrawlEnter"}, kButtress{"Buttress"},
    kEnter1{"Enter1"}, kEnter2{"Enter2"}, kWithBow{"JX_Player_Enter", nullptr, nullptr, "JX_SZ_Enter", true};

template <const PlayerEnter::Arrival& arrival>
class EnterWith : public PlayerEnter {
  public:
    EnterWith() : PlayerEnter(arrival) {}
};
template <const PlayerEnter::Arrival&... arrivals>
bool RegisterArrivals() {
    return (EnterKinds::Add<EnterWith<arrivals>>(arrivals.name) && ...);
}
[[maybe_unused]] const bool areArrivalsRegistered =
    RegisterArrivals<kRun, kJump, kWallEnter, kRope, kCrawlEnter, kButtress, kEnter1, kEnter2, kWithBow>();

void PlaySound(const char* name) {
    if (name) AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Battle_Effect, name);
}

} // namespace

std::shared_ptr<PlayerEnter> PlayerEnter::Create(PlayerEnterAnim kind) {
    if (kind == PlayerEnterAnim::None) return nullptr;
    return std::dynamic_pointer_cast<PlayerEnter>(EnterKinds::Make(ToText(kind)));
}

PlayerEnter::PlayerEnter(const Arrival& arrival) : arrival_(arrival) {
    PlaySound(arrival.startSound);
    const Ref<Role> hunter = Player::player->role;
    if (!arrival.propName || !hunter) return;
    const std::string propPath = std::string("Role/") + arrival.propName;
    if (!Assets::Exists("Assets/HotRes/" + propPath)) return;
    // The prop is attached below "Rig", where the clip of the arms can move it.
    const Ref<SceneObject> rig = hunter->viewMode->Child("Rig");
    if (auto propTemplate = AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<ObjectTree>(propPath))
        prop_ = Instantiate(propTemplate, rig ? rig : hunter->viewMode);
    if (prop_) prop_->name = arrival.propName;
}

PlayerEnter::~PlayerEnter() {
    arrivalRoutine_.Stop();
    if (prop_) Destroy(prop_);
}

void PlayerEnter::Run(std::function<void()> onEnd) {
    arrivalRoutine_ = StartOnRoot(ArriveAndNotify(std::move(onEnd)));
}

Routine PlayerEnter::ArriveAndNotify(std::function<void()> onEnd) {
    while (!Player::player->role) co_await NextFrame();
    co_await Arrive(Player::player->role);
    if (onEnd) onEnd();
}

Routine PlayerEnter::Enter(Role& role, std::shared_ptr<PlayerEnterKind> self) {
    const auto keepAlive = std::move(self);
    co_await Arrive(&role);
}

Routine PlayerEnter::Arrive(Ref<Role> hunter) {
    while (hunter && !(arrival_.isWeaponAnimated ? bool(Weapon::InHand()) : bool(hunter->gun)))
        co_await NextFrame();
    if (!hunter) co_return;
    hunter->ActiveRenderer(true);
    if (PlayerSetting::playerSetting->openAudio()) PlaySound(arrival_.movementSound);
    const auto hasArrived = std::make_shared<bool>(false); // the clip may outlive this routine
    const auto onArrival = [hasArrived] { *hasArrived = true; };
    if (arrival_.isWeaponAnimated)
        PlayArmsAndWeaponClips(onArrival);
    else
        PlayArmsClip(*hunter, onArrival);
    // Any other animation of the arms also ends the arrival.
    const Ref<ClipPlayer> armsPlayer = hunter->viewMode->Get<ClipPlayer>();
    const std::shared_ptr<ClipState> arrivalClipState = armsPlayer ? armsPlayer->Current() : nullptr;
    while (!*hasArrived && armsPlayer &&
           (arrival_.isWeaponAnimated || armsPlayer->Current() == arrivalClipState))
        co_await NextFrame();
    if (prop_) Destroy(prop_);
    IsDone = true;
}

void PlayerEnter::PlayArmsClip(Role& hunter, std::function<void()> onEnd) {
    const std::string clipFile = "PlayerEnterAnim/Hands.glb";
    auto clip = Assets::Exists("Assets/HotRes/" + clipFile)
                    ? AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<AnimationClip>(clipFile + "#" +
                                                                                        arrival_.name)
                    : nullptr;
    hunter.gun->PlayPlayerAnim(clip, std::move(onEnd));
}

void PlayerEnter::PlayArmsAndWeaponClips(std::function<void()> onEnd) {
    const Ref<Weapon> weapon = Weapon::InHand();
    auto playback =
        weapon->animatorCtrl ? weapon->animatorCtrl->Play(RoleAnimType::Enter, arrival_.name) : nullptr;
    if (playback)
        playback->OnComplete(std::move(onEnd));
    else
        onEnd();
}

} // namespace game
