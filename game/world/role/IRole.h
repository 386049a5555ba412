// The hunter as animals and bullets know him. Who he is: `gun/Role.h`.
#pragma once

#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

class IRole {
  public:
    virtual ~IRole() = default;
    virtual Ref<Transform> view() const = 0; // he turns with it
    virtual Ref<Transform> GetHeadPoint() const = 0;
    virtual Ref<Transform> GetChestPoint() const = 0;
    virtual bool isDead() const = 0;
};

} // namespace game
