// A model file (.glb): nodes with meshes, skins and custom properties, and the clips that move them.
//
//     Ref<SceneObject> wolf = Instantiate(Assets::Load<Model>("Assets/HotRes/Animals/Wolf"));
//     wolf->Get<ClipPlayer>()->Play("Run");
//
// The root object is named after the file. The file's nodes are below it, mirrored, because the file's axes
// are right-handed. Many static nodes of one kind (grass, trees) are merged into one object with an
// `InstancedMeshRenderer`: "pine_001" … "pine_180" become "pine".
//
// The wind moves plants and clouds. Their materials have names that begin with "grass" or "leaves" for
// plants, and with "sky" for the sky, whose half-transparent parts are the clouds. The top of a plant moves
// the most.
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

    // Both throw an AssetError that says what is wrong with the file.
    static std::shared_ptr<Model> Read(const AssetSource& source);
    static std::shared_ptr<Model> ReadFile(const std::string& path);
    static std::shared_ptr<Model> StandIn(); // a bright pink box, shown for a model that can't be read

    // The root object, created on the first call.
    Ref<SceneObject> Original() override;

    const std::vector<std::shared_ptr<AnimationClip>>& Clips() const { return clips_; }
    std::shared_ptr<AnimationClip> Clip(std::string_view name) const;
    const std::vector<std::shared_ptr<Mesh>>& Meshes() const { return meshes_; }
    const std::vector<std::shared_ptr<Material>>& Materials() const { return materials_; }
    std::vector<std::shared_ptr<Asset>> Parts() const override; // clips, meshes and materials

  private:
    friend class ModelReader;
    friend class PackedModel;
    struct Node {
        std::string name;
        int parent = -1; // index of an earlier node; -1 = the root object
        Vector3 position{0}, scale{1};
        Quaternion rotation = kIdentity;
        int mesh = -1;
        std::vector<int> joints; // indices of nodes, if the mesh is skinned
        std::vector<std::shared_ptr<Material>> materials;
        std::vector<std::pair<std::string, std::string>> extras;
        std::vector<std::pair<int, std::shared_ptr<Instances>>> instances; // meshes and their places
        std::vector<std::shared_ptr<Material>> instanceMaterials;
        bool active = true;
        bool hidden = false; // its renderer starts disabled
    };
    std::vector<Node> nodes_;
    std::vector<std::shared_ptr<Mesh>> meshes_;
    std::vector<std::shared_ptr<Material>> materials_;
    std::vector<std::shared_ptr<AnimationClip>> clips_;
    Ref<SceneObject> original_; // the tree of objects that is copied; null until the first copy
};

} // namespace engine
