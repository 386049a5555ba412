// Shows a rifle that was just unlocked or levelled up. After a level-up, the window starts with the old
// values and animates them to the new ones.

#include <algorithm>
#include <optional>

#include "engine/ui/UiTweens.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/RiflePages.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/screens/parts/RiflePanel.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterWeaponGunLevelUp : public UIViewBase {
  public:
    Ref<SceneObject> UnlockObj, LevelUpObj; // the two pages, one is shown
    Ref<Image> WeaponIconUnlock, RaysUnlock;
    Ref<Text> WeaponName, WeaponDes;

    Ref<ClassTag> WeaponClassColor;
    Ref<Image> WeaponIcon, Rays;
    Ref<Text> Name, Level, LevelSliderNum, Power, PowerAdd, PowerAddAnimNum;
    Ref<RectTransform> PowerAddAnim;   // the label "+40" that flies to the rifle's power
    Ref<SceneObject> PowerAddShowAnim; // the same label beside the power, shown after the flight
    Ref<PiecesBar> LevelSlider;
    std::vector<Ref<RifleValueRow>> Values;

    void Refresh(const WinArgs& args) override;
    void Close();
    void OnPhysicalBack() override {} // only the window's button closes it

    REFLECT(HunterWeaponGunLevelUp, UIViewBase, UnlockObj, LevelUpObj, WeaponIconUnlock, WeaponName,
            WeaponDes, WeaponClassColor, WeaponIcon, Rays, Name, Level, LevelSliderNum, Power, PowerAdd,
            PowerAddAnimNum, PowerAddAnim, PowerAddShowAnim, LevelSlider, Values, RaysUnlock, Close)

  private:
    void ShowOldLevel();
    Routine PlayLevelUp();
    Routine PlayUnlock();
    void LevelSliderEffectEnd(); // shows the new level, after the first animations
    static void PlayRecoil(const Ref<Image>& icon, Vector2 restPosition, const Ref<Image>& rays);
    float ValueGain(size_t valueIndex) const {
        return kRifleValues[valueIndex].valueAt(*curData) - kRifleValues[valueIndex].valueAt(*foreData);
    }

    RifleUpgrade upgrade_;
    HunterWeaponInfo* curInfo = nullptr;                    // the rifle
    std::shared_ptr<HunterWeaponUpgrade> foreData, curData; // the old level and the new one
    RoutineHandle animation_;
    std::optional<Vector2> restPosition_; // where the picture of a new rifle stops
};

REGISTER_COMPONENT(HunterWeaponGunLevelUp)

void HunterWeaponGunLevelUp::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    if (const auto* newUpgrade = args.Get<RifleUpgrade>()) upgrade_ = *newUpgrade;
    curInfo = upgrade_.rifle ? upgrade_.rifle : Rifles().currentWeapon;

    animation_.Stop();
    UnlockObj->SetActive(upgrade_.isUnlock);
    LevelUpObj->SetActive(!upgrade_.isUnlock);
    if (upgrade_.isUnlock) {
        WeaponName->text = Words(curInfo->weaponInfo.name);
        WeaponDes->text = Words(curInfo->weaponInfo.weaponData->des);
        ShowRiflePicture(WeaponIconUnlock, *curInfo);
        ShowRays(RaysUnlock, *curInfo, *WeaponClassColor);
        animation_ = StartRoutine(this, PlayUnlock());
    } else {
        ShowOldLevel();
        animation_ = StartRoutine(this, PlayLevelUp());
    }
}

void HunterWeaponGunLevelUp::ShowOldLevel() {
    curData = curInfo->HunterWeaponUpgrade;
    foreData = Rifles().UpgradeRow(curInfo->WeaponId, curInfo->Level - 1);
    if (!foreData) foreData = curData;
    WeaponClassColor->Show(curInfo->hunterWeaponData->weaponClass);
    ShowRays(Rays, *curInfo, *WeaponClassColor);
    ShowRiflePicture(WeaponIcon, *curInfo);
    Name->text = Words(curInfo->weaponInfo.name);
    Level->text = LevelSliderNum->text = std::to_string(foreData->level);
    Tweens::Kill(Power);
    Power->text = Grouped(foreData->power);
    PowerAdd->text = PowerAddAnimNum->text = "+" + Grouped(curData->power - foreData->power);
    PowerAddAnim->object->SetActive(false);
    PowerAddShowAnim->SetActive(false);
    LevelSlider->Show(RifleLevel(*curInfo).ownedPieces + curData->debris, curData->debris);
    for (size_t i = 0; i < Values.size(); ++i) Values[i]->Show(kRifleValues[i], *curInfo, *foreData);
}

