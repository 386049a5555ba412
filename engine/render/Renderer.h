// Base class of all visible components. Holds their materials, and whether they cast shadows.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/Material.h"
#include "engine/render/Sight.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class DrawList;

class Renderer : public Component {
  public:
    bool throwsShadow = true;
    // The distances between which it is drawn, in metres. A scope extends them by its magnification. 0 = no
    // limit. With these, a coarse mesh can replace a fine one in the distance.
    float seenUpTo = 0, seenFrom = 0;

    // Materials are shared with other renderers. The first call of `OwnMaterial` copies the material, which
    // can then be changed for this renderer alone.
    std::shared_ptr<Material> SharedMaterial(size_t index = 0) const;
    std::shared_ptr<Material> OwnMaterial(size_t index = 0);
    const std::vector<std::shared_ptr<Material>>& SharedMaterials() const { return materials; }
    std::vector<std::shared_ptr<Material>> OwnMaterials();
    void SetMaterial(std::shared_ptr<Material> material, size_t index = 0);

    virtual Bounds WorldBounds() const = 0;
    bool WasSeen() const; // by any camera in the last frame

    void OnEnabled() override;
    void OnDisabled() override;

    // One for each part of the mesh; the last one is used for all further parts. Change them through the
    // functions above.
    std::vector<std::shared_ptr<Material>> materials;
    REFLECT(Renderer, Component, materials, throwsShadow, seenUpTo, seenFrom)

    // ---- Called by the painter ----
    virtual void Draw(DrawList& list) = 0;       // adds what is visible in the list's view
    virtual bool Moves() const { return false; } // whether its shadow must be drawn again in each frame

  private:
    friend class Painter;
    std::vector<std::shared_ptr<Material>> ownMaterials_; // copies that were made for this renderer
    int64_t lastSeenFrame_ = -1;
    uint32_t lastTransformVersion_ = 0; // the transform's version in the last frame with shadows
    int64_t lastMovedFrame_ = 0;
};

} // namespace engine
