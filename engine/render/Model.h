// A model file (.glb): nodes with meshes, skins and what their author wrote beside them, and the clips that move them.
//
// The nodes are an original to be copied: `Instantiate(model, parent)`. Meshes that occur many times without
// moving (grass, trees) are drawn by one InstancedMeshRenderer a mesh and group instead of by thousands of nodes.
#pragma once

#include <memory>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/assets/ObjectTree.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace engine {

class Model : public ObjectTree {
  public:
    ~Model() override;

    // Throws AssetError that says what is wrong in the file.
    static std::shared_ptr<Model> Read(const AssetSource& source);
    static std::shared_ptr<Model> ReadFile(const std::string& path);
    static std::shared_ptr<Model> StandIn(); // a box nobody can miss

    // The nodes, made when first asked for. Needs a world.
    Ref<SceneObject> Original() override;

    const std::vector<std::shared_ptr<AnimationClip>>& Clips() const { return clips_; }
    std::shared_ptr<AnimationClip> Clip(std::string_view name) const;
    const std::vector<std::shared_ptr<Mesh>>& Meshes() const { return meshes_; }
    const std::vector<std::shared_ptr<Material>>& Materials() const { return materials_; }
    std::vector<std::shared_ptr<Asset>> Parts() const override; // all three

  private:
    friend class ModelReader;
    struct Node;
    std::vector<Node> nodes_; // parents first
    std::vector<std::shared_ptr<Mesh>> meshes_;
    std::vector<std::shared_ptr<Material>> materials_;
    std::vector<std::shared_ptr<AnimationClip>> clips_;
    Ref<SceneObject> original_;
};

} // namespace engine
