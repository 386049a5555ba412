// Bodies that are being written.
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Carousel.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/GridGroup.h"
#include "engine/ui/HorizontalGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/MeshGraphic.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/ScrollArea.h"
#include "engine/ui/SizeFitter.h"
#include "engine/ui/Slider.h"
#include "engine/ui/SpriteMask.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"
#include "engine/ui/VerticalGroup.h"
#include "engine/render/Texture.h"

namespace engine {

REGISTER_COMPONENT(Canvas)
REGISTER_COMPONENT(CanvasGroup)
REGISTER_COMPONENT(Image)
REGISTER_COMPONENT(RawImage)
REGISTER_COMPONENT(MeshGraphic)
REGISTER_COMPONENT(Text)
REGISTER_COMPONENT(RectMask)
REGISTER_COMPONENT(SpriteMask)
REGISTER_COMPONENT(Button)
REGISTER_COMPONENT(Slider)
REGISTER_COMPONENT(Toggle)
REGISTER_COMPONENT(ToggleGroup)
REGISTER_COMPONENT(InputField)
REGISTER_COMPONENT(ScrollArea)
REGISTER_COMPONENT(Carousel)
REGISTER_COMPONENT(CarouselCell)
REGISTER_COMPONENT(LayoutElement)
REGISTER_COMPONENT(HorizontalGroup)
REGISTER_COMPONENT(VerticalGroup)
REGISTER_COMPONENT(GridGroup)
REGISTER_COMPONENT(SizeFitter)

// Until the package can be read.
[[gnu::weak]] std::shared_ptr<Asset> Assets::Load(std::string_view, std::type_index) { return nullptr; }

class CanvasPainter {};
Canvas::Canvas() = default;
Canvas::~Canvas() = default;
void Canvas::OnCreated() {}
void Canvas::OnEnabled() {}
void Canvas::OnDisabled() {}

void Graphic::OnCreated() {}
void Image::Build(UiMesh&) {}
bool Image::LooksDifferent() { return false; }
LayoutSizes Image::Sizes(int) { return {}; }
void RawImage::Build(UiMesh&) {}
bool RawImage::LooksDifferent() { return false; }
void MeshGraphic::Build(UiMesh&) {}

struct TextLayout {};
Text::Text() = default;
Text::~Text() = default;
void Text::Build(UiMesh&) {}
bool Text::LooksDifferent() { return false; }
LayoutSizes Text::Sizes(int) { return {}; }

void Control::OnPointerDown(PointerEvent&) {}
void Control::OnPointerUp(PointerEvent&) {}
void Control::OnCancel() {}
void Control::OnDisabled() {}
void Control::OnUpdate() {}
void Button::OnPointerEnter(PointerEvent&) {}
void Button::OnPointerExit(PointerEvent&) {}
void Button::OnPointerDown(PointerEvent&) {}
void Button::OnPointerUp(PointerEvent&) {}
void Button::OnPointerClick(PointerEvent&) {}
void Button::OnCancel() {}
void Button::OnUpdate() {}
void Slider::OnCreated() {}
void Slider::OnPointerDown(PointerEvent&) {}
void Slider::OnDrag(PointerEvent&) {}
void Toggle::OnCreated() {}
void Toggle::OnEnabled() {}
void Toggle::OnDisabled() {}
void Toggle::OnPointerClick(PointerEvent&) {}
void InputField::OnCreated() {}
void InputField::OnDisabled() {}
void InputField::OnUpdate() {}
void InputField::OnPointerDown(PointerEvent&) {}
void InputField::OnDrag(PointerEvent&) {}
void ScrollArea::OnEnabled() {}
void ScrollArea::OnDisabled() {}
void ScrollArea::OnPointerDown(PointerEvent&) {}
void ScrollArea::OnBeginDrag(PointerEvent&) {}
void ScrollArea::OnDrag(PointerEvent&) {}
void ScrollArea::OnEndDrag(PointerEvent&) {}
void ScrollArea::OnScroll(PointerEvent&) {}
void Carousel::OnCreated() {}
void Carousel::OnEnabled() {}
void Carousel::OnLateUpdate() {}
void Carousel::OnPointerDown(PointerEvent&) {}
void Carousel::OnPointerUp(PointerEvent&) {}
void Carousel::OnBeginDrag(PointerEvent&) {}
void Carousel::OnDrag(PointerEvent&) {}
void Carousel::OnEndDrag(PointerEvent&) {}
void Carousel::OnScroll(PointerEvent&) {}
LayoutSizes LineGroup::Sizes(int) { return {}; }
void LineGroup::Arrange(int) {}
LayoutSizes GridGroup::Sizes(int) { return {}; }
void GridGroup::Arrange(int) {}

} // namespace engine
