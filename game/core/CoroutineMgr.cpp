#include "game/core/CoroutineMgr.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "game/core/GameDebug.h"

namespace game {

// ---- A single routine ----

void CoroutineModel::Start(const std::shared_ptr<CoroutineModel>& model) {
    model->state_ = CoroutineState::Running;
    model->handle_ = StartRoutine(GM::Instance().Get(), RunToCompletion(model));
    if (model->OnStartCallBack) model->OnStartCallBack();
    GameDebug::Log("开启协程");
}

Routine CoroutineModel::RunToCompletion(std::shared_ptr<CoroutineModel> model) {
    co_await NextFrame();
    co_await std::move(model->routine_);
    model->state_ = CoroutineState::Complete;
    if (model->OnCompelteCallBack) model->OnCompelteCallBack(*model, model->completionArgs_);
}

CoroutineModel& CoroutineModel::SetOnStartCallBack(std::function<void()> callback) {
    OnStartCallBack = std::move(callback);
    return *this;
}
CoroutineModel&
CoroutineModel::SetOnCompleteCallBack(std::function<void(CoroutineModel&, const Args&)> callback) {
    OnCompelteCallBack = std::move(callback);
    return *this;
}
CoroutineModel& CoroutineModel::SetOnRunningCallBack(std::function<void(const Args&)> callback) {
    OnRunningCallBack = std::move(callback);
    return *this;
}

CoroutineModel& CoroutineModel::Pause() {
    if (state_ != CoroutineState::Running) return *this;
    state_ = CoroutineState::Paused;
    handle_.SetPaused(true);
    GameDebug::Log("暂停协程");
    return *this;
}

CoroutineModel& CoroutineModel::UnPause() {
    if (state_ != CoroutineState::Paused) return *this;
    state_ = CoroutineState::Running;
    handle_.SetPaused(false);
    GameDebug::Log("取消暂停");
    return *this;
}

CoroutineModel& CoroutineModel::Break() {
    state_ = CoroutineState::Break;
    handle_.Stop();
    GameDebug::Log("协程停止");
    return *this;
}

void CoroutineModel::Dispose() {
    OnStartCallBack = nullptr;
    OnCompelteCallBack = nullptr;
    OnRunningCallBack = nullptr;
    Break();
}

// Returns whether the routine has ended, and updates the state: one that has failed counts as `Break`, too.
bool CoroutineModel::DetectEnd() {
    if (handle_.Running()) return false;
    if (state_ != CoroutineState::Complete) state_ = CoroutineState::Break;
    return true;
}

// ---- The queue ----

AsyncProcess CoroutineMgr::Init(AsyncProcess process) {
    process.Reset();
    GM::Instance()->OnGameUpdate.Add(this, &CoroutineMgr::Update);
    process.SetComplete();
    return process;
}

void CoroutineMgr::Dispose() {
    if (auto gameManager = GM::Instance()) gameManager->OnGameUpdate.Remove(this, &CoroutineMgr::Update);
    for (const auto& model : std::exchange(waitingRoutines_, {})) model->Dispose();
    for (const auto& model : std::exchange(runningRoutines_, {})) model->Dispose();
}

std::shared_ptr<CoroutineModel> CoroutineMgr::CreatCoroutine(Routine routine, CoroutinePriority priority,
                                                             CoroutineModel::Args args) {
    std::shared_ptr<CoroutineModel> model(new CoroutineModel(std::move(routine), std::move(args)));
    if (priority == CoroutinePriority::High)
        waitingRoutines_.push_front(model);
    else
        waitingRoutines_.push_back(model);
    return model;
}

// Starts routines from the front of the queue until `kMaxRunningRoutines` are running. Those that start in
// the same frame start in reverse order.
void CoroutineMgr::Update() {
    std::erase_if(runningRoutines_, [](const auto& model) { return model->DetectEnd(); });
    std::erase_if(waitingRoutines_, [](const auto& model) { return model->state_ == CoroutineState::Break; });
    size_t countToStart = std::min(waitingRoutines_.size(), kMaxRunningRoutines - runningRoutines_.size());
    auto firstToKeep = waitingRoutines_.begin() + static_cast<long>(countToStart);
    std::vector<std::shared_ptr<CoroutineModel>> routinesToStart(std::make_reverse_iterator(firstToKeep),
                                                                 waitingRoutines_.rend());
    waitingRoutines_.erase(waitingRoutines_.begin(), firstToKeep);
    for (const auto& model : routinesToStart) {
        runningRoutines_.push_back(model);
        CoroutineModel::Start(model);
    }
}

Routine IEnumeratorCreator::WaitUntil(std::function<bool()> condition) {
    co_await Until(std::move(condition));
}
Routine IEnumeratorCreator::WaitTime(float delay, bool ignoreTimeScale) {
    if (ignoreTimeScale)
        co_await RealSeconds(delay);
    else
        co_await Seconds(delay);
}

} // namespace game
