// An authored tree of objects with their components: a window, an animal, a rifle, a whole scene.
// content/README.md tells how the files are written.
#pragma once

#include <string_view>

#include "engine/assets/ObjectTree.h"

namespace engine {

class Template : public ObjectTree {
  public:
    Template() = default;
    ~Template() override;

    Ref<SceneObject> Original() override { return root_; }

    // All that is wrong in the text goes to `faults`, each with file, line, node, component and field; the
    // rest stands. Throws AssetError when it is no JSON at all.
    static std::shared_ptr<Template> Read(std::string_view location, std::string_view text);

  private:
    // The holder bears the location as its name and keeps the root out of every scene.
    Ref<SceneObject> holder_, root_;
};

} // namespace engine
