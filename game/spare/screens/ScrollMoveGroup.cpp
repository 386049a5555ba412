#include "game/spare/screens/ScrollMoveGroup.h"

#include <cmath>

#include "engine/ui/UiTweens.h"
#include "game/core/GameDebug.h"
#include "game/ui/windows/UICommpont.h"
#include "game/world/ChapterController.h"

namespace game {

REGISTER_COMPONENT(ScrollMoveGroup)

float ScrollMoveGroup::ItemWidth() const {
    const Ref<SceneObject> firstItem = ItemContainer->object->Child(0);
    return firstItem ? firstItem->Get<RectTransform>()->Width() : 0;
}

float ScrollMoveGroup::MarginWidth() const {
    return std::max(std::trunc(UICommpont::Instance()->m_UICanvas->Size().x - ItemWidth()), 0.0f);
}

void ScrollMoveGroup::OnCreated() {
    HorizontalLayout->padding.z = MarginWidth();
}

void ScrollMoveGroup::OnStarted() {
    const size_t chapterCount = ChapterController::Instance().chapters.size();
    GameDebug::Log(chapterCount);
    MovedContent->SetWidth(ItemWidth() * static_cast<float>(chapterCount) + MarginWidth());
}

void ScrollMoveGroup::SetTo(int chapterIndex) {
    const float offset = static_cast<float>(chapterIndex) * ItemWidth();
    moveTween_.Kill();
    ItemContainer->SetAnchoredX(offset);
    MovedContent->SetAnchoredX(-offset);
}

void ScrollMoveGroup::MoveTo(int chapterIndex) {
    const float offset = static_cast<float>(chapterIndex) * ItemWidth();
    moveTween_.Kill();
    ItemContainer->SetAnchoredX(offset);
    moveTween_ =
        TweenAnchoredPosition(MovedContent, {-offset, MovedContent->AnchoredPosition().y}, MoveTotalTime)
            .Eased(MoveEase);
}

} // namespace game
