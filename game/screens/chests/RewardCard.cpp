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

void AnimateCount(const Ref<Text>& text, int64_t from, int64_t to, const std::string& suffix = {}) {
    text->object->GetOrAdd<TextFlash>()->SetValue(from, to, suffix);
}

void PlayStampEffect(const Ref<Transform>& target, float startScale = 1.5f) {
    Tweens::Kill(target);
    target->SetLocalScale(Vector3(startScale));
    TweenScale(target, 1, 0.2f).Eased(Ease::OutBack);
}

// How many pieces the player has of a rifle, and needs for its next level or to unlock it (0 at the highest
// level).
struct RifleProgress {
    int level = 0, ownedPieces = 0, neededPieces = 0;

    static RifleProgress Of(int rifleId) {
        const HunterWeaponSystem& rifles = Rifles();
        RifleProgress progress;
        if (HunterWeaponInfo* rifle = rifles.GetWeapon(rifleId)) {
            progress.level = rifle->Level;
            if (rifle->HunterWeaponUpgrade) progress.neededPieces = rifle->HunterWeaponUpgrade->nextDebris;
        }
        if (auto found = rifles.WeaponDebirsDic.find(rifleId); found != rifles.WeaponDebirsDic.end())
            progress.ownedPieces = found->second;
        return progress;
    }
};

int64_t OwnedAmount(const HunterChestInfo& reward) {
    const HunterPlayer& career = *HunterPlayer::hunterPlayer;
    if (reward.AwardType == ChestAwardType::Currency)
        return reward.CurrencyID == "gold" ? career.HunterGold.ownCount : career.HunterDiamond;
    const HunterBulletInfo* bullet = Bullets().GetBullet(reward.BulletID);
    return bullet ? bullet->Count() : 0;
}

constexpr float kEdgeWidth = 0.03f; // width of a turning card when it is seen from the side; 1 = full width
constexpr Color kShadeColour{0, 0, 0, 0.45f};

Color WithZeroAlpha(Color colour) {
    colour.a = 0;
    return colour;
}

float PiecesFraction(int ownedPieces, int neededPieces) {
    return neededPieces > 0
               ? std::clamp(static_cast<float>(ownedPieces) / static_cast<float>(neededPieces), 0.0f, 1.0f)
               : 1;
}

} // namespace

void RewardCard::OnCreated() {
    homePosition_ = RectOf(object)->AnchoredPosition();
}

void RewardCard::FlyFrom(Vector2 startPoint, const RewardLook& rewardLook, const HunterChestInfo& reward) {
    reward_ = reward;
    object->SetActive(true);
    ShowReward(rewardLook, reward); // now, so that the pictures load during the flight
    CardBack->SetActive(true);
    CardFront->SetActive(false);
    BackColor->Show(rewardLook.grade);
    TintSheen(WithZeroAlpha(kShadeColour), WithZeroAlpha(kShadeColour), 0);

    Ref<RectTransform> rect = RectOf(object);
    Tweens::Kill(object);
    object->GetOrAdd<CanvasGroup>()->alpha = 1;
    transform->SetPosition(Vector3(startPoint, 0));
    transform->SetLocalScale(Vector3(0.12f));
    transform->SetLocalEulerAngles({0, 0, 50});
    TweenAnchoredPosition(rect, homePosition_, kFlightSeconds).Eased(Ease::OutCubic);
    TweenScale(transform, 1, kFlightSeconds).Eased(Ease::OutBack);
    TweenLocalEulerAngles(transform, Vector3(0), kFlightSeconds).Eased(Ease::OutCubic);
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
    for (float halfTurnSeconds : {0.11f, 0.08f}) {
        TintSheen(WithZeroAlpha(kShadeColour), kShadeColour, halfTurnSeconds);
        co_await TweenScale(transform, {kEdgeWidth, 1.06f, 1}, halfTurnSeconds).Eased(Ease::InSine);
        TintSheen(kShadeColour, WithZeroAlpha(kShadeColour), halfTurnSeconds);
        co_await TweenScale(transform, {1.08f, 1.08f, 1}, halfTurnSeconds).Eased(Ease::OutSine);
    }
}

Routine RewardCard::TurnFaceUp() {
    Tweens::Kill(transform);
    transform->SetLocalEulerAngles(Vector3(0));
    TintSheen(WithZeroAlpha(kShadeColour), kShadeColour, 0.08f);
    co_await TweenScale(transform, {kEdgeWidth, 1.06f, 1}, 0.08f).Eased(Ease::InQuad);
    TintSheen({1, 1, 1, 0.9f}, {1, 1, 1, 0}, 0.35f);
    CardBack->SetActive(false);
    CardFront->SetActive(true);
    num->object->SetActive(false);
    countUpRoutine_ = StartRoutine(this, CountUpReward(reward_));
    co_await TweenScale(transform, 1, 0.16f).Eased(Ease::OutBack);
}

void RewardCard::Leave() {
    countUpRoutine_.Stop();
    TweenAnchoredPosition(RectOf(object), homePosition_ + Vector2(0, -160), 0.14f).Eased(Ease::InQuad);
    TweenAlpha(object->GetOrAdd<CanvasGroup>(), 0, 0.14f);
}

