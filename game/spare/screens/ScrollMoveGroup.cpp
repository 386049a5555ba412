#include "game/spare/screens/ScrollMoveGroup.h"

#include <cmath>

#include "engine/ui/UiTweens.h"
#include "game/core/GameDebug.h"
#include "game/ui/windows/UICommpont.h"
#include "game/world/ChapterController.h"

namespace game {

REGISTER_COMPONENT(ScrollMoveGroup)

float ScrollMoveGroup::ItemWidth() const {
    const Ref<SceneObject> first = ItemContainer->object->Child(0);
    return first ? first->Get<RectTransform>()->Width() : 0;
}

float ScrollMoveGroup::Rest() const {
    return std::max(std::trunc(UICommpont::Instance()->m_UICanvas->Size().x - ItemWidth()), 0.0f);
}

void ScrollMoveGroup::OnCreated() {
    HorizontalLayout->padding.z = Rest();
}

void ScrollMoveGroup::OnStarted() {
    const size_t chapters = ChapterController::Instance().chapters.size();
    GameDebug::Log(chapters);
    MovedContent->SetWidth(ItemWidth() * static_cast<float>(chapters) + Rest());
}

void ScrollMoveGroup::SetTo(int index) {
    const float distance = static_cast<float>(index) * ItemWidth();
    moving_.Kill();
    ItemContainer->SetAnchoredX(distance);
    MovedContent->SetAnchoredX(-distance);
}

void ScrollMoveGroup::MoveTo(int index) {
    const float distance = static_cast<float>(index) * ItemWidth();
    moving_.Kill();
    ItemContainer->SetAnchoredX(distance);
    moving_ =
        TweenAnchoredPosition(MovedContent, {-distance, MovedContent->AnchoredPosition().y}, MoveTotalTime)
            .Eased(MoveEase);
}

} // namespace game
