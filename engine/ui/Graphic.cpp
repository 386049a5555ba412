#include "engine/ui/Graphic.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/painting/CanvasPainter.h"

namespace engine {

Graphic::Graphic() = default;
Graphic::~Graphic() = default;

RectTransform* Graphic::Rectangle() const {
    return RectOf(object);
}

void Graphic::OnCreated() {
    object->GetOrAdd<RectTransform>();
}

} // namespace engine
