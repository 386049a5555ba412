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
        for (size_t part = 0; part < renderer->materials.size(); ++part)
            if (EQualityItem item = ItemOf(renderer->materials[part].get()); item != EQualityItem::Default)
                SwitchRenders.push_back({renderer, part, item});
    EventCenter::GetEvent(ConstKey::Event_DeviceQualityChanged)
        ->Register(this, &HuntGameQualitySwitch::SetQuality);
    SetQuality(Device::quality());
}

void HuntGameQualitySwitch::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_DeviceQualityChanged)
        ->Unregister(this, &HuntGameQualitySwitch::SetQuality);
}

void HuntGameQualitySwitch::SetQuality(Quality level) {
    if (ObjVolume) ObjVolume->SetActive(true);
    if (ObjLigtht) ObjLigtht->object->SetActive(level != Quality::Low);
    for (EQualityItem item : {EQualityItem::Water, EQualityItem::Fall, EQualityItem::Ice})
        SetItemQuatliy(item, level);
}

void HuntGameQualitySwitch::SetItemQuatliy(EQualityItem item, Quality level) {
    const QualityPath& path = item == EQualityItem::Ice    ? IcePath
                              : item == EQualityItem::Fall ? FallPath
                                                           : WaterPath;
    std::shared_ptr<Material> wanted;
    switch (level) {
    case Quality::Low: wanted = path.Low; break;
    case Quality::Medium:
    case Quality::High: wanted = item == EQualityItem::Ice ? path.High : path.Middle; break;
    case Quality::VeryHigh: wanted = path.High; break;
    default: break;
    }
    if (!wanted) return;
    for (const Surface& surface : SwitchRenders)
        if (surface.item == item && surface.renderer) surface.renderer->SetMaterial(wanted, surface.part);
}

} // namespace game
