#include "game/presentation/ground/HuntGameQualitySwitch.h"

#include "game/core/CoreEvents.h"
#include "game/core/EventCenter.h"

namespace game {

REGISTER_COMPONENT(HuntGameQualitySwitch)

static EQualityItem SurfaceTypeOf(const Material* material) {
    if (!material) return EQualityItem::Default;
    return material->name == "shui"        ? EQualityItem::Water
           : material->name == "pubu"      ? EQualityItem::Fall
           : material->name == "bing_high" ? EQualityItem::Ice
                                           : EQualityItem::Default;
}

// Runs for each ground that loads, because a ground always loads with its original materials.
void HuntGameQualitySwitch::OnStarted() {
    for (const Ref<Renderer>& renderer : object->AllBelow<Renderer>(true))
        for (size_t materialIndex = 0; materialIndex < renderer->materials.size(); ++materialIndex)
            if (EQualityItem surfaceType = SurfaceTypeOf(renderer->materials[materialIndex].get());
                surfaceType != EQualityItem::Default)
                SwitchRenders.push_back({renderer, materialIndex, surfaceType});
    EventCenter::GetEvent(ConstKey::Event_DeviceQualityChanged)
        ->Register(this, &HuntGameQualitySwitch::SetQuality);
    SetQuality(Device::quality());
}

void HuntGameQualitySwitch::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_DeviceQualityChanged)
        ->Unregister(this, &HuntGameQualitySwitch::SetQuality);
}

void HuntGameQualitySwitch::SetQuality(Quality quality) {
    if (ObjVolume) ObjVolume->SetActive(true);
    if (ObjLigtht) ObjLigtht->object->SetActive(quality != Quality::Low);
    for (EQualityItem surfaceType : {EQualityItem::Water, EQualityItem::Fall, EQualityItem::Ice})
        SetItemQuatliy(surfaceType, quality);
}

void HuntGameQualitySwitch::SetItemQuatliy(EQualityItem surfaceType, Quality quality) {
    const QualityPath& materialsByQuality = surfaceType == EQualityItem::Ice    ? IcePath
                                            : surfaceType == EQualityItem::Fall ? FallPath
                                                                                : WaterPath;
    std::shared_ptr<Material> material;
    switch (quality) {
    case Quality::Low: material = materialsByQuality.Low; break;
    case Quality::Medium:
    case Quality::High:
        material = surfaceType == EQualityItem::Ice ? materialsByQuality.High : materialsByQuality.Middle;
        break;
    case Quality::VeryHigh: material = materialsByQuality.High; break;
    default: break;
    }
    if (!material) return;
    for (const Surface& surface : SwitchRenders)
        if (surface.type == surfaceType && surface.renderer)
            surface.renderer->SetMaterial(material, surface.materialIndex);
}

} // namespace game
