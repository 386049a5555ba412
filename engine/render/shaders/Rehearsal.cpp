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

VertexBuffer& Triangle(bool bends) {
    static const auto make = [](bool follows) {
        Mesh mesh;
        mesh.positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
        mesh.normals.assign(3, kUp);
        mesh.indices = {0, 1, 2};
        if (follows) mesh.bones.resize(3);
        return mesh;
    };
    static const Mesh still = make(false), bent = make(true);
    return MeshBuffers::Of(bends ? bent : still).buffer;
}

std::shared_ptr<Material> With(const Material& material, const char* value, float number) {
    auto copy = std::make_shared<Material>(material);
    copy->SetFloat(value, number);
    return copy;
}

} // namespace

std::vector<Painter::Look> Painter::LooksOf(const SceneObject& thing) {
    std::vector<Look> looks;
    for (const Ref<Renderer>& renderer : thing.AllBelow<Renderer>(true))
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

    std::vector<Look> all;
    std::set<std::tuple<std::string, bool, bool, bool, bool, bool>> known;
    for (const Look& look : looks) {
        const Material& material = *look.material;
        if (!known
                 .emplace(material.Shader(), look.bends, material.CurrentLook().texture.texture != nullptr,
                          material.blended || material.Tint().a < 1, material.doubleSided, material.onSurface)
                 .second)
            continue;
        const Shaders::Kind kind = Shaders::Find(material.Shader());
        all.push_back(
            {kind == Shaders::Ghost ? With(*look.material, "_Alpha", 0.5f) : look.material, look.bends});
        if (kind == Shaders::Lit && look.bends)
            all.push_back({With(*look.material, "_alpha_amount", 0.5f), true});
    }
    Sight sight = SightOf(camera);
    const Matrix4 place = Placement(sight.eye, kIdentity, Vector3(1e-4f));
    const std::vector<Matrix4> pose{place};
    auto draw = [&](ShadowMap* shadows) {
        DrawList list(sight);
        for (const Look& look : all)
            for (const bool wades : {false, true}) {
                if (wades && (waters_.empty() || !look.bends)) continue;
                const size_t first = list.Size();
                list.Add(Triangle(look.bends), 0, 3, *look.material, place, 1, look.bends ? &pose : nullptr);
                if (wades) list.Immerse(first, 0);
            }
        Paint(list, *environment, shadows);
    };
    if (lastCamera_.shadows) {
        glBindFramebuffer(GL_FRAMEBUFFER, lastCamera_.shadows->Picture().Framebuffer());
        sight.ofSun = true;
        draw(nullptr);
        sight.ofSun = false;
    }
    auto drawInto = [&](RenderTexture& picture) {
        glBindFramebuffer(GL_FRAMEBUFFER, picture.Framebuffer(SamplesOf(camera, picture)));
        glViewport(0, 0, picture.Width(), picture.Height());
        for (const bool magnified : {false, true}) {
            sight.magnified = magnified;
            sight.glows = !magnified;
            draw(lastCamera_.shadows);
        }
    };
    drawInto(target);
    if (camera.target) return target.Resolve();
    if (!AdaptsQuality()) return;
    // Does the same for the smaller picture that is drawn when the quality drops.
    LowerQuality({.size = 0.9f, .hasSmoothEdges = false}, camera.samples > 1);
    Draw(camera);
    drawInto(TargetOf(camera));
    ScaleUp();
    fineness_ = {};
}

} // namespace engine
