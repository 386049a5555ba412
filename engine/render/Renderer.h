// Base of everything on a scene object that can be seen: which materials it wears, whether it throws shadows.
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
    // Metres from a camera that sees 60 degrees, farther through a scope; 0: always. A coarser mesh takes
    // over from where a fine one ends.
    float seenUpTo = 0, seenFrom = 0;

    // Materials are held in common until one is asked for as the renderer's own, which makes a copy once.
    std::shared_ptr<Material> SharedMaterial(size_t index = 0) const;
    std::shared_ptr<Material> OwnMaterial(size_t index = 0);
    const std::vector<std::shared_ptr<Material>>& SharedMaterials() const { return materials; }
    std::vector<std::shared_ptr<Material>> OwnMaterials();
    void SetMaterial(std::shared_ptr<Material> material, size_t index = 0);

    virtual Bounds WorldBounds() const = 0;
    bool WasSeen() const; // by any camera in the last frame

    void OnEnabled() override;
    void OnDisabled() override;

    // As authored, one for each part of the mesh; the last serves the rest. Change them through the functions
    // above.
    std::vector<std::shared_ptr<Material>> materials;
    REFLECT(Renderer, Component, materials, throwsShadow, seenUpTo, seenFrom)

    // ---- Called by the painter ----
    virtual void Draw(DrawList& list) = 0;       // adds what there is to draw from there
    virtual bool Moves() const { return false; } // whether its shadow has to be drawn anew each frame

  private:
    friend class Painter;
    std::vector<std::shared_ptr<Material>> own_; // the copies made for this renderer
    int64_t seenInFrame_ = -1;
    uint32_t placement_ = 0; // the transform's version when its shadow was last looked at
    int64_t movedInFrame_ = 0;
};

} // namespace engine
