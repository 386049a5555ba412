#include "game/spare/core/ActionList.h"

#include <utility>

#include "game/core/GameDebug.h"

namespace game {

std::shared_ptr<ActionEvent::Call> ActionEvent::Add(Call call) {
    return calls_.emplace_back(std::make_shared<Call>(std::move(call)));
}

void ActionEvent::Run() const {
    // Calls a copy of the list, because callbacks may remove themselves.
    for (const auto& call : std::vector(calls_)) (*call)();
}

ActionInfo::ActionInfo(Parts parts) : parts_(std::move(parts)) {
    if (parts_.onSuccess) suc.Add(parts_.onSuccess);
    if (parts_.onFailure) fail.Add(parts_.onFailure);
}

void ActionInfo::Execute() {
    if (parts_.succeeded) hookedSuccess_ = parts_.succeeded->Add([this] { Success(); });
    if (parts_.failed) hookedFailure_ = parts_.failed->Add([this] { Failure(); });
    if (parts_.execute) parts_.execute();
}

void ActionInfo::Success() {
    GameDebug::Log("enter");
    const ActionEvent calls = std::exchange(suc, {});
    Dispose(); // first, because the next action may complete at once and raise the same event
    calls.Run();
}

void ActionInfo::Failure() {
    const ActionEvent calls = std::exchange(fail, {});
    Dispose();
    calls.Run();
}

void ActionInfo::Dispose() {
    if (const auto dispose = std::exchange(parts_.dispose, nullptr)) {
        dispose(hookedSuccess_);
        dispose(hookedFailure_);
    }
    suc.Clear();
    fail.Clear();
}

void ActionList::AddAction(std::shared_ptr<ActionInfo> info, const std::string& name) {
    info->name = name;
    info->suc.Add([this] { StartAction(); });
    info->fail.Add([name] { GameDebug::Log("Action Failed in " + name); });
    lists_.push_back(std::move(info));
}

void ActionList::StartAction() {
    if (lists_.empty()) return Dispose();
    const std::shared_ptr<ActionInfo> next = lists_.front();
    lists_.pop_front();
    current_ = next; // keeps it alive until it completes
    GameDebug::Log("Execute" + next->name);
    next->Execute();
}

void ActionList::Dispose() {
    for (const auto& info : lists_) info->Dispose();
    lists_.clear();
}

} // namespace game
