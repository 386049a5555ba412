#include "engine/render/ListPainter.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include <epoxy/gl.h>
#include <glm/gtc/matrix_inverse.hpp>

#include "engine/frame/Time.h"
#include "engine/render/Environment.h"
#include "engine/render/land/Relief.h"
#include "engine/render/light/LightMaps.h"
#include "engine/render/light/ShadowMap.h"
#include "engine/services/Hardware.h"

namespace engine {

namespace {

// In seconds: 2000 pi. The shaders' `time` then starts over at 0, because large numbers lose precision. Waves
// don't jump at that moment as long as the factors of `time` have at most three decimals.
constexpr double kShaderTimePeriod = 6283.185307;
constexpr int kTrianglesPerFlush = 3000;

Vector3 Rgb(Color color) {
    return {color.r, color.g, color.b};
}

} // namespace

ListPainter::ListPainter(DrawList& list, const Light& light, int samplesPerPixel, Painter::Counts& drawCounts)
    : cameraView_(list.sight), items_(list.Sorted()), light_(light), samplesPerPixel_(samplesPerPixel),
      drawCounts_(drawCounts) {}

void ListPainter::Paint() {
    glEnable(GL_DEPTH_TEST);
    glFrontFace(GL_CW); // triangles are clockwise, because z points away from the viewer
    for (const Item& item : items_) {
        if (item.kind == Shaders::Ghost && !areAnimalsInStencil_) MarkAnimalsInStencil();
        const unsigned shaderVariant = ShaderVariantOf(item);
        UseProgram(Shaders::Program(item.kind, shaderVariant));
        SetTransformUniforms(item);
        if (!cameraView_.ofSun) SetMaterialUniforms(item, shaderVariant);
        SetBlending(item);
        DrawItem(item);
        FlushCommandsIfDue(item);
    }
    glDepthFunc(GL_LEQUAL);
    if (areAnimalsInStencil_) glDisable(GL_STENCIL_TEST);
}

// ---- Which shader ----

unsigned ListPainter::ShaderVariantOf(const Item& item) const {
    unsigned shaderVariant = item.pose ? Shaders::Bones : 0u;
    if (cameraView_.ofSun) return shaderVariant;
    const Material::Look& look = item.material->CurrentLook();
    if (look.texture.texture) shaderVariant |= Shaders::Textured;
    if (look.dissolved > 0) shaderVariant |= Shaders::Dissolving;
    if (light_.shadows &&
        (item.kind == Shaders::Lit || item.kind == Shaders::Grass || item.kind == Shaders::Glossy))
        shaderVariant |= Shaders::Shadowed | (light_.softShadows ? Shaders::Soft : 0u);
    if (cameraView_.magnified && item.IsLand()) shaderVariant |= Shaders::Rough;
    if (cameraView_.glows && item.kind == Shaders::Sky) shaderVariant |= Shaders::Glinting;
    if (item.isWading) shaderVariant |= Shaders::Wading;
    if (LightMapOf(item)) shaderVariant |= Shaders::Baked;
    if (item.kind == Shaders::Water) {
        const bool isSunOrMoonVisible =
            light_.environment.paintedSky.glow != Vector3(0); // false under thick clouds
        if (look.waves < 1) shaderVariant |= Shaders::Plain;
        if (look.waves > 1 && isSunOrMoonVisible) shaderVariant |= Shaders::Glinting;
    }
    return shaderVariant;
}

const LightMap* ListPainter::LightMapOf(const Item& item) const {
    const bool hasLightMap = item.lightMap >= 0 && item.lightMap < std::ssize(LightMaps());
    if (!hasLightMap || (item.kind != Shaders::Lit && item.kind != Shaders::Glossy)) return nullptr;
    const LightMap& lightMap = LightMaps()[static_cast<size_t>(item.lightMap)];
    return lightMap.color ? &lightMap : nullptr;
}

void ListPainter::UseProgram(ShaderProgram& program) {
    if (&program == currentProgram_) return;
    currentProgram_ = &program;
    currentProgram_->Use();
    if (preparedPrograms_.insert(currentProgram_).second) SetSceneUniforms();
}

// ---- Uniforms ----

void ListPainter::SetSceneUniforms() {
    currentProgram_->Set("toClip", cameraView_.toClip);
    if (cameraView_.ofSun) return;
    currentProgram_->Set("eye", cameraView_.eye);
    currentProgram_->Set("time", static_cast<float>(std::fmod(Time::time, kShaderTimePeriod)));
    currentProgram_->Set("wind", light_.environment.Wind(Time::time));
    SetLightUniforms();
    SetFogUniforms();
    if (cameraView_.magnified) currentProgram_->Set("relief", *Relief(), 2);
}

void ListPainter::SetLightUniforms() {
    const Environment& environment = light_.environment;
    currentProgram_->Set("earth", Rgb(environment.earth));
    currentProgram_->Set("sky", Rgb(environment.sky));
    currentProgram_->Set("sun", Rgb(environment.sun) * environment.sunStrength);
    currentProgram_->Set("toSun", environment.ToSun());
    currentProgram_->Set("cloudShade", environment.cloudShade);
    // Part of the fill light comes from the sky. With the sun's colour alone, brown fur looks red at dusk.
    const Vector3 skyHue =
        Rgb(environment.sky) / std::max({environment.sky.r, environment.sky.g, environment.sky.b, 0.01f});
    currentProgram_->Set("fill", glm::mix(Rgb(environment.sun), skyHue, 0.45f) * environment.fill);
    currentProgram_->Set("paleness", environment.paleness);
    if (!light_.shadows) return;
    currentProgram_->Set("worldToShadow", light_.shadows->WorldToMap());
    currentProgram_->Set("shadowLift", light_.shadows->PixelSize() * (light_.softShadows ? 2.2f : 0.75f));
    currentProgram_->Set("shadow", light_.shadows->Picture(), 1);
}

void ListPainter::SetFogUniforms() {
    const Environment& environment = light_.environment;
    currentProgram_->Set("fogKind", static_cast<int>(environment.fog));
    currentProgram_->Set("fogNear", Rgb(environment.fogNear));
    currentProgram_->Set("fogMiddle", Rgb(environment.fogMiddle));
    currentProgram_->Set("fogFar", Rgb(environment.fogFar));
    currentProgram_->Set("fogRange",
                         Vector3(environment.fogStart, environment.fogEnd, environment.fogDensity));
    currentProgram_->Set("mist", Vector3(environment.mist, environment.mistBase, environment.mistHeight));
    currentProgram_->Set("veil", environment.veil);
    currentProgram_->Set("water", Rgb(environment.water));
    currentProgram_->Set("discGlow", environment.paintedSky.glow);
    currentProgram_->Set("toDisc", environment.paintedSky.toDisc);
    currentProgram_->Set("skyBands", environment.paintedSky.bands.data(), PaintedSky::kBands);
}

void ListPainter::SetTransformUniforms(const Item& item) {
    if (item.pose) return SetJointUniforms(*item.pose);
    currentProgram_->Set("localToWorld", item.localToWorld);
    if (!cameraView_.ofSun)
        currentProgram_->Set("normalMatrix", glm::inverseTranspose(glm::mat3(item.localToWorld)));
}

void ListPainter::SetJointUniforms(const std::vector<Matrix4>& pose) {
    jointRows_.clear();
    for (size_t i = 0; i < pose.size() && i < kMostJoints; ++i)
        for (int row = 0; row < 3; ++row)
            jointRows_.emplace_back(pose[i][0][row], pose[i][1][row], pose[i][2][row], pose[i][3][row]);
    if (!jointRows_.empty())
        currentProgram_->Set("joints", jointRows_.data(), static_cast<int>(jointRows_.size()));
}

void ListPainter::SetMaterialUniforms(const Item& item, unsigned shaderVariant) {
    const Material::Look& look = item.material->CurrentLook();
    currentProgram_->Set("tint", look.tint);
    currentProgram_->Set("ambientLight", item.ambientLight);
    currentProgram_->Set("glow", Rgb(look.glow));
    currentProgram_->Set("flash", std::clamp(look.flash, 0.0f, 1.0f));
    currentProgram_->Set("opacity", item.kind == Shaders::Ghost ? look.alpha : 1.0f);
    if (item.isWading) currentProgram_->Set("waterLevel", item.waterLevel);
    if (shaderVariant & Shaders::Baked) {
        const LightMap& lightMap = *LightMapOf(item);
        currentProgram_->Set("lightMap", *lightMap.color, 3);
        currentProgram_->Set("lightDirections", lightMap.direction ? *lightMap.direction : *lightMap.color,
                             4);
        currentProgram_->Set("shadowMask", lightMap.shadowMask ? *lightMap.shadowMask : *Texture::White(), 5);
        currentProgram_->Set("hasDirections", lightMap.direction ? 1.0f : 0.0f);
        currentProgram_->Set("lightMapPlace", item.lightMapPlace);
    }
    if (shaderVariant & Shaders::Dissolving) {
        currentProgram_->Set("dissolved", look.dissolved);
        currentProgram_->Set("hole", look.hole);
    }
    if (shaderVariant & Shaders::Textured) {
        currentProgram_->Set("picture", *look.texture.texture, 0);
        currentProgram_->Set("textureTransform", look.texture.placement);
    }
}

// ---- Blending, depth and stencil ----

void ListPainter::SetBlending(const Item& item) {
    if (cameraView_.ofSun) {
        glDisable(GL_CULL_FACE);
        glDisable(GL_BLEND);
        return;
    }
    // A mirrored mesh shows its back faces.
    const bool isMirrored = !item.pose && glm::determinant(glm::mat3(item.localToWorld)) < 0;
    if (item.material->doubleSided || item.kind == Shaders::Grass || item.kind == Shaders::Sky || isMirrored)
        glDisable(GL_CULL_FACE);
    else
        glEnable(GL_CULL_FACE);
    const bool isSolid = item.IsSolid();
    glDepthMask(isSolid);
    glDepthFunc(item.kind == Shaders::Ghost ? GL_ALWAYS : GL_LEQUAL);
    if (isSolid) return glDisable(GL_BLEND);
    const unsigned destinationFactor = item.kind == Shaders::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA;
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, destinationFactor, GL_ONE, destinationFactor);
}

