// One running program: the world, its clocks, and the order in which a frame does its work.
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

// The steps of a frame that parts of the engine can take. Between them the runtime itself runs callbacks,
// routines, timers and the destroy queue, in this order: Input, started, (physics step, Physics)*, update,
// routines, timers, Tweens, Animation, late update, Layout, Render, end-of-frame waits, destroy queue.
enum class Phase { Input, Physics, Tweens, Animation, Layout, Render };

class Runtime {
  public:
    Runtime();
    ~Runtime();
    static Runtime& Current();
    static bool Exists();

    // Advances the game by one frame that took `realSeconds`.
    void Step(double realSeconds = 1.0 / 60);
    // As many frames of 1/60 s as it takes.
    void Run(double realSeconds);

    // From any thread: `message` runs at the start of a later frame, in order, never inside this call.
    void Post(std::function<void()> message);

    // `work` is called in that step of each frame, in order of joining.
    void Each(Phase phase, std::function<void()> work);

    // The one T of this run: made on first use, ended with the run, the latest first. T may take a Runtime&.
    template <class T>
    T& Part() {
        if (void* part = FindPart(typeid(T))) return *static_cast<T*>(part);
        std::shared_ptr<T> made;
        if constexpr (std::is_constructible_v<T, Runtime&>)
            made = std::make_shared<T>(*this);
        else
            made = std::make_shared<T>();
        KeepPart(typeid(T), made);
        return *made;
    }

    void Quit() { quitting_ = true; }
    bool Quitting() const { return quitting_; }

  private:
    World world_;
    Timers timers_;
    Routines routines_;
    std::unordered_map<std::type_index, void*> parts_;
    std::vector<std::shared_ptr<void>> partOrder_;
    std::vector<std::function<void()>> phases_[6];
    std::mutex postMutex_;
    std::vector<std::function<void()>> posted_;
    double physicsDue_ = 0;
    bool quitting_ = false;

    void Take(Phase phase);
    void* FindPart(std::type_index type) const;
    void KeepPart(std::type_index type, std::shared_ptr<void> part);
};

} // namespace engine
