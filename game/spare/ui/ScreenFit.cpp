#include "game/spare/ui/ScreenFit.h"

#include "engine/scene/SceneObject.h"
#include "engine/services/Screen.h"
#include "game/ui/screen/RootCanvas.h"

namespace game {

REGISTER_COMPONENT(RectAnchorPositionTools)
REGISTER_COMPONENT(FitScaleTools)
REGISTER_COMPONENT(ScaleWithScreenHeight)
REGISTER_COMPONENT(ScaleWithScreenWidth)
REGISTER_COMPONENT(PlatformActiveTools)
REGISTER_COMPONENT(AutoResizeText)

void RectAnchorPositionTools::OnStarted() {
    RectTransform& rect = *RectOf(object);
    float extraWidth = RootCanvas::Width - 1920, anchorX = rect.AnchorMin().x;
    if (AnchorFiter != AnchorFiter::None && (anchorX == 0 || anchorX == 0.5f || anchorX == 1)) {
        float newAnchor = static_cast<float>(AnchorFiter) / 2; // as an anchor: left 0, middle 0.5, right 1
        rect.SetAnchoredX(rect.AnchoredPosition().x + (newAnchor - anchorX) * extraWidth);
        rect.SetZ(0);
    }
    if (FitWidth) rect.SetWidth(rect.Width() + extraWidth);
}

void FitScaleTools::OnStarted() {
    Vector2 screenSize(Screen::Width(), Screen::Height());
    float aspectRatio = screenSize.x / screenSize.y;
    bool isWiderThan16To9 = aspectRatio > 1.7777778f;
    if (isWiderThan16To9 ? NormalFitWidth : PadFitWidth)
        transform->SetLocalScale(Vector3(aspectRatio / (FitWidthValue / FitHeightValue)));
    if (isWiderThan16To9 ? NormalFitHeight : PadFitHeight)
        transform->SetLocalScale(Vector3(1 / aspectRatio / (FitHeightValue / FitWidthValue)));
}

void ScaleWithScreenHeight::OnStarted() {
    transform->SetLocalScale(Vector3(RootCanvas::Height / 1080));
}

void ScaleWithScreenWidth::OnStarted() {
    transform->SetLocalScale({RootCanvas::Width / 2160, RootCanvas::Height / 1080, 1});
}

void PlatformActiveTools::OnCreated() {
    object->SetActive(androidActive);
}

void AutoResizeText::SetText(const std::string& newText) {
    text = newText;
    RectOf(object)->SetWidth(PreferredWidth());
}

void AutoResizeText::OnCreated() {
    Text::OnCreated();
    SetText(text);
}

} // namespace game
