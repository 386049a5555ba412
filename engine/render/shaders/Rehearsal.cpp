// A shader is compiled when something is first drawn with it, which takes longer than a frame. So the game
// draws something with each shader in advance: triangles that are too small to be seen.
#include <set>
#include <tuple>

#include <epoxy/gl.h>

#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/DrawList.h"
#include "engine/render/Environment.h"
#include "engine/render/Painter.h"
#include "engine/render/Renderer.h"
#include "engine/render/light/ShadowMap.h"
#include "engine/render/models/MeshBuffers.h"
#include "engine/render/pictures/RenderTexture.h"

namespace engine {

namespace {

VertexBuffer& TinyTriangle(bool isSkinned) {
    static const auto makeMesh = [](bool hasBones) {
        Mesh mesh;
        mesh.positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
        mesh.normals.assign(3, kUp);
        mesh.indices = {0, 1, 2};
        if (hasBones) mesh.bones.resize(3);
        return mesh;
    };
    static const Mesh unskinnedMesh = makeMesh(false), skinnedMesh = makeMesh(true);
    return MeshBuffers::Of(isSkinned ? skinnedMesh : unskinnedMesh).buffer;
}

std::shared_ptr<Material> CopyWithValue(const Material& material, const char* valueName, float value) {
    auto copy = std::make_shared<Material>(material);
    copy->SetFloat(valueName, value);
    return copy;
}

} // namespace

std::vector<Painter::Look> Painter::LooksOf(const SceneObject& object) {
    std::vector<Look> looks;
    for (const Ref<Renderer>& renderer : object.AllBelow<Renderer>(true))
        for (const std::shared_ptr<Material>& material : renderer->SharedMaterials())
            if (material) looks.push_back({material, renderer->Moves()});
    return looks;
}

void Painter::PrecompileShaders(Camera& camera, std::vector<Look> looks) {
    if (!Display::Current()) return;
    for (const Renderer* renderer : renderers_) // also those out of view: the camera may turn to them later
        if (renderer->object->IsOnOneOf(camera.layerMask))
            for (const std::shared_ptr<Material>& material : renderer->SharedMaterials())
                if (material) looks.push_back({material, renderer->Moves()});
    DrawAlone(camera); // prepares the present scene and its shadows
    RenderTexture& target = camera.target ? *camera.target : Display::Current()->Screen();
    const auto environment = camera.Surroundings();

    std::vector<Look> distinctLooks;
    std::set<std::tuple<std::string, bool, bool, bool, bool, bool>> addedLookKeys;
    for (const Look& look : looks) {
        const Material& material = *look.material;
        if (!addedLookKeys
                 .emplace(material.Shader(), look.isSkinned,
                          material.CurrentLook().texture.texture != nullptr,
                          material.blended || material.Tint().a < 1, material.doubleSided, material.onSurface)
                 .second)
            continue;
        const Shaders::Kind shaderKind = Shaders::Find(material.Shader());
        distinctLooks.push_back(
            {shaderKind == Shaders::Ghost ? CopyWithValue(*look.material, "_Alpha", 0.5f) : look.material,
             look.isSkinned});
        if (shaderKind == Shaders::Lit && look.isSkinned)
            distinctLooks.push_back({CopyWithValue(*look.material, "_alpha_amount", 0.5f), true});
    }
    Sight sight = SightOf(camera);
    const Matrix4 localToWorld = Placement(sight.eye, kIdentity, Vector3(1e-4f));
    const std::vector<Matrix4> pose{localToWorld};
    auto drawLooks = [&](ShadowMap* shadows) {
        DrawList list(sight);
        for (const Look& look : distinctLooks)
            for (const bool isWading : {false, true}) {
                if (isWading && (waters_.empty() || !look.isSkinned)) continue;
                const size_t firstItem = list.Size();
                list.Add(TinyTriangle(look.isSkinned), 0, 3, *look.material, localToWorld, 1,
                         look.isSkinned ? &pose : nullptr);
                if (isWading) list.Immerse(firstItem, 0);
            }
        PaintList(list, *environment, shadows);
    };
    if (lastCamera_.shadows) {
        glBindFramebuffer(GL_FRAMEBUFFER, lastCamera_.shadows->Picture().Framebuffer());
        sight.ofSun = true;
        drawLooks(nullptr);
        sight.ofSun = false;
    }
    auto drawLooksInto = [&](RenderTexture& texture) {
        glBindFramebuffer(GL_FRAMEBUFFER, texture.Framebuffer(SamplesOf(camera, texture)));
        glViewport(0, 0, texture.Width(), texture.Height());
        for (const bool isMagnified : {false, true}) {
            sight.magnified = isMagnified;
            sight.glows = !isMagnified;
            drawLooks(lastCamera_.shadows);
        }
    };
    drawLooksInto(target);
    if (camera.target) return target.Resolve();
    if (!MayLowerQuality()) return;
    // Does the same for the smaller picture that is drawn when the quality drops.
    LowerQuality({.scale = 0.9f, .hasSmoothEdges = false}, camera.samples > 1);
    Draw(camera);
    drawLooksInto(TargetOf(camera));
    ScaleUpToScreen();
    currentFineness_ = {};
}

} // namespace engine
