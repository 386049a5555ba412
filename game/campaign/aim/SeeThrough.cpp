#include "game/campaign/aim/SeeThrough.h"

#include <algorithm>

#include "game/resources/ResMgr.h"

namespace game {

void SeeThrough::SetPlayerMaterial(const SceneObject& branch, bool isInvisible) {
    if (!isInvisible) {
        std::erase_if(worn_, [&](const Look& look) {
            if (look.shape && !look.shape->object->IsBelow(branch)) return false;
            for (size_t i = 0; look.shape && i < look.materials.size(); ++i)
                look.shape->SetMaterial(look.materials[i], i);
            return true;
        });
        return;
    }
    const auto glass = AssetKit::ResMgr::Instance().LoadAssets<Material>("Materials/PVP_touming01");
    if (!glass) return;
    for (const Ref<Renderer>& shape : branch.AllBelow<Renderer>(true)) {
        if (std::ranges::find(worn_, shape, &Look::shape) != worn_.end()) continue;
        worn_.push_back({shape, shape->SharedMaterials()});
        for (size_t i = 0; i < worn_.back().materials.size(); ++i) shape->SetMaterial(glass, i);
    }
}

} // namespace game
