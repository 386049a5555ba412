#include "game/spare/ui/UIUtility.h"

#include "game/ui/windows/UICommpont.h"

namespace game {

Vector2 UIUtility::Convert3DToUI(const Ref<Camera>& camera, Vector3 pos) {
    if (!camera) return Vector2(0);
    return UICommpont::Instance()->m_UICanvas->ScreenToCanvas(Vector2(camera->WorldToScreen(pos)));
}

} // namespace game
