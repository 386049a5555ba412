// Knows whether the hunter can see its object: nothing but things with a tag stands between them.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class VisibleOrInvisible : public Component {
  public:
    // The line begins and ends beside the two, towards each other, and above them: metres.
    float startPosOffset = 4, startUpOffset = 2, endPosOffset = 2, endUpOffset = 1.8f;
    bool canSee = false; // never while there is no hunter
    void OnUpdate() override;

    REFLECT(VisibleOrInvisible, Component, startPosOffset, startUpOffset, endPosOffset, endUpOffset)

  private:
    bool Check(Vector3 hunter) const;
};

} // namespace game
