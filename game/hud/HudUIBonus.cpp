// What a kill earned beside its score: the best of it as a title, each as a line that pops up.
#include <algorithm>
#include <functional>
#include <vector>

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiTweens.h"
#include "game/core/LanguageController.h"
#include "game/core/Singleton.h"

namespace game {
namespace {

struct Bonus {
    std::string name; // a text's key
    float value = 0;
    std::string discription;
    int order = 0;
};

class SetBonus : public Component {
  public:
    Ref<Text> name, level, xp, gang;
    Curve popupCurve{{0, 0}, {1, 1}};

    void Set(int, int tweenType, const std::vector<Bonus>& bonuses, const std::vector<Ref<CanvasGroup>>&,
             std::function<void()> callback) {
        for (const Ref<Text>& text : {level, xp, gang}) text->SetEnabled(false);
        if (tweenType == 0 || tweenType == 1)
            TweenScale(transform, 1, 2.5f).Eased(popupCurve).RealTime().OnComplete(std::move(callback));
        if (!bonuses.empty()) name->text = Words(bonuses.back().name);
    }
    static std::string CalcRank(const std::vector<Bonus>& bonuses, float& value) {
        value = 0;
        for (const Bonus& bonus : bonuses) value += bonus.value;
        return "ExtraBonus";
    }
    REFLECT(SetBonus, Component, name, level, xp, gang, popupCurve)
};
REGISTER_COMPONENT(SetBonus)

class HudUIBonus : public Component {
  public:
    Ref<SetBonus> mainBonus1, mainBonus2, mainBonus3;
    Ref<Text> TitleText, TitleText1;
    Ref<SceneObject> Title;
    std::vector<Ref<CanvasGroup>> discription;
    float clipSeconds = 2; // of the title's movement

    void OnAddBonus(const std::vector<Bonus>& bonuses, float total) { ShowIcon(bonuses, total); }
    void ShowIcon(std::vector<Bonus> bonuses, float) {
        for (const Ref<CanvasGroup>& each : discription) each->alpha = 0;
        std::ranges::stable_sort(bonuses, {}, &Bonus::order);
        if (!bonuses.empty()) Show(bonuses.back());
    }
    REFLECT(HudUIBonus, Component, mainBonus1, mainBonus2, mainBonus3, TitleText, TitleText1, Title,
            discription, clipSeconds)

  private:
    void Show(const Bonus& best) {
        TitleText->text = TitleText1->text = Words(best.name);
        Title->SetActive(true);
        hiding_.Stop();
        hiding_ = StartOnRoot(HideLater(Title, clipSeconds));
    }
    static Routine HideLater(Ref<SceneObject> title, float seconds) {
        co_await Seconds(seconds);
        if (title) title->SetActive(false);
    }
    RoutineHandle hiding_;
};
REGISTER_COMPONENT(HudUIBonus)

} // namespace
} // namespace game
