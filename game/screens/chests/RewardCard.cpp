#include "game/screens/chests/RewardCard.h"

#include <algorithm>
#include <utility>

#include "engine/ui/UiTweens.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/widgets/TextFlash.h"

namespace game {

REGISTER_COMPONENT(RewardCard)
REGISTER_COMPONENT(EarlierReward)

namespace {

void CountTo(const Ref<Text>& text, int64_t from, int64_t to, const std::string& behind = {}) {
    text->object->GetOrAdd<TextFlash>()->SetValue(from, to, behind);
}

void Stamp(const Ref<Transform>& thing, float from = 1.5f) {
    Tweens::Kill(thing);
    thing->SetLocalScale(Vector3(from));
    TweenScale(thing, 1, 0.2f).Eased(Ease::OutBack);
}

// How many pieces the player has of a rifle, and needs for its next level or to unlock it (0 at the highest
// level).
struct RifleState {
    int level = 0, pieces = 0, needed = 0;

    static RifleState Of(int id) {
        const HunterWeaponSystem& rifles = Rifles();
        RifleState state;
        if (HunterWeaponInfo* rifle = rifles.GetWeapon(id)) {
            state.level = rifle->Level;
            if (rifle->HunterWeaponUpgrade) state.needed = rifle->HunterWeaponUpgrade->nextDebris;
        }
        if (auto pieces = rifles.WeaponDebirsDic.find(id); pieces != rifles.WeaponDebirsDic.end())
            state.pieces = pieces->second;
        return state;
    }
};

int64_t Has(const HunterChestInfo& reward) {
    const HunterPlayer& player = *HunterPlayer::hunterPlayer;
    if (reward.AwardType == ChestAwardType::Currency)
        return reward.CurrencyID == "gold" ? player.HunterGold.ownCount : player.HunterDiamond;
    const HunterBulletInfo* bullet = Bullets().GetBullet(reward.BulletID);
    return bullet ? bullet->Count() : 0;
}

constexpr float kEdge = 0.03f; // width of a turning card when it is seen from the side; 1 = full width
constexpr Color kShade{0, 0, 0, 0.45f};

Color Clear(Color colour) {
    colour.a = 0;
    return colour;
}

float Share(int count, int of) {
    return of > 0 ? std::clamp(static_cast<float>(count) / static_cast<float>(of), 0.0f, 1.0f) : 1;
}

} // namespace

void RewardCard::OnCreated() {
    home_ = RectOf(object)->AnchoredPosition();
}

void RewardCard::FlyFrom(Vector2 place, const RewardLook& look, const HunterChestInfo& reward) {
    reward_ = reward;
    object->SetActive(true);
    Show(look, reward); // now, so that the pictures load during the flight
    CardBack->SetActive(true);
    CardFront->SetActive(false);
    BackColor->Show(look.grade);
    TintSheen(Clear(kShade), Clear(kShade), 0);

    Ref<RectTransform> rect = RectOf(object);
    Tweens::Kill(object);
    object->GetOrAdd<CanvasGroup>()->alpha = 1;
    transform->SetPosition(Vector3(place, 0));
    transform->SetLocalScale(Vector3(0.12f));
    transform->SetLocalEulerAngles({0, 0, 50});
    TweenAnchoredPosition(rect, home_, kFlight).Eased(Ease::OutCubic);
    TweenScale(transform, 1, kFlight).Eased(Ease::OutBack);
    TweenLocalEulerAngles(transform, Vector3(0), kFlight).Eased(Ease::OutCubic);
}

void RewardCard::Tremble() {
    TweenScale(transform, 1.05f, 0.25f).Eased(Ease::InOutSine).Loops(2, true);
    TweenLocalEulerAngles(transform, {0, 0, 1.5f}, 0.0625f).Eased(Ease::InOutSine).Loops(8, true);
}

void RewardCard::TintSheen(Color from, Color to, float seconds) {
    Tweens::Kill(Sheen);
    Sheen->color = from;
    TweenColor(Sheen, to, seconds);
}

Routine RewardCard::Spin() {
    Tweens::Kill(transform);
    transform->SetLocalEulerAngles(Vector3(0));
    for (float half : {0.11f, 0.08f}) {
        TintSheen(Clear(kShade), kShade, half);
        co_await TweenScale(transform, {kEdge, 1.06f, 1}, half).Eased(Ease::InSine);
        TintSheen(kShade, Clear(kShade), half);
        co_await TweenScale(transform, {1.08f, 1.08f, 1}, half).Eased(Ease::OutSine);
    }
}

Routine RewardCard::Turn() {
    Tweens::Kill(transform);
    transform->SetLocalEulerAngles(Vector3(0));
    TintSheen(Clear(kShade), kShade, 0.08f);
    co_await TweenScale(transform, {kEdge, 1.06f, 1}, 0.08f).Eased(Ease::InQuad);
    TintSheen({1, 1, 1, 0.9f}, {1, 1, 1, 0}, 0.35f);
    CardBack->SetActive(false);
    CardFront->SetActive(true);
    num->object->SetActive(false);
    counting_ = StartRoutine(this, Count(reward_));
    co_await TweenScale(transform, 1, 0.16f).Eased(Ease::OutBack);
}

void RewardCard::Leave() {
    counting_.Stop();
    TweenAnchoredPosition(RectOf(object), home_ + Vector2(0, -160), 0.14f).Eased(Ease::InQuad);
    TweenAlpha(object->GetOrAdd<CanvasGroup>(), 0, 0.14f);
}

void RewardCard::Show(const RewardLook& look, const HunterChestInfo& reward) {
    const bool isRifle = look.kind == RewardLook::Rifle, isBullet = look.kind == RewardLook::Bullet;
    static constexpr const char* kQualities[] = {"hunt_107", "hunt_108", "hunt_109",
                                                 "hunt_110", "hunt_111", "hunt_111"};
    const int grade = std::clamp(look.grade, 1, 6);
    weaponColor->Show(grade);
    Text_pinzhi->text = isRifle || isBullet ? Words(kQualities[grade - 1]) : look.name;
    ShowPicture(weaponIcon, isRifle ? look.picture : "");
    ShowPicture(bulletIcon, isBullet ? look.picture : "");
    ShowPicture(bulletBoxIcon, isBullet ? look.box : "");
    ShowPicture(Currency_icon, isRifle || isBullet ? "" : look.picture);
    ShowPicture(Card, look.cards);
    weaponname->object->SetActive(isRifle || isBullet);
    weaponname->text = look.name;
    num->text = look.amount;
    Level->SetActive(isRifle);
    Owned->SetActive(!isRifle);
    if (!isRifle) return;

    CountTo(jindutiao_Text, 0, 0); // stops the count of the previous card
    Tweens::Kill(weaponSlider);
    const RifleState state = RifleState::Of(reward.WeaponDebrisID);
    const int before = std::max(0, state.pieces - reward.WeaponDebrisCount);
    Text_LEVEL->text = FormatText(Words("hunt_124"), state.level);
    weaponLock->SetActive(state.level == 0);
    upgrade->SetActive(false);
    maxSlider->SetActive(state.needed == 0);
    jindutiao_Text->text = state.needed == 0 ? "MAX" : Grouped(before) + "/" + Grouped(state.needed);
    Before->SetValue(Share(before, state.needed));
    weaponSlider->SetValue(Share(before, state.needed));
}

// Stamps the amount on the card and counts up what the player owns.
Routine RewardCard::Count(HunterChestInfo reward) {
    if (reward.AwardType != ChestAwardType::WeaponDebris) {
        const int came = reward.CurrencyCount + reward.BulletCount;
        const int64_t now = Has(reward);
        CountTo(jb_jindutiao_Text, std::max<int64_t>(0, now - came), now);
    }
    co_await Seconds(0.12f);
    num->object->SetActive(true);
    Stamp(num->transform, 1.8f);
    co_await Seconds(0.2f);
    if (reward.AwardType == ChestAwardType::WeaponDebris)
        co_await CountPieces(reward.WeaponDebrisID, reward.WeaponDebrisCount);
}

Routine RewardCard::CountPieces(int rifle, int count) {
    const RifleState state = RifleState::Of(rifle);
    if (state.needed == 0) co_return;
    const std::string needed = "/" + Grouped(state.needed);
    if (state.level > 0 && state.pieces < count) { // these pieces have just unlocked the rifle
        weaponLock->SetActive(true);
        co_await TweenValue(weaponSlider, 1, 0.5f).Eased(Ease::InOutSine);
        weaponLock->SetActive(false);
        Before->SetValue(0);
        weaponSlider->SetValue(0);
    }
    const int before = std::max(0, state.pieces - count);
    CountTo(jindutiao_Text, before, state.pieces, needed);
    // If the number doesn't change, `CountTo` leaves out `needed`.
    if (before == state.pieces) jindutiao_Text->text = Grouped(before) + needed;
    co_await TweenValue(weaponSlider, Share(state.pieces, state.needed), 1).Eased(Ease::InOutSine);
    if (state.pieces < state.needed) co_return;
    maxSlider->SetActive(true); // the green bar: there are enough pieces
    UpgradeText->text = Words(state.level > 0 ? "chest_level_up" : "chest_new_rifle");
    upgrade->SetActive(true);
    Stamp(upgrade->transform, 1.6f);
}

void EarlierReward::Show(int count) {
    object->SetActive(true);
    hasPlayedSound_ = false;
    CountTo(Value, 0, count);
}

void EarlierReward::Bump() {
    if (!std::exchange(hasPlayedSound_, true)) PlayUISound("huodechaopiao");
    Stamp(Icon->transform, 1.4f);
}

} // namespace game
