#include "game/campaign/aim/HudUIBonus.h"

#include <algorithm>

#include "engine/ui/UiTweens.h"
#include "game/core/LanguageController.h"

namespace game {

REGISTER_COMPONENT(SetBonus)
REGISTER_COMPONENT(HudUIBonus)

void SetBonus::Set(int, int tweenType, const std::vector<Bonus>& bonuses,
                   const std::vector<Ref<CanvasGroup>>&, std::function<void()> onComplete) {
    for (const Ref<Text>& text : {level, xp, gang}) text->SetEnabled(false);
    if (tweenType == 0 || tweenType == 1)
        TweenScale(transform, 1, 2.5f).Eased(popupCurve).RealTime().OnComplete([onComplete] {
            if (onComplete) onComplete();
        });
    if (!bonuses.empty()) name->text = Words(bonuses.back().name);
}

std::string SetBonus::CalcRank(const std::vector<Bonus>& bonuses, float& sum) {
    sum = 0;
    for (const Bonus& bonus : bonuses) sum += bonus.value;
    return "ExtraBonus";
}

void HudUIBonus::ShowIcon(std::vector<Bonus> bonuses, float) {
    for (const Ref<CanvasGroup>& each : discription) each->alpha = 0;
    std::ranges::stable_sort(bonuses, {}, &Bonus::order);
    if (!bonuses.empty()) Show(bonuses.back());
}

static Routine HideTitleLater(Ref<SceneObject> title, float seconds) {
    co_await Seconds(seconds);
    if (title) title->SetActive(false);
}

void HudUIBonus::Show(const Bonus& bestBonus) {
    TitleText->text = TitleText1->text = Words(bestBonus.name);
    Title->SetActive(true);
    hideTitleRoutine_.Stop();
    hideTitleRoutine_ = StartOnRoot(HideTitleLater(Title, clipSeconds));
}

} // namespace game
