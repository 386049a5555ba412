#include "game/core/CoroutineMgr.h"

#include "game/core/GameDebug.h"

namespace game {

void CoroutineModel::Break() {
    broken_ = true;
    running_.Stop();
    GameDebug::Log("协程停止");
}

Routine CoroutineModel::Run(std::shared_ptr<CoroutineModel> model) {
    co_await NextFrame();
    co_await std::move(model->body_);
    if (model->OnCompelteCallBack) model->OnCompelteCallBack();
}

AsyncProcess CoroutineMgr::Init(AsyncProcess process) {
    process.Reset();
    GM::Instance()->OnGameUpdate.Add(this, &CoroutineMgr::Update);
    process.SetComplete();
    return process;
}

std::shared_ptr<CoroutineModel> CoroutineMgr::CreatCoroutine(Routine body, CoroutinePriority priority) {
    std::shared_ptr<CoroutineModel> model(new CoroutineModel(std::move(body)));
    if (priority == CoroutinePriority::High)
        waiting_.push_front(model);
    else
        waiting_.push_back(model);
    return model;
}

void CoroutineMgr::Update() {
    // However one ended, its place is free.
    std::erase_if(running_, [](const auto& model) { return !model->IsRunning(); });
    while (!waiting_.empty() && running_.size() < kMaxCount) {
        std::shared_ptr<CoroutineModel> next = std::move(waiting_.front());
        waiting_.pop_front();
        if (next->broken_) continue;
        next->running_ = StartRoutine(GM::Instance().Get(), CoroutineModel::Run(next));
        running_.push_back(std::move(next));
    }
}

} // namespace game
