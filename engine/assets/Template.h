// An authored tree of objects with their components: a window, an animal, a rifle, a whole scene.
// content/README.md describes the file format.
#pragma once

#include <string_view>

#include "engine/assets/ObjectTree.h"

namespace engine {

class Template : public ObjectTree {
  public:
    Template() = default;
    ~Template() override;

    Ref<SceneObject> Original() override { return root_; }

    // Adds each mistake in the text to `faults`, with its file, line, node, component and field, and builds
    // the rest. Throws AssetError if the text isn't valid JSON.
    static std::shared_ptr<Template> Read(std::string_view location, std::string_view text);

  private:
    // The parent belongs to no scene, so the root doesn't either.
    Ref<SceneObject> rootParent_, root_;
};

} // namespace engine
