// An asset that is a tree of scene objects, of which copies are made: a template or a model.
//
//     Ref<SceneObject> wolf = Instantiate(Assets::Load<Template>("Assets/HotRes/Animals/Wolf"), parent);
#pragma once

#include "engine/assets/Assets.h"
#include "engine/scene/World.h"

namespace engine {

class ObjectTree : public Asset {
  public:
    // What copies are made from: outside every scene, without callbacks. A change to it shows in every later
    // copy.
    virtual Ref<SceneObject> Original() = 0;
};

// None, with a log line, when there is no such tree.
Ref<SceneObject> Instantiate(const std::shared_ptr<ObjectTree>& tree, Ref<SceneObject> parent = nullptr);

} // namespace engine
