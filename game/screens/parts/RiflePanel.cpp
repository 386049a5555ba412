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

float Share(const RifleValue& kind, const HunterWeaponInfo& rifle, float value) {
    float full = kind.full(rifle);
    return full > 0 ? value / full : 0;
}

void Emphasise(const Ref<Text>& gain) {
    TweenScale(gain->transform, 1.15f, 0.15f).Loops(2, true).RealTime();
}

int Rounded(const RifleValue& kind, float value) {
    return static_cast<int>(std::lround(kind.isShare ? value * 100 : value));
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
    return isShare ? Percent(value) : Grouped(std::lround(value));
}

std::string RifleValue::Gain(float value) const {
    int whole = Rounded(*this, value);
    return whole == 0 ? "" : (whole > 0 ? "+" : "") + std::to_string(whole) + (isShare ? "%" : "");
}

RifleLevel::RifleLevel(const HunterWeaponInfo& rifle) : now(rifle.HunterWeaponUpgrade) {
    const auto& held = Rifles().WeaponDebirsDic;
    if (auto found = held.find(rifle.WeaponId); found != held.end()) pieces = found->second;
    if (rifle.Level < rifle.hunterWeaponData->maxLevel)
        next = Rifles().Upgrade(rifle.WeaponId, rifle.Level + 1);
    if (next) needed = next->debris;
}

// ---- Bars ----

void PiecesBar::Paint(Color color, float share) {
    auto slider = Get<Slider>();
    Tweens::Kill(slider);
    slider->fill->Get<Image>()->color = color;
    slider->SetValue(share);
}

void PiecesBar::Show(int pieces, int needed) {
    Number->text = Grouped(pieces) + "/" + Grouped(needed);
    bool isEnough = pieces >= needed;
    Paint(isEnough ? Enough : Filling,
          isEnough ? 1 : static_cast<float>(pieces) / static_cast<float>(needed));
}

void PiecesBar::ShowFull() {
    Number->text = "MAX";
    Paint(Enough, 1);
}

void PiecesBar::Refill() {
    const Ref<Slider> slider = Get<Slider>();
    const float left = slider->Value();
    slider->SetValue(1);
    TweenValue(slider, 0, 0.3f).RealTime().OnComplete([=] { TweenValue(slider, left, 0.4f).RealTime(); });
}

void PiecesBar::Show(const RifleLevel& level) {
    level.next ? Show(level.pieces, level.needed) : ShowFull();
}

void RifleValueRow::Show(const RifleValue& kind, const HunterWeaponInfo& rifle,
                         const HunterWeaponUpgrade& level) {
    float value = kind.of(level);
    Bar->SetValue(Share(kind, rifle, value));
    if (Value) {
        Tweens::Kill(Value);
        Value->text = kind.Text(value);
    }
    if (Up) {
        Tweens::Kill(Up);
        Up->SetValue(0);
        Up->fill->Get<Image>()->color.a = 1;
    }
    pulses_ = false;
    if (Add) Add->object->SetActive(false);
    if (Effect) Effect->SetActive(false);
}

void RifleValueRow::ShowNext(const RifleValue& kind, const HunterWeaponInfo& rifle, const RifleLevel& level) {
    float now = kind.of(*level.now), next = level.next ? kind.of(*level.next) : now;
    if (Up) Up->SetValue(next > now ? Share(kind, rifle, next) : 0);
    pulses_ = Up && next > now;
    if (!Add) return;
    Add->text = kind.Gain(next - now);
    Add->object->SetActive(!Add->text.empty());
}

void RifleValueRow::OnUpdate() {
    constexpr double kSeconds = 1.6;
    if (!pulses_) return;
    const double turn = std::cos(Time::realTime * 2 * std::numbers::pi / kSeconds);
    Up->fill->Get<Image>()->color.a = static_cast<float>(0.7 + 0.3 * turn);
}

void RifleValueRow::Run(const RifleValue& kind, const HunterWeaponInfo& rifle,
                        const HunterWeaponUpgrade& from, const HunterWeaponUpgrade& to) {
    constexpr float kSeconds = 0.3f;
    if (Up) { // grows to the new value; `Bar` in front of it keeps the old one
        Up->SetValue(Bar->Value());
        TweenValue(Up, Share(kind, rifle, kind.of(to)), kSeconds).RealTime();
    }
    TweenBetween(Value, Rounded(kind, kind.of(from)), Rounded(kind, kind.of(to)), kSeconds,
                 [label = Value, &kind](int now) { label->text = Grouped(now) + (kind.isShare ? "%" : ""); })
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

    const bool canRise = rifle.IsOwner && level.IsReady();
    Level->text = level.next ? std::to_string(rifle.Level) : "MAX";
    Power->text = Grouped(level.now->power);
    const int gain = canRise ? level.next->power - level.now->power : 0;
    PowerAdd->text = "+" + Grouped(gain);
    PowerAdd->object->SetActive(gain > 0);
    LevelSlider->Show(level);
    CardEffect->SetActive(false);
    for (size_t i = 0; i < Values.size(); ++i) {
        Values[i]->Show(kRifleValues[i], rifle, *level.now);
        if (canRise) Values[i]->ShowNext(kRifleValues[i], rifle, level);
    }

    LevelUp->SetActive(canRise);
    LevelUpBtn->object->SetActive(canRise);
    NeedPieces->SetActive(level.next && !level.IsReady());
    Missing->text = FormatText(Words("rifle_more_pieces"), level.needed - level.pieces);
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
    Rifles().HunterWeaponLevelUp(rifle_->WeaponId, level.needed, level.next->gold);
    Appear(CardEffect, true);
    for (size_t i = 0; i < Values.size(); ++i) {
        if (kRifleValues[i].of(*level.next) <= kRifleValues[i].of(*level.now)) continue;
        Appear(Values[i]->Effect, true);
        Emphasise(Values[i]->Add);
    }
    Emphasise(PowerAdd);
    return true;
}

void ShowRays(const Ref<Image>& rays, const HunterWeaponInfo& rifle, const ClassTag& tag) {
    const auto grade = static_cast<size_t>(rifle.hunterWeaponData->weaponClass - 1);
    if (grade >= tag.colours.size()) return;
    const Color color = tag.colours[grade];
    rays->color = {color.r, color.g, color.b, rays->color.a};
    Appear(rays, true);
}

void ShowRiflePicture(Ref<Image> place, const HunterWeaponInfo& rifle) {
    ShowPicture(place, kRiflePictures.Of(rifle.weaponInfo.weaponData->icon));
}

void OpenRifle(HunterWeaponInfo& rifle) {
    HunterWeaponInfo* carried = Rifles().currentWeapon;
    UIController& windows = UIController::Instance();
    if (&rifle == carried)
        windows.OpenWin(WinName::HunterWeaponLevelUp, OpenFlag::MoveIndex, {&rifle});
    else
        windows.OpenWin(WinName::HunterWeaponCompare, OpenFlag::MoveIndex,
                        ComparedRifles{.carried = carried, .other = &rifle});
    KeptSeenRifle(rifle.WeaponId) = true;
}

} // namespace game
