#include "game/spare/core/ActionList.h"

#include <utility>

#include "game/core/GameDebug.h"

namespace game {

std::shared_ptr<ActionEvent::Call> ActionEvent::Add(Call callback) {
    return callbacks_.emplace_back(std::make_shared<Call>(std::move(callback)));
}

void ActionEvent::Run() const {
    // Calls a copy of the list, because callbacks may remove themselves.
    for (const auto& callback : std::vector(callbacks_)) (*callback)();
}

ActionInfo::ActionInfo(Definition definition) : definition_(std::move(definition)) {
    if (definition_.onSuccess) suc.Add(definition_.onSuccess);
    if (definition_.onFailure) fail.Add(definition_.onFailure);
}

void ActionInfo::Execute() {
    if (definition_.successEvent)
        successHandler_ = definition_.successEvent->Add([this] { HandleSuccess(); });
    if (definition_.failureEvent)
        failureHandler_ = definition_.failureEvent->Add([this] { HandleFailure(); });
    if (definition_.execute) definition_.execute();
}

void ActionInfo::HandleSuccess() {
    GameDebug::Log("enter");
    const ActionEvent callbacks = std::exchange(suc, {});
    Dispose(); // first, because the next action may complete at once and raise the same event
    callbacks.Run();
}

void ActionInfo::HandleFailure() {
    const ActionEvent callbacks = std::exchange(fail, {});
    Dispose();
    callbacks.Run();
}

void ActionInfo::Dispose() {
    if (const auto dispose = std::exchange(definition_.dispose, nullptr)) {
        dispose(successHandler_);
        dispose(failureHandler_);
    }
    suc.Clear();
    fail.Clear();
}

void ActionList::AddAction(std::shared_ptr<ActionInfo> action, const std::string& name) {
    action->name = name;
    action->suc.Add([this] { StartAction(); });
    action->fail.Add([name] { GameDebug::Log("Action Failed in " + name); });
    pendingActions_.push_back(std::move(action));
}

void ActionList::StartAction() {
    if (pendingActions_.empty()) return Dispose();
    const std::shared_ptr<ActionInfo> nextAction = pendingActions_.front();
    pendingActions_.pop_front();
    currentAction_ = nextAction; // keeps it alive until it completes
    GameDebug::Log("Execute" + nextAction->name);
    nextAction->Execute();
}

void ActionList::Dispose() {
    for (const auto& action : pendingActions_) action->Dispose();
    pendingActions_.clear();
}

} // namespace game
