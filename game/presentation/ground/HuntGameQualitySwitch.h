// Gives the water, waterfalls and ice of a ground the materials that the device can afford. It stands on the
// land, and finds there what wears the materials "shui", "pubu" and "bing_high".
#pragma once

#include <memory>
#include <vector>

#include "engine/render/Renderer.h"
#include "engine/render/light/Light.h"
#include "game/core/Device.h"

namespace game {

enum class EQualityItem { Default, Water, Fall, Ice };

struct QualityPath { // those of one ground; none leaves what is there
    std::shared_ptr<Material> Low, Middle, High, VeryHigh;
    REFLECT(QualityPath, void, Low, Middle, High, VeryHigh)
};

class HuntGameQualitySwitch : public Component {
  public:
    QualityPath WaterPath, FallPath, IcePath;
    MaybeRef<SceneObject> ObjVolume; // shown on all levels
    MaybeRef<Light> ObjLigtht;       // a sun of the ground's own, which a weak device does without

    void SetQuality(Quality level);
    void SetItemQuatliy(EQualityItem item, Quality level);

    void OnStarted() override;
    void OnDestroyed() override;

    REFLECT(HuntGameQualitySwitch, Component, WaterPath, FallPath, IcePath, ObjVolume, ObjLigtht)

  private:
    struct Surface {
        Ref<Renderer> renderer;
        size_t part;
        EQualityItem item;
    };
    std::vector<Surface> SwitchRenders;
};

} // namespace game
