// Sets the materials of a ground's water, waterfalls and ice according to the device's quality. Sits on the
// root of the terrain and finds the surfaces by their materials "shui" (water), "pubu" (waterfall) and
// "bing_high" (ice).
#pragma once

#include <memory>
#include <vector>

#include "engine/render/Renderer.h"
#include "engine/render/light/Light.h"
#include "game/core/Device.h"

namespace game {

enum class EQualityItem { Default, Water, Fall, Ice };

// Materials of one kind of surface; null keeps the current one. Very high quality takes `High`. The two
// qualities below take `Middle`, but for ice `High`. `VeryHigh` is unused.
struct QualityPath {
    std::shared_ptr<Material> Low, Middle, High, VeryHigh;
    REFLECT(QualityPath, void, Low, Middle, High, VeryHigh)
};

class HuntGameQualitySwitch : public Component {
  public:
    QualityPath WaterPath, FallPath, IcePath;
    MaybeRef<SceneObject> ObjVolume; // shown at every quality
    MaybeRef<Light> ObjLigtht;       // an extra sun of this ground, off at low quality

    void SetQuality(Quality quality);
    void SetItemQuatliy(EQualityItem surfaceType, Quality quality);

    void OnStarted() override;
    void OnDestroyed() override;

    REFLECT(HuntGameQualitySwitch, Component, WaterPath, FallPath, IcePath, ObjVolume, ObjLigtht)

  private:
    struct Surface {
        Ref<Renderer> renderer;
        size_t materialIndex;
        EQualityItem type;
    };
    std::vector<Surface> SwitchRenders; // the water, waterfalls and ice
};

} // namespace game
