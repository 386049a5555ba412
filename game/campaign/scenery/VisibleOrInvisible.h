// Tells whether the hunter can see its object. Things with a tag don't block the view.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class VisibleOrInvisible : public Component {
  public:
    // Metres by which the ends of the line of sight are moved towards each other, and up.
    float startPosOffset = 4, startUpOffset = 2, endPosOffset = 2, endUpOffset = 1.8f;
    bool canSee = false; // false without a hunter
    void OnUpdate() override;

    REFLECT(VisibleOrInvisible, Component, startPosOffset, startUpOffset, endPosOffset, endUpOffset)

  private:
    bool IsVisibleFrom(Vector3 hunterPosition) const;
};

} // namespace game
