// Draws the items of a `DrawList`. For each, selects a shader, sets its uniforms and the blending.
#pragma once

#include <set>
#include <vector>

#include "engine/render/DrawList.h"
#include "engine/render/Painter.h"

namespace engine {

struct LightMap;

class ListPainter {
  public:
    struct Light {
        const Environment& environment;
        ShadowMap* shadows; // null: no shadows
        bool softShadows;
    };
    // `samplesPerPixel`: of the target.
    ListPainter(DrawList& list, const Light& light, int samplesPerPixel, Painter::Counts& drawCounts);
    void Paint();

  private:
    using Item = DrawList::Item;

    // ---- Which shader ----
    unsigned ShaderVariantOf(const Item& item) const;
    const LightMap* LightMapOf(const Item& item) const; // its light map, or null
    void UseProgram(ShaderProgram& program);

    // ---- Uniforms ----
    void SetSceneUniforms(); // once per shader
    void SetLightUniforms();
    void SetFogUniforms();
    void SetTransformUniforms(const Item& item);
    void SetJointUniforms(const std::vector<Matrix4>& pose);
    void SetMaterialUniforms(const Item& item, unsigned shaderVariant);

    // ---- Blending, depth and stencil ----
    void SetBlending(const Item& item);
    void MarkAnimalsInStencil();

    void DrawItem(const Item& item);
    void FlushCommandsIfDue(const Item& item);

    const Sight& cameraView_;
    const std::vector<Item>& items_;
    const Light light_;
    const int samplesPerPixel_;
    Painter::Counts& drawCounts_;

    ShaderProgram* currentProgram_ = nullptr;
    std::set<ShaderProgram*> preparedPrograms_; // shaders for which `SetSceneUniforms` has been called
    std::vector<Vector4> jointRows_;            // of the joints' matrices
    bool areAnimalsInStencil_ = false;
    int unflushedTriangles_ = 0;
};

} // namespace engine
