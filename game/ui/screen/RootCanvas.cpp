#include "game/ui/screen/RootCanvas.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"
#include "engine/services/Screen.h"
#include "game/core/GameDebug.h"
#include "game/ui/screen/SafeArea.h"

namespace game {

REGISTER_COMPONENT(RootCanvas)
REGISTER_COMPONENT(CanvasFiter)

void RootCanvas::OnCreated() {
    instance_ = this;
    CurrentCanvas = object->Get<Canvas>();
    ResetCanvas(); // some components read `Width` and `Height` before the start-up ends
}

void RootCanvas::OnUpdate() {
    if (screen_ != Vector2(Screen::Width(), Screen::Height())) ResetCanvas();
}

void RootCanvas::ResetCanvas() {
    screen_ = {Screen::Width(), Screen::Height()};
    Rect safe = SafeScreen::safeArea();
    GameDebug::Log("Screen.width" + ToText(screen_.x) + "screenSafeWidth" + ToText(safe.width));
    Compute(screen_.x, screen_.y, safe.width, safe.height);
}

Vector2 RootCanvas::SizeFor(float screenWidth, float screenHeight) {
    float wide = std::max(screenWidth, screenHeight), narrow = std::min(screenWidth, screenHeight);
    float ratio = wide / narrow;
    return ratio >= 2 ? Vector2(ratio * 1080, 1080) : Vector2(2160, narrow / wide * 2160);
}

void RootCanvas::Compute(float screenWidth, float screenHeight, float safeWidth, float safeHeight) {
    float wide = std::max(screenWidth, screenHeight), narrow = std::min(screenWidth, screenHeight);
    float ratio = wide / narrow;
    Width = SizeFor(wide, narrow).x;
    Height = SizeFor(wide, narrow).y;
    bool known = std::isfinite(safeWidth) && std::isfinite(safeHeight);
    // Keep these numbers `float`: with `double`, `ceil` would make some screens a unit wider.
    SafeWidth =
        ratio < 2 || !known ? 2160 : std::ceil(Height / (narrow / safeHeight) * (safeWidth / safeHeight));
}

void CanvasFiter::ResetCanvasFiter() {
    if (Ref<Canvas> canvas = object->Get<Canvas>()) canvas->match = Canvas::kWholeDesign;
}

} // namespace game