// Marks the visible parts of the animals in the stencil buffer. Organs are only drawn there, so they show
// through the skin but not through a boulder in front of the animal.
void ListPainter::MarkAnimalsInStencil() {
    areAnimalsInStencil_ = true;
    // Uses another value each time, so that the stencil buffer needn't be cleared.
    static int stencilValue = 0;
    stencilValue = stencilValue % 255 + 1;
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, stencilValue, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    glDepthMask(GL_FALSE);
    glDepthFunc(GL_LEQUAL);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(-1, -4);
    UseProgram(Shaders::Program(Shaders::Shadow, Shaders::Bones));
    for (const Item& item : items_) {
        if (!item.pose || item.kind != Shaders::Lit || item.isReflection) continue;
        SetJointUniforms(*item.pose);
        item.buffer->Draw(item.firstIndex, item.indexCount);
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glStencilFunc(GL_EQUAL, stencilValue, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

// ---- Triangles ----

void ListPainter::DrawItem(const Item& item) {
    if (item.isReflection) {
        currentProgram_->Set("toClip", cameraView_.toClip *
                                           Placement({0, 2 * item.waterLevel, 0}, kIdentity, {1, -1, 1}));
        glFrontFace(GL_CCW);
    }
    if (item.material->onSurface) {
        glEnable(GL_POLYGON_OFFSET_FILL);
        glPolygonOffset(-1, -4);
    }
    item.buffer->Draw(item.firstIndex, item.indexCount);
    if (item.material->onSurface) glDisable(GL_POLYGON_OFFSET_FILL);
    if (item.isReflection) {
        currentProgram_->Set("toClip", cameraView_.toClip);
        glFrontFace(GL_CW);
    }
    ++drawCounts_.draws;
    (cameraView_.ofSun ? drawCounts_.shadowTriangles : drawCounts_.triangles) += item.Triangles();
}

// Flushes early, so that the software renderer starts drawing while the next items are being prepared. With
// several samples per pixel, each flush is slow, because the renderer reads and writes all samples again. So
// there is only one flush then, after the land.
void ListPainter::FlushCommandsIfDue(const Item& item) {
    if (!Hardware::This().softwareRendering || cameraView_.ofSun) return;
    unflushedTriangles_ += item.Triangles();
    const bool isLastItem = &item == &items_.back();
    const bool isLandDone = item.IsLand() && !isLastItem && !(&item + 1)->IsLand();
    if (samplesPerPixel_ > 1 ? !isLandDone : unflushedTriangles_ < kTrianglesPerFlush) return;
    glFlush();
    unflushedTriangles_ = 0;
}

} // namespace engine