// Plays the level-up. The player may close the window before it ends.
Routine HunterWeaponGunLevelUp::PlayLevelUp() {
    co_await RealSeconds(0.5f);
    for (size_t i = 0; i < Values.size(); ++i) { // shows the gains line by line
        Values[i]->Add->text = kRifleValues[i].GainText(ValueGain(i));
        if (ValueGain(i) > 0) Appear(Values[i]->Add, true);
        co_await RealSeconds(1.0f / static_cast<float>(Values.size()));
    }
    Appear(PowerAddAnim, true);
    const float startX = PowerAddAnim->AnchoredPosition().x;
    TweenAnchoredPosition(PowerAddAnim, {startX - 300, PowerAddAnim->AnchoredPosition().y}, 0.5f)
        .RealTime()
        .OnComplete([label = PowerAddAnim, startX] { label->SetAnchoredX(startX); });
    co_await RealSeconds(0.5f);
    LevelSliderEffectEnd();
    co_await RealSeconds(0.8f);

    LevelSlider->Show(RifleLevel(*curInfo)); // progress to the next level
    PowerAddAnim->object->SetActive(false);
    Appear(PowerAddShowAnim, true);
    TweenBetween(Power, foreData->power, curData->power, 0.3f, [label = Power](int power) {
        label->text = Grouped(power);
    }).RealTime();
    for (size_t i = 0; i < Values.size(); ++i) {
        if (ValueGain(i) > 0) Values[i]->AnimateLevelUp(kRifleValues[i], *curInfo, *foreData, *curData);
        co_await RealSeconds(0.1f);
    }
}

// Shows the new level and the remaining pieces, and lets the picture recoil.
void HunterWeaponGunLevelUp::LevelSliderEffectEnd() {
    const RifleLevel level(*curInfo);
    Level->text = LevelSliderNum->text = level.next ? std::to_string(curData->level) : "MAX";
    level.next ? LevelSlider->Show(level.ownedPieces, curData->debris) : LevelSlider->ShowFull();
    TweenScale(Level->transform, 1.25f, 0.12f).Loops(2, true).RealTime();
    LevelSlider->Refill();
    PlayRecoil(WeaponIcon, WeaponIcon->object->Get<RectTransform>()->AnchoredPosition(), Rays);
}

// Lets the picture of a new rifle fly in from the left and recoil.
Routine HunterWeaponGunLevelUp::PlayUnlock() {
    const Ref<RectTransform> pictureRect = WeaponIconUnlock->object->Get<RectTransform>();
    Tweens::Kill(pictureRect);
    if (!restPosition_) restPosition_ = pictureRect->AnchoredPosition();
    pictureRect->SetAnchoredPosition(*restPosition_ - Vector2(2000, 0));
    co_await TweenAnchoredPosition(pictureRect, *restPosition_ + Vector2(40, 0), 0.25f)
        .Eased(Ease::OutQuad)
        .RealTime();
    PlayRecoil(WeaponIconUnlock, *restPosition_, RaysUnlock);
}

void HunterWeaponGunLevelUp::PlayRecoil(const Ref<Image>& icon, Vector2 restPosition,
                                        const Ref<Image>& rays) {
    PlayUISound("zhaungbeiwuqi");
    TweenScale(icon->transform, 1.12f, 0.12f).Loops(2, true).RealTime();
    const Ref<RectTransform> pictureRect = icon->object->Get<RectTransform>();
    TweenAnchoredPosition(pictureRect, restPosition + Vector2(-60, 14), 0.06f).RealTime().OnComplete([=] {
        TweenAnchoredPosition(pictureRect, restPosition, 0.45f).RealTime();
    });
    constexpr float kFlashAlpha = 0.7f, kFinalAlpha = 0.15f;
    rays->color.a = kFlashAlpha;
    TweenAlpha(rays, kFinalAlpha, 0.7f).RealTime();
}

void HunterWeaponGunLevelUp::Close() {
    CloseSelf();
    WinArgs arguments{curInfo};
    if (upgrade_.back == WinName::HunterWeaponCompare) {
        HunterWeaponInfo* const otherRifle = upgrade_.comparedWith ? upgrade_.comparedWith : curInfo;
        arguments = upgrade_.isUnlock || upgrade_.isRight
                        ? ComparedRifles{.carried = otherRifle, .other = curInfo}
                        : ComparedRifles{.carried = curInfo, .other = otherRifle};
    }
    UIController::Instance().OpenWin(upgrade_.back, OpenFlag::MoveIndex, std::move(arguments));
}

} // namespace
} // namespace game
