#include "game/ui/notices/HunterTaskPopup.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/UiTweens.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/config/RankTables.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/widgets/TextFlash.h"

namespace game {

REGISTER_COMPONENT(HunterTaskPopup)

void HunterTaskPopup::Show(const TaskProgress& progress) {
    auto fractionOf = [&](int count) {
        return progress.target > 0 ? static_cast<float>(count) / static_cast<float>(progress.target) : 1;
    };
    Appear(Ref<SceneObject>(object), true);
    TaskPopupName->text = Words(progress.name);
    if (auto task = Row<HunterTask>(progress.task)) {
        TaskPopupDes->text = Words(task->TaskDes);
        ShowPicture(TaskPopupIcon, kTaskPictures.Of(task->icon));
    }
    Tweens::Kill(TaskPopupSlider); // it may still move for the previous task
    TaskPopupSlider->SetValue(fractionOf(progress.before));
    TweenValue(TaskPopupSlider, fractionOf(progress.now), 1).Delay(0.3f).RealTime();
    TaskPopupSliderNum->object->GetOrAdd<TextFlash>()->SetValue(progress.before, progress.now,
                                                                "/" + Grouped(progress.target));
    closeTimer_.Cancel(); // the previous popup may still be open
    closeTimer_ = After(3, engine::Clock::Real, [self = Ref<HunterTaskPopup>(this)] {
        if (self) self->ClosePopup();
    });
}

void HunterTaskPopup::ClosePopup() {
    Appear(Ref<SceneObject>(object), false);
}

} // namespace game
