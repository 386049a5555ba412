#include "game/campaign/aim/SeeThrough.h"

#include <algorithm>

#include "game/resources/ResMgr.h"

namespace game {

void SeeThrough::SetPlayerMaterial(const SceneObject& branch, bool isInvisible) {
    if (!isInvisible) {
        std::erase_if(originalLooks_, [&](const OriginalLook& original) {
            if (original.renderer && !original.renderer->object->IsBelow(branch)) return false;
            for (size_t i = 0; original.renderer && i < original.materials.size(); ++i)
                original.renderer->SetMaterial(original.materials[i], i);
            return true;
        });
        return;
    }
    const auto glassMaterial = AssetKit::ResMgr::Instance().LoadAssets<Material>("Materials/PVP_touming01");
    if (!glassMaterial) return;
    for (const Ref<Renderer>& renderer : branch.AllBelow<Renderer>(true)) {
        if (std::ranges::find(originalLooks_, renderer, &OriginalLook::renderer) != originalLooks_.end())
            continue;
        originalLooks_.push_back({renderer, renderer->SharedMaterials()});
        for (size_t i = 0; i < originalLooks_.back().materials.size(); ++i)
            renderer->SetMaterial(glassMaterial, i);
    }
}

} // namespace game
