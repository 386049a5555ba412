#include "game/spare/world/TestComponents.h"

#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "game/core/FormatText.h"
#include "game/world/role/PlayerCameraCtrl.h"

namespace game {

REGISTER_COMPONENT(test)
REGISTER_COMPONENT(TestMaxDisMinDis)

void test::OnUpdate() {
    const auto& fingers = Input::Fingers();
    const Vector2 fingerPosition = fingers.empty() ? Vector2(0) : fingers[0].position;
    Log::Info(FormatText("{0}, {1}", fingerPosition.x, fingerPosition.y));
    Log::Error(FormatText("{0}, {1}", pos.x, pos.y));
    const float depth = mainCamera->WorldToScreen(m_obj->transform->Position()).z;
    m_obj->transform->SetPosition(mainCamera->ScreenToWorld({pos.x, pos.y, depth}));
}

void TestMaxDisMinDis::Init(Ref<Transform> prey, const std::string& path) {
    Prey = prey;
    PathName = path;
    IsStart = true;
}

void TestMaxDisMinDis::OnUpdate() {
    Ref<PlayerCameraCtrl> playerCamera = FindFirst<PlayerCameraCtrl>();
    if (IsStart && playerCamera && Prey) {
        const float distance =
            glm::distance(playerCamera->environCamera->transform->Position(), Prey->Position());
        const bool isFirstDistance = min == 0 || max == 0;
        min = isFirstDistance ? distance : std::min(min, distance);
        max = isFirstDistance ? distance : std::max(max, distance);
    }
    if (std::exchange(isShowLoge, false))
        Log::Error(FormatText("路线：{0}  最小距离：{1}  最大距离：{2}", PathName, min, max));
}

} // namespace game
