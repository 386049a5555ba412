// Simpler variants of `Singleton` and `SceneSingleton`.
#pragma once

#include "engine/frame/Runtime.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game::Base {

template <class T>
class Singleton { // created on first use; lives as long as the `Runtime`
  public:
    static T& Instance() { return Runtime::Current().Part<T>(); }
};

namespace Scene {

// `Instance` returns the component that was created last, or null. It never searches the scene.
template <class T>
class Singleton : public Component {
  public:
    static Ref<T> Instance() { return instance_; }
    void OnCreated() override { instance_ = static_cast<T*>(this); }

  private:
    static inline Ref<T> instance_;
};

} // namespace Scene

} // namespace game::Base
