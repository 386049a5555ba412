// The running program: its world, its clocks and the order of the steps in a frame.
#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/frame/Routine.h"
#include "engine/frame/Timers.h"
#include "engine/scene/World.h"

namespace engine {

// The steps of a frame in which parts of the engine can do their work. In between, the runtime itself runs
// callbacks, routines and timers. The order of a frame: posted messages, Input, `OnStarted`,
// (`OnPhysicsStep`, Physics)*, `OnUpdate`, routines, timers, Tweens, Animation, `OnLateUpdate`, Layout,
// Render, end-of-frame waits, destroy queue.
enum class Phase { Input, Physics, Tweens, Animation, Layout, Render };

class Runtime {
  public:
    Runtime();
    ~Runtime();
    static Runtime& Current();
    static bool Exists();

    // Advances the game by one frame that took `realSeconds`.
    void Step(double realSeconds = 1.0 / 60);
    // Advances the game by `realSeconds`, in frames of 1/60 s.
    void Run(double realSeconds);

    // Calls `message` at the start of the next frame, in the order of posting. Can be used from any thread.
    void Post(std::function<void()> message);

    // Calls `callback` in this phase of every frame, in the order of registration.
    void Each(Phase phase, std::function<void()> callback);

    // Returns the runtime's only T, for example its `EventSystem`. Creates it on first use. When the runtime
    // ends, it destroys these parts, the newest first. T's constructor may take a `Runtime&`.
    template <class T>
    T& Part() {
        if (void* part = FindPart(typeid(T))) return *static_cast<T*>(part);
        std::shared_ptr<T> newPart;
        if constexpr (std::is_constructible_v<T, Runtime&>)
            newPart = std::make_shared<T>(*this);
        else
            newPart = std::make_shared<T>();
        AddPart(typeid(T), newPart);
        return *newPart;
    }

    void Quit() { isQuitting_ = true; }
    bool Quitting() const { return isQuitting_; }

  private:
    World world_;
    Timers timers_;
    Routines routines_;
    std::unordered_map<std::type_index, void*> partsByType_;
    std::vector<std::shared_ptr<void>> partsInOrder_; // oldest first
    std::vector<std::function<void()>> phaseCallbacks_[6];
    std::mutex postMutex_;
    std::vector<std::function<void()>> postedMessages_;
    double physicsSecondsDue_ = 0;
    bool isQuitting_ = false;

    void RunPhase(Phase phase);
    void* FindPart(std::type_index type) const;
    void AddPart(std::type_index type, std::shared_ptr<void> part);
};

} // namespace engine
