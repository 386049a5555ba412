// A model file (.glb): nodes with meshes, skins and what their author wrote beside them, and the clips that
// move them.
//
//     Ref<SceneObject> wolf = Instantiate(Assets::Load<Model>("Assets/HotRes/Animals/Wolf"));
//     wolf->Get<ClipPlayer>()->Play("Run");
//
// The top object has the name of the file; the file's own nodes stand below it, all mirrored from the file's
// right-handed axes. Meshes that occur many times without moving (grass, trees) are drawn by one
// InstancedMeshRenderer a kind instead of by thousands of nodes: "pine_001" … "pine_180" become one object
// "pine".
//
// The wind bends what wears a material "grass…" or "leaves…", the more the higher above its foot. On a sky it
// moves what shines through, but for the faint glow around the sun.
#pragma once

#include <memory>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/assets/ObjectTree.h"
#include "engine/render/Material.h"
#include "engine/render/models/InstancedMeshRenderer.h"
#include "engine/render/models/Mesh.h"

namespace engine {

class Model : public ObjectTree {
  public:
    ~Model() override;

    // Both throw AssetError that says what is wrong in the file.
    static std::shared_ptr<Model> Read(const AssetSource& source);
    static std::shared_ptr<Model> ReadFile(const std::string& path);
    static std::shared_ptr<Model> StandIn(); // a box nobody can miss

    // The nodes, made when first asked for.
    Ref<SceneObject> Original() override;

    const std::vector<std::shared_ptr<AnimationClip>>& Clips() const { return clips_; }
    std::shared_ptr<AnimationClip> Clip(std::string_view name) const;
    const std::vector<std::shared_ptr<Mesh>>& Meshes() const { return meshes_; }
    const std::vector<std::shared_ptr<Material>>& Materials() const { return materials_; }
    std::vector<std::shared_ptr<Asset>> Parts() const override; // all three

  private:
    friend class ModelReader;
    friend class PackedModel;
    struct Node {
        std::string name;
        int parent = -1; // an earlier one; -1: the top object
        Vector3 position{0}, scale{1};
        Quaternion rotation = kIdentity;
        int mesh = -1;
        std::vector<int> joints; // nodes, for a mesh that follows them
        std::vector<std::shared_ptr<Material>> materials;
        std::vector<std::pair<std::string, std::string>> extras;
        std::vector<std::pair<int, std::shared_ptr<Instances>>> instances; // meshes that stand around
        std::vector<std::shared_ptr<Material>> instanceMaterials;
        bool active = true, hidden = false;
    };
    std::vector<Node> nodes_;
    std::vector<std::shared_ptr<Mesh>> meshes_;
    std::vector<std::shared_ptr<Material>> materials_;
    std::vector<std::shared_ptr<AnimationClip>> clips_;
    Ref<SceneObject> original_;
};

} // namespace engine
