#include "game/screens/main/HunterChestSlot.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/UiTweens.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/config/ShopTables.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/screens/parts/ChestLand.h"
#include "game/time/TimeUtil.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

REGISTER_COMPONENT(HunterChestSlot)

namespace {

using State = HuntingChestSystem::SlotState;

void StopPulse(const Ref<Transform>& target) {
    Tweens::Kill(target);
    target->SetLocalScale(Vector3(1));
}

// Pulses three times. An endless animation would redraw the whole screen all the time.
void PlayPulse(const Ref<Transform>& target, float maxScale) {
    StopPulse(target);
    TweenScale(target, maxScale, 0.8f).Eased(Ease::InOutSine).Loops(6, true);
}

} // namespace

bool HunterChestSlot::IsOpenChest() const {
    return slotRow_ && slotRow_->CurState == State::Opening;
}

void HunterChestSlot::Show(std::shared_ptr<HunterPlayerChestData> row) {
    slotRow_ = std::move(row);
    auto chest = Id() ? Row<HuntingChest>(Id()) : nullptr;
    BoxFly->SetActive(false);
    ShowState(chest ? slotRow_->CurState : State::Empty);
    if (!chest) return;

    for (const Ref<Image>& image : {chestImage, chestIcon, chestOpenIcon})
        ShowPicture(image, kChestPictures.Of(chest->icon));
    for (const Ref<Image>& landImage : Land) ShowLandOf(*chest, landImage);
    ShowGrade(Chest, chest->grade, true);
    ShowGrade(OpeningChest, chest->grade, true);
    ShowGrade(TimeToOpenChest, chest->grade, false);
    chestName->text = Words(chest->name);
    chestTour->text = Words("hunt_050") + ":";
    chestLevel->text = std::to_string(chest->tour);
    openQipaoText->text = Words("hunt_113");
    openTime->text =
        TimeUtil::ToTimeFormat(chest->openTime, chest->openTime < 3600 ? "slot_minutes" : "slot_hours");
    if (IsOpenChest()) Countdown::Show(daojishi_time, slotRow_->LastTime, Deadline::By::Device);
}

void HunterChestSlot::ShowOpenHint(bool canStartOpening) {
    const auto chest = Row<HuntingChest>(Id());
    // While another chest is opening, a chest that costs 0 diamonds can still be opened at once.
    const bool isOpeningFree =
        !canStartOpening && chest && HuntingChestSystem::DiamondsToOpen(chest->openTime) == 0;
    const Ref<SceneObject> hint = openQipaoText->object->Parent();
    for (const auto& element : {hint->Child("Clock"), Ref(openTime->object)})
        element->SetActive(!isOpeningFree);
    const bool canOpen = canStartOpening || isOpeningFree;
    openQipaoText->color = canOpen ? startColour : nameColour;
    canOpen ? PlayPulse(hint->transform, 1.1f) : StopPulse(hint->transform);
}

void HunterChestSlot::ShowState(int state) {
    Empty->SetActive(state == State::Empty);
    Chest->object->SetActive(state == State::Closed);
    OpeningChest->object->SetActive(state == State::Opening);
    TimeToOpenChest->object->SetActive(state == State::Ready);
    if (state == State::Ready) PlayPulse(TimeToOpenChest->transform, 1.04f);
    chestName->object->SetActive(state != State::Empty);
    chestName->color = state == State::Ready ? readyColour : nameColour;
}

// Shows one bar for each grade.
void HunterChestSlot::ShowGrade(const Ref<UIBtnBase>& button, int grade, bool isColoured) {
    Ref<SceneObject> bars = button->object->Child("Class");
    for (int i = 0; bars && i < bars->ChildCount(); ++i) {
        Ref<SceneObject> bar = bars->Child(std::to_string(i));
        bar->SetActive(i < grade);
        if (isColoured && grade >= 1 && grade <= static_cast<int>(colours.size()))
            bar->Get<Image>()->color = colours[static_cast<size_t>(grade - 1)];
    }
}

// Shows the new chest above its slot for a moment, then drops it in.
Routine HunterChestSlot::FlyIn() {
    auto chest = Row<HuntingChest>(Id());
    if (!chest) co_return;
    ShowState(State::Empty);
    BoxFly->SetActive(true);
    ShowPicture(flyChestIcon, kChestPictures.Of(chest->icon));
    Ref<RectTransform> flyingIcon = RectOf(flyChestIcon->object);
    flyingIcon->SetAnchoredPosition({140, -120});
    flyingIcon->transform->SetLocalScale(Vector3(0.2f));
    TweenScale(flyingIcon->transform, 1, 0.35f).Eased(Ease::OutBack);
    co_await Seconds(1.5f);
    PlayUISound("baoxiangfeiru");
    TweenAnchoredPosition(flyingIcon, {140, -410}, 0.5f).Eased(Ease::InQuad);
    TweenScale(flyingIcon->transform, 0.5f, 0.5f).Eased(Ease::InQuad);
    co_await Seconds(0.5f);
    BoxFly->SetActive(false);
    ShowState(slotRow_->CurState);
    object->transform->SetLocalScale(Vector3(1.08f));
    TweenScale(object->transform, 1, 0.2f);
}

} // namespace game
