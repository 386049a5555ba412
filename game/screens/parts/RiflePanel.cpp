#include "game/screens/parts/RiflePanel.h"

#include <cmath>
#include <numbers>

#include "engine/frame/Time.h"
#include "engine/ui/UiTweens.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Percent.h"
#include "game/core/WinName.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Kept.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/RiflePages.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/progression/shop/HunterShopSystem.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/MoneyCount.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(PiecesBar)
REGISTER_COMPONENT(RifleValueRow)
REGISTER_COMPONENT(RiflePanel)

namespace {

float BarFraction(const RifleValue& property, const HunterWeaponInfo& rifle, float value) {
    float maxValue = property.maxOf(rifle);
    return maxValue > 0 ? value / maxValue : 0;
}

void EmphasiseGain(const Ref<Text>& gainText) {
    TweenScale(gainText->transform, 1.15f, 0.15f).Loops(2, true).RealTime();
}

int DisplayedNumber(const RifleValue& property, float value) {
    return static_cast<int>(std::lround(property.isFraction ? value * 100 : value));
}

} // namespace

// ---- Values and levels ----

using Level = const HunterWeaponUpgrade&;
using Rifle = const HunterWeaponInfo&;
const std::array<RifleValue, 6> kRifleValues{{
    {[](Level level) { return static_cast<float>(level.damage); },
     [](Rifle rifle) { return rifle.weaponInfo.weaponData->max_damage; }},
    {[](Level level) { return static_cast<float>(level.speed); },
     [](Rifle rifle) { return rifle.hunterWeaponData->max_speed; }},
    {[](Level level) { return level.scoreAdd; },
     [](Rifle rifle) { return rifle.hunterWeaponData->max_scoreAdd; }, true},
    {[](Level level) { return static_cast<float>(level.zoom); },
     [](Rifle rifle) { return rifle.weaponInfo.weaponData->max_zoom; }},
    {[](Level level) { return static_cast<float>(level.bulletTime); },
     [](Rifle rifle) { return rifle.hunterWeaponData->max_bulletTime; }},
    {[](Level level) { return static_cast<float>(level.openTime); },
     [](Rifle rifle) { return rifle.hunterWeaponData->max_openTime; }},
}};

std::string RifleValue::Text(float value) const {
    return isFraction ? Percent(value) : Grouped(std::lround(value));
}

std::string RifleValue::GainText(float gain) const {
    int rounded = DisplayedNumber(*this, gain);
    return rounded == 0 ? "" : (rounded > 0 ? "+" : "") + std::to_string(rounded) + (isFraction ? "%" : "");
}

RifleLevel::RifleLevel(const HunterWeaponInfo& rifle) : current(rifle.HunterWeaponUpgrade) {
    const auto& ownedRiflePieces = Rifles().WeaponDebirsDic;
    if (auto found = ownedRiflePieces.find(rifle.WeaponId); found != ownedRiflePieces.end())
        ownedPieces = found->second;
    if (rifle.Level < rifle.hunterWeaponData->maxLevel)
        next = Rifles().UpgradeRow(rifle.WeaponId, rifle.Level + 1);
    if (next) neededPieces = next->debris;
}

// ---- Bars ----

void PiecesBar::SetFill(Color color, float fraction) {
    auto slider = Get<Slider>();
    Tweens::Kill(slider);
    slider->fill->Get<Image>()->color = color;
    slider->SetValue(fraction);
}

void PiecesBar::Show(int ownedPieces, int neededPieces) {
    Number->text = Grouped(ownedPieces) + "/" + Grouped(neededPieces);
    bool isEnough = ownedPieces >= neededPieces;
    SetFill(isEnough ? Enough : Filling,
            isEnough ? 1 : static_cast<float>(ownedPieces) / static_cast<float>(neededPieces));
}

void PiecesBar::ShowFull() {
    Number->text = "MAX";
    SetFill(Enough, 1);
}

void PiecesBar::Refill() {
    const Ref<Slider> slider = Get<Slider>();
    const float oldValue = slider->Value();
    slider->SetValue(1);
    TweenValue(slider, 0, 0.3f).RealTime().OnComplete([=] { TweenValue(slider, oldValue, 0.4f).RealTime(); });
}

void PiecesBar::Show(const RifleLevel& level) {
    level.next ? Show(level.ownedPieces, level.neededPieces) : ShowFull();
}

void RifleValueRow::Show(const RifleValue& property, const HunterWeaponInfo& rifle,
                         const HunterWeaponUpgrade& level) {
    float value = property.valueAt(level);
    Bar->SetValue(BarFraction(property, rifle, value));
    if (Value) {
        Tweens::Kill(Value);
        Value->text = property.Text(value);
    }
    if (Up) {
        Tweens::Kill(Up);
        Up->SetValue(0);
        Up->fill->Get<Image>()->color.a = 1;
    }
    isPulsing_ = false;
    if (Add) Add->object->SetActive(false);
    if (Effect) Effect->SetActive(false);
}

void RifleValueRow::ShowNextLevel(const RifleValue& property, const HunterWeaponInfo& rifle,
                                  const RifleLevel& level) {
    float currentValue = property.valueAt(*level.current),
          nextValue = level.next ? property.valueAt(*level.next) : currentValue;
    if (Up) Up->SetValue(nextValue > currentValue ? BarFraction(property, rifle, nextValue) : 0);
    isPulsing_ = Up && nextValue > currentValue;
    if (!Add) return;
    Add->text = property.GainText(nextValue - currentValue);
    Add->object->SetActive(!Add->text.empty());
}

