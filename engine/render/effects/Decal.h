// Marks on a skinned mesh that move with it: blood on fur.
#pragma once

#include "engine/render/models/SkinnedMeshRenderer.h"

namespace engine {

// A box that throws a picture on what is in it: from `transform`'s place along its forward axis.
struct DecalBox {
    Vector3 position{0};
    Quaternion rotation = kIdentity;
    float size = 0.05f; // half its width
    float depth = 1;
    float pictureTurn = 0; // degrees
    float facing = -1;     // only triangles that face the box: from -1 (all) to 1
};

// Copies the triangles in the box, as the mesh stands now, and draws them with `material` over the others, on
// a new object "decal" below the renderer's. None when nothing is in the box.
Ref<SkinnedMeshRenderer> StickDecal(SkinnedMeshRenderer& on, const DecalBox& box,
                                    std::shared_ptr<Material> material);

} // namespace engine
