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
enum class CoroutineState { Waiting, Running, Paused, Complete, Break };

class CoroutineModel {
  public:
    std::function<void()> OnStartCallBack;
    std::function<void()> OnCompelteCallBack; // not after `Break`, nor when the work failed

    CoroutineState state() const { return state_; }
    void Pause(); // it keeps its place
    void UnPause();
    void Break(); // also one that still waits

  private:
    friend class CoroutineMgr;
    explicit CoroutineModel(Routine body) : body_(std::move(body)) {}
    static void Start(const std::shared_ptr<CoroutineModel>& model);
    static Routine Run(std::shared_ptr<CoroutineModel> model);
    bool HasEnded();

    Routine body_;
    RoutineHandle running_;
    CoroutineState state_ = CoroutineState::Waiting;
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
