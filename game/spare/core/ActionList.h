// Actions that run one after another. Each starts when the one before has succeeded; a failure ends the
// chain.
//
//     ActionInfo::Definition save{
//         .execute = …, .successEvent = &saved, .failureEvent = &notSaved, .dispose = …};
//     list.AddAction(std::make_shared<ActionInfo>(save), "save");
//     list.StartAction();
//
// The code that does the work raises one of two events when it is done. An action listens to both until
// `dispose` removes its handlers.
#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

namespace game {

// A list of callbacks that can be removed one by one.
class ActionEvent {
  public:
    using Call = std::function<void()>;
    std::shared_ptr<Call> Add(Call callback);
    void Remove(const std::shared_ptr<Call>& callback) { std::erase(callbacks_, callback); }
    void Clear() { callbacks_.clear(); }
    void Run() const;

  private:
    std::vector<std::shared_ptr<Call>> callbacks_;
};

class ActionInfo {
  public:
    struct Definition {
        std::function<void()> execute;
        // The work raises one of them when it is done.
        ActionEvent *successEvent = nullptr, *failureEvent = nullptr;
        std::function<void()> onSuccess, onFailure;
        // Must remove the given handler from both events above. Called twice at the end, because each event
        // has its own handler.
        std::function<void(const std::shared_ptr<ActionEvent::Call>&)> dispose;
    };
    explicit ActionInfo(Definition definition);
    ~ActionInfo() { Dispose(); }
    ActionInfo(const ActionInfo&) = delete;

    void Execute();
    void Dispose();

    std::string name;
    ActionEvent suc, fail; // called once, after success or failure

  private:
    void HandleSuccess();
    void HandleFailure();

    Definition definition_;
    std::shared_ptr<ActionEvent::Call> successHandler_, failureHandler_;
};

class ActionList {
  public:
    void AddAction(std::shared_ptr<ActionInfo> action, const std::string& name);
    void StartAction(); // starts the next action, or ends the list after the last
    void Dispose();

  private:
    std::list<std::shared_ptr<ActionInfo>> pendingActions_;
    std::shared_ptr<ActionInfo> currentAction_;
};

} // namespace game