void RifleValueRow::OnUpdate() {
    constexpr double kPulseSeconds = 1.6;
    if (!isPulsing_) return;
    const double wave = std::cos(Time::realTime * 2 * std::numbers::pi / kPulseSeconds);
    Up->fill->Get<Image>()->color.a = static_cast<float>(0.7 + 0.3 * wave);
}

void RifleValueRow::AnimateLevelUp(const RifleValue& property, const HunterWeaponInfo& rifle,
                                   const HunterWeaponUpgrade& oldLevel, const HunterWeaponUpgrade& newLevel) {
    constexpr float kAnimationSeconds = 0.3f;
    if (Up) { // grows to the new value; `Bar` in front of it keeps the old one
        Up->SetValue(Bar->Value());
        TweenValue(Up, BarFraction(property, rifle, property.valueAt(newLevel)), kAnimationSeconds)
            .RealTime();
    }
    TweenBetween(Value, DisplayedNumber(property, property.valueAt(oldLevel)),
                 DisplayedNumber(property, property.valueAt(newLevel)), kAnimationSeconds,
                 [label = Value, &property](int number) {
                     label->text = Grouped(number) + (property.isFraction ? "%" : "");
                 })
        .RealTime();
}

void RifleValueRow::ShowBetter(bool isBetter) {
    if (Colours.size() != 4) return;
    Bar->fill->Get<Image>()->color = Colours[isBetter ? 2 : 0];
    Value->color = Colours[isBetter ? 3 : 1];
}

// ---- The panel ----

void RiflePanel::Show(HunterWeaponInfo& rifle) {
    rifle_ = &rifle;
    const RifleLevel level(rifle);
    Name->text = Words(rifle.weaponInfo.name);
    Chapter->text = FormatText(Words("hunt_077"), rifle.weaponInfo.weaponData->unlock_chapter);
    WeaponClassColor->Show(rifle.hunterWeaponData->weaponClass);
    ShowRiflePicture(WeaponIcon, rifle);

    const bool canLevelUp = rifle.IsOwner && level.IsReady();
    Level->text = level.next ? std::to_string(rifle.Level) : "MAX";
    Power->text = Grouped(level.current->power);
    const int powerGain = canLevelUp ? level.next->power - level.current->power : 0;
    PowerAdd->text = "+" + Grouped(powerGain);
    PowerAdd->object->SetActive(powerGain > 0);
    LevelSlider->Show(level);
    CardEffect->SetActive(false);
    for (size_t i = 0; i < Values.size(); ++i) {
        Values[i]->Show(kRifleValues[i], rifle, *level.current);
        if (canLevelUp) Values[i]->ShowNextLevel(kRifleValues[i], rifle, level);
    }

    LevelUp->SetActive(canLevelUp);
    LevelUpBtn->object->SetActive(canLevelUp);
    NeedPieces->SetActive(level.next && !level.IsReady());
    Missing->text = FormatText(Words("rifle_more_pieces"), level.neededPieces - level.ownedPieces);
    if (!level.next) return;
    ShowPrice(Cost, level.next->gold, HunterPlayer::hunterPlayer->HunterGold.ownCount);
}

bool RiflePanel::RaiseLevel() {
    const RifleLevel level(*rifle_);
    if (!rifle_->IsOwner || !level.IsReady()) return false;
    if (HunterPlayer::hunterPlayer->HunterGold.ownCount < level.next->gold) {
        HunterShopSystem::OpenShopSupplementCurrency(NewGiftType::Coins, true);
        return false;
    }
    Rifles().HunterWeaponLevelUp(rifle_->WeaponId, level.neededPieces, level.next->gold);
    Appear(CardEffect, true);
    for (size_t i = 0; i < Values.size(); ++i) {
        if (kRifleValues[i].valueAt(*level.next) <= kRifleValues[i].valueAt(*level.current)) continue;
        Appear(Values[i]->Effect, true);
        EmphasiseGain(Values[i]->Add);
    }
    EmphasiseGain(PowerAdd);
    return true;
}

void ShowRays(const Ref<Image>& rays, const HunterWeaponInfo& rifle, const ClassTag& classTag) {
    const auto colourIndex = static_cast<size_t>(rifle.hunterWeaponData->weaponClass - 1);
    if (colourIndex >= classTag.colours.size()) return;
    const Color color = classTag.colours[colourIndex];
    rays->color = {color.r, color.g, color.b, rays->color.a};
    Appear(rays, true);
}

void ShowRiflePicture(Ref<Image> image, const HunterWeaponInfo& rifle) {
    ShowPicture(image, kRiflePictures.Of(rifle.weaponInfo.weaponData->icon));
}

void OpenRifle(HunterWeaponInfo& rifle) {
    HunterWeaponInfo* equippedRifle = Rifles().currentWeapon;
    UIController& windows = UIController::Instance();
    if (&rifle == equippedRifle)
        windows.OpenWin(WinName::HunterWeaponLevelUp, OpenFlag::MoveIndex, {&rifle});
    else
        windows.OpenWin(WinName::HunterWeaponCompare, OpenFlag::MoveIndex,
                        ComparedRifles{.carried = equippedRifle, .other = &rifle});
    KeptSeenRifle(rifle.WeaponId) = true;
}

} // namespace game
