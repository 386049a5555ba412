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
    if (screenSize_ != Vector2(Screen::Width(), Screen::Height())) ResetCanvas();
}

void RootCanvas::ResetCanvas() {
    screenSize_ = {Screen::Width(), Screen::Height()};
    Rect safeArea = SafeScreen::safeArea();
    GameDebug::Log("Screen.width" + ToText(screenSize_.x) + "screenSafeWidth" + ToText(safeArea.width));
    Compute(screenSize_.x, screenSize_.y, safeArea.width, safeArea.height);
}

Vector2 RootCanvas::SizeFor(float screenWidth, float screenHeight) {
    float longSide = std::max(screenWidth, screenHeight), shortSide = std::min(screenWidth, screenHeight);
    float aspectRatio = longSide / shortSide;
    return aspectRatio >= 2 ? Vector2(aspectRatio * 1080, 1080) : Vector2(2160, shortSide / longSide * 2160);
}

void RootCanvas::Compute(float screenWidth, float screenHeight, float safeWidth, float safeHeight) {
    float longSide = std::max(screenWidth, screenHeight), shortSide = std::min(screenWidth, screenHeight);
    float aspectRatio = longSide / shortSide;
    Width = SizeFor(longSide, shortSide).x;
    Height = SizeFor(longSide, shortSide).y;
    bool isSafeAreaKnown = std::isfinite(safeWidth) && std::isfinite(safeHeight);
    // Keep these numbers `float`: with `double`, `ceil` would make some screens a unit wider.
    SafeWidth = aspectRatio < 2 || !isSafeAreaKnown
                    ? 2160
                    : std::ceil(Height / (shortSide / safeHeight) * (safeWidth / safeHeight));
}

void CanvasFiter::ResetCanvasFiter() {
    if (Ref<Canvas> canvas = object->Get<Canvas>()) canvas->match = Canvas::kWholeDesign;
}

} // namespace game
