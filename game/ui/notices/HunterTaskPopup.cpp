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

void HunterTaskPopup::Show(const TaskProgress& news) {
    auto share = [&](int count) {
        return news.target > 0 ? static_cast<float>(count) / static_cast<float>(news.target) : 1;
    };
    Appear(Ref<SceneObject>(object), true);
    TaskPopupName->text = Words(news.name);
    if (auto task = Row<HunterTask>(news.task)) {
        TaskPopupDes->text = Words(task->TaskDes);
        ShowPicture(TaskPopupIcon, kTaskPictures.Of(task->icon));
    }
    Tweens::Kill(TaskPopupSlider); // it may still move for the previous task
    TaskPopupSlider->SetValue(share(news.before));
    TweenValue(TaskPopupSlider, share(news.now), 1).Delay(0.3f).RealTime();
    TaskPopupSliderNum->object->GetOrAdd<TextFlash>()->SetValue(news.before, news.now,
                                                                "/" + Grouped(news.target));
    closing_.Cancel(); // the previous popup may still be open
    closing_ = After(3, engine::Clock::Real, [self = Ref<HunterTaskPopup>(this)] {
        if (self) self->ClosePopup();
    });
}

void HunterTaskPopup::ClosePopup() {
    Appear(Ref<SceneObject>(object), false);
}

} // namespace game