void RewardCard::ShowReward(const RewardLook& rewardLook, const HunterChestInfo& reward) {
    const bool isRifle = rewardLook.kind == RewardLook::Rifle,
               isBullet = rewardLook.kind == RewardLook::Bullet;
    static constexpr const char* kQualityTextKeys[] = {"hunt_107", "hunt_108", "hunt_109",
                                                       "hunt_110", "hunt_111", "hunt_111"};
    const int grade = std::clamp(rewardLook.grade, 1, 6);
    weaponColor->Show(grade);
    Text_pinzhi->text = isRifle || isBullet ? Words(kQualityTextKeys[grade - 1]) : rewardLook.name;
    ShowPicture(weaponIcon, isRifle ? rewardLook.picture : "");
    ShowPicture(bulletIcon, isBullet ? rewardLook.picture : "");
    ShowPicture(bulletBoxIcon, isBullet ? rewardLook.bulletBoxPicture : "");
    ShowPicture(Currency_icon, isRifle || isBullet ? "" : rewardLook.picture);
    ShowPicture(Card, rewardLook.pieceIcon);
    weaponname->object->SetActive(isRifle || isBullet);
    weaponname->text = rewardLook.name;
    num->text = rewardLook.amount;
    Level->SetActive(isRifle);
    Owned->SetActive(!isRifle);
    if (!isRifle) return;

    AnimateCount(jindutiao_Text, 0, 0); // stops the count of the previous card
    Tweens::Kill(weaponSlider);
    const RifleProgress progress = RifleProgress::Of(reward.WeaponDebrisID);
    const int piecesBefore = std::max(0, progress.ownedPieces - reward.WeaponDebrisCount);
    Text_LEVEL->text = FormatText(Words("hunt_124"), progress.level);
    weaponLock->SetActive(progress.level == 0);
    upgrade->SetActive(false);
    maxSlider->SetActive(progress.neededPieces == 0);
    jindutiao_Text->text =
        progress.neededPieces == 0 ? "MAX" : Grouped(piecesBefore) + "/" + Grouped(progress.neededPieces);
    Before->SetValue(PiecesFraction(piecesBefore, progress.neededPieces));
    weaponSlider->SetValue(PiecesFraction(piecesBefore, progress.neededPieces));
}

// Stamps the amount on the card and counts up what the player owns.
Routine RewardCard::CountUpReward(HunterChestInfo reward) {
    if (reward.AwardType != ChestAwardType::WeaponDebris) {
        const int gainedAmount = reward.CurrencyCount + reward.BulletCount;
        const int64_t ownedAmount = OwnedAmount(reward);
        AnimateCount(jb_jindutiao_Text, std::max<int64_t>(0, ownedAmount - gainedAmount), ownedAmount);
    }
    co_await Seconds(0.12f);
    num->object->SetActive(true);
    PlayStampEffect(num->transform, 1.8f);
    co_await Seconds(0.2f);
    if (reward.AwardType == ChestAwardType::WeaponDebris)
        co_await CountUpPieces(reward.WeaponDebrisID, reward.WeaponDebrisCount);
}

Routine RewardCard::CountUpPieces(int rifleId, int newPieceCount) {
    const RifleProgress progress = RifleProgress::Of(rifleId);
    if (progress.neededPieces == 0) co_return;
    const std::string neededText = "/" + Grouped(progress.neededPieces);
    if (progress.level > 0 &&
        progress.ownedPieces < newPieceCount) { // these pieces have just unlocked the rifle
        weaponLock->SetActive(true);
        co_await TweenValue(weaponSlider, 1, 0.5f).Eased(Ease::InOutSine);
        weaponLock->SetActive(false);
        Before->SetValue(0);
        weaponSlider->SetValue(0);
    }
    const int piecesBefore = std::max(0, progress.ownedPieces - newPieceCount);
    AnimateCount(jindutiao_Text, piecesBefore, progress.ownedPieces, neededText);
    // If the number doesn't change, `AnimateCount` leaves out `neededText`.
    if (piecesBefore == progress.ownedPieces) jindutiao_Text->text = Grouped(piecesBefore) + neededText;
    co_await TweenValue(weaponSlider, PiecesFraction(progress.ownedPieces, progress.neededPieces), 1)
        .Eased(Ease::InOutSine);
    if (progress.ownedPieces < progress.neededPieces) co_return;
    maxSlider->SetActive(true); // the green bar: there are enough pieces
    UpgradeText->text = Words(progress.level > 0 ? "chest_level_up" : "chest_new_rifle");
    upgrade->SetActive(true);
    PlayStampEffect(upgrade->transform, 1.6f);
}

void EarlierReward::Show(int amount) {
    object->SetActive(true);
    hasPlayedSound_ = false;
    AnimateCount(Value, 0, amount);
}

void EarlierReward::Bump() {
    if (!std::exchange(hasPlayedSound_, true)) PlayUISound("huodechaopiao");
    PlayStampEffect(Icon->transform, 1.4f);
}

} // namespace game
