// An asset that is a tree of scene objects and is used by copying it: a template or a model.
//
//     Ref<SceneObject> wolf = Instantiate(Assets::Load<Template>("Assets/HotRes/Animals/Wolf"), parent);
#pragma once

#include "engine/assets/Assets.h"
#include "engine/scene/World.h"

namespace engine {

class ObjectTree : public Asset {
  public:
    // The tree that is copied. It is in no scene and gets no callbacks. Changes to it appear in all later
    // copies.
    virtual Ref<SceneObject> Original() = 0;
};

// Returns a copy. Null, with an error in the log, if `tree` is null or empty.
Ref<SceneObject> Instantiate(const std::shared_ptr<ObjectTree>& tree, Ref<SceneObject> parent = nullptr);

} // namespace engine
