// An authored tree of objects with their components: a window, an animal, a rifle, a whole scene. content/README.md
// tells how the files are written. Copies are made with `Instantiate`:
//
//     Ref<SceneObject> wolf = Instantiate(Assets::Load<Template>("Assets/HotRes/Animals/Wolf"), parent);
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/Assets.h"
#include "engine/scene/World.h"

namespace engine {

class Template : public Asset {
  public:
    Template() = default;
    ~Template() override;

    // The original that copies are made from. What is changed on it shows in every later copy.
    const Ref<SceneObject>& Root() const { return root_; }

    // Builds the original. All that is wrong in the text goes to `faults`, each with file, node, component and field;
    // the rest stands. Throws AssetError when it is no JSON at all.
    static std::shared_ptr<Template> Read(std::string_view location, std::string_view text);

  private:
    Ref<SceneObject> holder_, root_; // the holder is named by the location and keeps the root out of every scene
};

// None, with a log line, when there is no template.
Ref<SceneObject> Instantiate(const std::shared_ptr<Template>& original, Ref<SceneObject> parent = nullptr);

// What "model" in a template takes its nodes from. The asset kind named "model" reads one.
class NodeSource {
  public:
    virtual ~NodeSource() = default;
    // Makes the file's nodes as children of `root`, with all components that show them.
    virtual void BuildBelow(const Ref<SceneObject>& root) const = 0;
};

} // namespace engine
