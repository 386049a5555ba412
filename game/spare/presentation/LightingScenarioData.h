// The baked light of a scene, as described by the text "mapconfig" beside its pictures. The lists may differ
// in length; missing entries are ignored.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"
#include "engine/render/light/LightMaps.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

struct LightObjInfo {
    struct Place { // area in the light map: scale x, y and offset x, y
        float x = 1, y = 1, z = 0, w = 0;
        REFLECT(Place, void, x, y, z, w)
    };
    std::string rendererPath; // path of the object, from the scene's root
    int lightmapIndex = -1;
    Place lightmapOffsetScale;

    virtual ~LightObjInfo() = default;
    // Return the renderer that is lit: a stored one, or the one on the given object. See `RendererInfo`.
    virtual Ref<Renderer> GetLightObj() const { return nullptr; }
    virtual Ref<Renderer> GetLightObj(const Ref<SceneObject>&) const { return nullptr; }
    REFLECT(LightObjInfo, void, rendererPath, lightmapIndex, lightmapOffsetScale)
};

struct RendererInfo : LightObjInfo {
    Ref<Renderer> renderer;
    Ref<Renderer> GetLightObj() const override { return renderer; }
    Ref<Renderer> GetLightObj(const Ref<SceneObject>& object) const override;
};
// Terrains are drawn by a renderer, too.
using TerrainInfo = RendererInfo;

struct SphericalHarmonics {
    std::vector<float> coefficients; // nine per colour: red, green, blue
    REFLECT(SphericalHarmonics, void, coefficients)
};

struct LightingScenarioData {
    struct Tone {
        float r = 0, g = 0, b = 0, a = 1;
        REFLECT(Tone, void, r, g, b, a)
    };
    struct FogInfo {
        bool Enable = false;
        Tone Color;
        int Mode = 1; // 1 = linear, 2 = exponential, 3 = exponential squared
        float Start = 0, End = 300, Density = 0.01f;
        REFLECT(FogInfo, void, Enable, Color, Mode, Start, End, Density)
    };
    struct SkyInfo {
        std::string Material;
        REFLECT(SkyInfo, void, Material)
    };
    struct NodeInfo {
        std::string NodePath;
        bool Active = false;
        REFLECT(NodeInfo, void, NodePath, Active)
    };

    std::vector<LightObjInfo> lightObjInfos;
    std::vector<LightMap> maps; // as many as `lightmaps` has entries
    std::vector<std::string> lightmapsNames, lightmapsDirNames, lightmapsShadowNames;
    std::vector<bool> hasShadow;
    int lightmapsMode = 0; // 0 = no directions and no shadows
    std::vector<SphericalHarmonics> lightProbes;
    FogInfo fog;
    std::string nodeInfoParentName;
    SkyInfo sky; // ignored
    std::vector<NodeInfo> nodeInfos;

    void GetTextName(); // sets the lists of names from `maps`, for writing a "mapconfig"
    // Returns null if `text` isn't valid.
    static std::shared_ptr<LightingScenarioData> Read(const std::string& text);

    REFLECT(LightingScenarioData, void, lightObjInfos, lightmapsNames, lightmapsDirNames,
            lightmapsShadowNames, lightmapsMode, lightProbes, fog, nodeInfoParentName, sky, nodeInfos)
};

} // namespace game
