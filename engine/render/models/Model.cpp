#include "engine/render/models/Model.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/render/Extras.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/render/models/SkinnedMeshRenderer.h"

namespace engine {

namespace {
std::shared_ptr<Asset> ReadModel(const AssetSource& source) {
    return Model::Read(source);
}
std::shared_ptr<Asset> MakeMissingModel() {
    return Model::StandIn();
}
} // namespace
REGISTER_ASSET(Model, "model", (".glb"), ReadModel, MakeMissingModel)

Model::~Model() {
    if (original_) World::Current().DestroyNow(original_);
}

std::shared_ptr<AnimationClip> Model::Clip(std::string_view name) const {
    for (const auto& clip : clips_)
        if (clip->name == name) return clip;
    return nullptr;
}

std::vector<std::shared_ptr<Asset>> Model::Parts() const {
    std::vector<std::shared_ptr<Asset>> parts(clips_.begin(), clips_.end());
    parts.insert(parts.end(), meshes_.begin(), meshes_.end());
    parts.insert(parts.end(), materials_.begin(), materials_.end());
    return parts;
}

std::shared_ptr<Model> Model::StandIn() {
    auto model = std::make_shared<Model>();
    auto mesh = std::make_shared<Mesh>();
    for (int side = 0; side < 6; ++side) {
        Vector3 normal(0), xAxis(0), yAxis(0);
        float normalSign = side % 2 ? 1.0f : -1.0f;
        normal[side / 2] = normalSign;
        xAxis[(side / 2 + 1) % 3] = 1;
        yAxis[(side / 2 + 2) % 3] = normalSign;
        auto firstVertex = static_cast<uint32_t>(mesh->positions.size());
        for (Vector2 corner : {Vector2(-1, -1), {1, -1}, {1, 1}, {-1, 1}}) {
            mesh->positions.push_back((normal + xAxis * corner.x + yAxis * corner.y) * 0.5f +
                                      Vector3(0, 0.5f, 0));
            mesh->normals.push_back(normal);
        }
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh->indices.push_back(firstVertex + corner);
    }
    mesh->name = "missing";
    mesh->UpdateBounds();
    auto material = std::make_shared<Material>("Unlit");
    material->SetTint({1, 0, 1, 1});
    material->doubleSided = true;
    model->meshes_ = {mesh};
    model->materials_ = {material};
    Node node;
    node.name = "missing";
    node.mesh = 0;
    node.materials = {material};
    model->nodes_ = {node};
    return model;
}

Ref<SceneObject> Model::Original() {
    if (original_) return original_;
    World& world = World::Current();
    size_t slash = location.find_last_of('/');
    std::string fileName = slash == std::string::npos ? location : location.substr(slash + 1);
    original_ = world.CreateOriginal(fileName.empty() ? "Model" : fileName.substr(0, fileName.find('.')));
    if (!clips_.empty()) original_->Add<ClipPlayer>()->clips = clips_;

    std::vector<Ref<SceneObject>> objects;
    for (const Node& node : nodes_) {
        Ref<SceneObject> parent = node.parent < 0 ? original_ : objects[static_cast<size_t>(node.parent)];
        Ref<SceneObject> object = world.CreateOriginal(node.name, parent);
        objects.push_back(object);
        object->transform->SetLocalPosition(node.position);
        object->transform->SetLocalRotation(node.rotation);
        object->transform->SetLocalScale(node.scale);
        object->SetActive(node.active);
        if (!node.extras.empty()) {
            auto extras = object->Add<Extras>();
            for (const auto& [key, text] : node.extras) extras->entries.push_back({key, text});
        }
        for (size_t i = 0; i < node.instances.size(); ++i) {
            auto instancedRenderer = object->Add<InstancedMeshRenderer>();
            instancedRenderer->mesh = meshes_[static_cast<size_t>(node.instances[i].first)];
            instancedRenderer->instances = node.instances[i].second;
            instancedRenderer->materials = {node.instanceMaterials[i]};
        }
    }
    for (size_t i = 0; i < nodes_.size(); ++i) {
        const Node& node = nodes_[i];
        if (node.mesh < 0) continue;
        std::shared_ptr<Mesh> mesh = meshes_[static_cast<size_t>(node.mesh)];
        Ref<Renderer> renderer;
        if (node.joints.empty()) {
            auto meshRenderer = objects[i]->Add<MeshRenderer>();
            meshRenderer->mesh = mesh;
            renderer = meshRenderer;
        } else {
            auto skinnedRenderer = objects[i]->Add<SkinnedMeshRenderer>();
            skinnedRenderer->mesh = mesh;
            for (int joint : node.joints)
                skinnedRenderer->joints.push_back(objects[static_cast<size_t>(joint)]->transform);
            renderer = skinnedRenderer;
        }
        renderer->materials = node.materials;
        if (node.hidden) renderer->SetEnabled(false);
        if (Ref<Extras> extras = objects[i]->Get<Extras>()) {
            renderer->seenUpTo = extras->Number("seen_up_to");
            renderer->seenFrom = extras->Number("seen_from");
        }
    }
    return original_;
}

} // namespace engine
