// Lets animations fade a `TextMesh` by moving `alpha`.
#pragma once

#include "engine/ui/painting/TextMesh.h"
#include "game/core/Common.h"

namespace game {

class TextMeshSetter : public Component {
  public:
    float alpha = 1;

    void OnStarted() override { OnUpdate(); }
    void OnUpdate() override {
        if (Ref<TextMesh> textMesh = Get<TextMesh>()) textMesh->color.a = alpha;
    }
    REFLECT(TextMeshSetter, Component, alpha)
};

} // namespace game
