// Long work in a queue, such as downloads: at most 20 routines run at once, the others wait for a place.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "engine/frame/Routine.h"
#include "game/core/GM.h"

namespace game {

enum class CoroutinePriority { High, Queue }; // at the front of the queue, or at its end

class CoroutineModel {
  public:
    std::function<void()> OnCompelteCallBack; // not after `Break`, nor when the work failed

    void Break(); // also one that still waits
    bool IsRunning() const { return running_.Running(); }

  private:
    friend class CoroutineMgr;
    explicit CoroutineModel(Routine body) : body_(std::move(body)) {}
    static Routine Run(std::shared_ptr<CoroutineModel> model);

    Routine body_;
    RoutineHandle running_;
    bool broken_ = false;
};

class CoroutineMgr : public GameSystemManager {
  public:
    AsyncProcess Init(AsyncProcess process) override;
    // It begins in a later frame.
    std::shared_ptr<CoroutineModel> CreatCoroutine(Routine body, CoroutinePriority priority);

  private:
    static constexpr size_t kMaxCount = 20;
    void Update();

    std::deque<std::shared_ptr<CoroutineModel>> waiting_;
    std::vector<std::shared_ptr<CoroutineModel>> running_;
};

} // namespace game
