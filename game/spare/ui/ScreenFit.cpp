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
    float extra = RootCanvas::Width - 1920, anchor = rect.AnchorMin().x;
    if (AnchorFiter != AnchorFiter::None && (anchor == 0 || anchor == 0.5f || anchor == 1)) {
        float wanted = static_cast<float>(AnchorFiter) / 2; // as an anchor: left 0, middle 0.5, right 1
        rect.SetAnchoredX(rect.AnchoredPosition().x + (wanted - anchor) * extra);
        rect.SetZ(0);
    }
    if (FitWidth) rect.SetWidth(rect.Width() + extra);
}

void FitScaleTools::OnStarted() {
    Vector2 screen(Screen::Width(), Screen::Height());
    float shape = screen.x / screen.y;
    bool normal = shape > 1.7777778f;
    if (normal ? NormalFitWidth : PadFitWidth)
        transform->SetLocalScale(Vector3(shape / (FitWidthValue / FitHeightValue)));
    if (normal ? NormalFitHeight : PadFitHeight)
        transform->SetLocalScale(Vector3(1 / shape / (FitHeightValue / FitWidthValue)));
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

void AutoResizeText::SetText(const std::string& words) {
    text = words;
    RectOf(object)->SetWidth(PreferredWidth());
}

void AutoResizeText::OnCreated() {
    Text::OnCreated();
    SetText(text);
}

} // namespace game
