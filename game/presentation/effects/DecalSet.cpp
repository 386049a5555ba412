#include "game/presentation/effects/DecalSet.h"

#include "engine/render/effects/Decal.h"
#include "engine/scene/World.h"

namespace game {

REGISTER_COMPONENT(DecalSet)

void DecalSet::AddDecal(const Transform& origin, Vector3 point,
                        const std::shared_ptr<Material>& decalMaterial, float size, float rotation,
                        float normalFactor, float offset, float depth) {
    Ref<SkinnedMeshRenderer> skin = Get<SkinnedMeshRenderer>();
    if (!skin || !decalMaterial) return;
    DecalBox box{point - origin.Forward() * offset, origin.Rotation(), size, depth, rotation, normalFactor};
    Ref<SkinnedMeshRenderer> decal = StickDecal(*skin, box, decalMaterial);
    if (!decal) return; // the projection missed the skin
    m_DecalList.push_back(decal);
    while (m_DecalList.size() > static_cast<size_t>(std::max(m_MaxDecals, 1))) {
        if (m_DecalList.front()) Destroy(m_DecalList.front()->object);
        m_DecalList.pop_front();
    }
}

} // namespace game
