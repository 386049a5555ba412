// Base of managers that are components in a scene. `Instance` is null until a scene with the manager is
// loaded.
#pragma once

#include "engine/scene/World.h"
#include "game/core/Common.h"

namespace game {

template <class T>
class SceneSingleton : public Component {
  public:
    static Ref<T> Instance() {
        if (!instance_) instance_ = FindFirst<T>();
        return instance_;
    }

  private:
    static inline Ref<T> instance_;
};

} // namespace game
