// Marks on a skinned mesh that move with it, such as blood on fur.
#pragma once

#include "engine/render/models/SkinnedMeshRenderer.h"

namespace engine {

// A box that projects a picture onto the mesh inside it, from `position` forwards.
struct DecalBox {
    Vector3 position{0};
    Quaternion rotation = kIdentity;
    float size = 0.05f; // half the width and height
    float depth = 1;
    float pictureTurn = 0; // degrees
    float facing = -1;     // how directly a triangle must face the projection, from -1 (not at all) to 1
};

// Copies the triangles that are in the box in the mesh's current pose, and draws them with `material` on top
// of the mesh. The copy belongs to a new child object "decal". Returns null if nothing is in the box.
Ref<SkinnedMeshRenderer> StickDecal(SkinnedMeshRenderer& target, const DecalBox& box,
                                    std::shared_ptr<Material> material);

} // namespace engine
