#include "game/presentation/ground/HuntGameQualitySwitch.h"

#include "game/core/CoreEvents.h"
#include "game/core/EventCenter.h"

namespace game {

REGISTER_COMPONENT(HuntGameQualitySwitch)

static EQualityItem ItemOf(const Material* material) {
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
            if (EQualityItem item = ItemOf(renderer->materials[materialIndex].get());
                item != EQualityItem::Default)
                SwitchRenders.push_back({renderer, materialIndex, item});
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
    for (EQualityItem item : {EQualityItem::Water, EQualityItem::Fall, EQualityItem::Ice})
        SetItemQuatliy(item, quality);
}

void HuntGameQualitySwitch::SetItemQuatliy(EQualityItem item, Quality quality) {
    const QualityPath& path = item == EQualityItem::Ice    ? IcePath
                              : item == EQualityItem::Fall ? FallPath
                                                           : WaterPath;
    std::shared_ptr<Material> material;
    switch (quality) {
    case Quality::Low: material = path.Low; break;
    case Quality::Medium:
    case Quality::High: material = item == EQualityItem::Ice ? path.High : path.Middle; break;
    case Quality::VeryHigh: material = path.High; break;
    default: break;
    }
    if (!material) return;
    for (const Surface& surface : SwitchRenders)
        if (surface.item == item && surface.renderer)
            surface.renderer->SetMaterial(material, surface.materialIndex);
}

} // namespace game
