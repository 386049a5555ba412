// Plainer kinds of `Singleton` and `SceneSingleton`.
#pragma once

#include "engine/frame/Runtime.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game::Base {

template <class T>
class Singleton { // made on first use, there until the run ends
  public:
    static T& Instance() { return engine::Runtime::Current().Part<T>(); }
};

namespace Scene {

// The component that was created last; nobody searches the scene for one.
template <class T>
class Singleton : public engine::Component {
  public:
    static Ref<T> Instance() { return instance_; }
    void OnCreated() override { instance_ = static_cast<T*>(this); }

  private:
    static inline Ref<T> instance_;
};

} // namespace Scene

} // namespace game::Base
