#include "game/ui/notices/HunterTaskPopup.h"

#include "engine/frame/Timers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiTweens.h"
#include "game/core/Grouped.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/config/RankTables.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/widgets/TextFlash.h"

namespace game {

REGISTER_COMPONENT(HunterTaskPopup)

void HunterTaskPopup::Show(const WinArgs& args) {
    auto number = [&](size_t index) {
        const int* value = args.Get<int>(index);
        return value ? *value : 0;
    };
    const int now = number(1), target = number(2), before = number(3), id = number(4);
    auto share = [target](int count) {
        return target > 0 ? static_cast<float>(count) / static_cast<float>(target) : 1;
    };
    Appear(Ref<SceneObject>(object), true);
    TaskPopupName->text = Words(args.Text(0));
    if (auto task = Row<HunterTask>(id)) {
        TaskPopupDes->text = Words(task->TaskDes);
        ShowPicture(TaskPopupIcon, "NewHuntUI/HunterTaskUI/" + task->icon);
    }
    Tweens::Kill(TaskPopupSlider); // of the task before
    TaskPopupSlider->SetValue(share(before));
    TweenValue(TaskPopupSlider, share(now), 1).Delay(0.3f).RealTime();
    TaskPopupSliderNum->object->GetOrAdd<TextFlash>()->SetValue(before, now, "/" + Grouped(target));
    After(3, engine::Clock::Real, [self = Ref<HunterTaskPopup>(this)] {
        if (self) self->ClosePopup();
    });
}

void HunterTaskPopup::ClosePopup() {
    Appear(Ref<SceneObject>(object), false);
}

} // namespace game
