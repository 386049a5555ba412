// Bodies that are being written.
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/MeshGraphic.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"

namespace engine {

REGISTER_COMPONENT(Image)
REGISTER_COMPONENT(RawImage)
REGISTER_COMPONENT(MeshGraphic)
REGISTER_COMPONENT(Text)
REGISTER_COMPONENT(InputField)

// Until the package can be read.
[[gnu::weak]] std::shared_ptr<Asset> Assets::Load(std::string_view, std::type_index) {
    return nullptr;
}

struct DrawnGraphic {};
Graphic::Graphic() = default;
Graphic::~Graphic() = default;
void Graphic::OnCreated() {}
float Sprite::AlphaAt(Vector2) const {
    return 1;
}
void Image::Build(UiMesh&) {}
bool Image::LooksDifferent() {
    return false;
}
LayoutSizes Image::Sizes(int) {
    return {};
}
void RawImage::Build(UiMesh&) {}
bool RawImage::LooksDifferent() {
    return false;
}
void MeshGraphic::Build(UiMesh&) {}

struct TextLayout {};
Text::Text() = default;
Text::~Text() = default;
void Text::Build(UiMesh&) {}
bool Text::LooksDifferent() {
    return false;
}
LayoutSizes Text::Sizes(int) {
    return {};
}

void InputField::OnCreated() {}
void InputField::OnDisabled() {}
void InputField::OnUpdate() {}
void InputField::OnPointerDown(PointerEvent&) {}
void InputField::OnDrag(PointerEvent&) {}
void InputField::EndEdit() {}
void InputField::Type(const std::string&) {}
void InputField::Key(const std::string&, bool, bool) {}

} // namespace engine
