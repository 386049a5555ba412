// Shows the bonuses of a kill: `HudUIBonus` names the best one in its title, and a `SetBonus` is a line that
// pops up.
#pragma once

#include <functional>
#include <vector>

#include "engine/frame/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "game/campaign/levels/KillWay.h"
#include "game/core/Singleton.h"

namespace game {

class SetBonus : public Component {
  public:
    Ref<Text> name, level, xp, gang;
    Curve popupCurve{{0, 0}, {1, 1}};

    // Shows the last bonus. `tweenType` 0 or 1 lets the line pop up. `sort` and `discription` have no effect.
    void Set(int sort, int tweenType, const std::vector<Bonus>& bonuses,
             const std::vector<Ref<CanvasGroup>>& discription, std::function<void()> onComplete);
    static std::string CalcRank(const std::vector<Bonus>& bonuses, float& sum);
    REFLECT(SetBonus, Component, name, level, xp, gang, popupCurve)
};

class HudUIBonus : public Component {
  public:
    MaybeRef<SetBonus> mainBonus1, mainBonus2, mainBonus3;
    Ref<Text> TitleText, TitleText1; // the same text; the second lies behind the first
    Ref<SceneObject> Title;
    std::vector<Ref<CanvasGroup>> discription;
    float clipSeconds = 2; // how long the title is shown

    void OnAddBonus(const std::vector<Bonus>& bonuses, float total, const std::vector<KillWayInfo>&) {
        ShowIcon(bonuses, total);
    }
    void ShowIcon(std::vector<Bonus> bonuses, float total);
    REFLECT(HudUIBonus, Component, mainBonus1, mainBonus2, mainBonus3, TitleText, TitleText1, Title,
            discription, clipSeconds)

  private:
    void Show(const Bonus& bestBonus); // shows it as the title, for `clipSeconds`
    RoutineHandle hideTitleRoutine_;
};

} // namespace game
