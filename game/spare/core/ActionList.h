// Actions that run one after another, each when the one before has succeeded; a failure ends the chain.
//
//     ActionInfo first({.execute = …, .succeeded = &onSuccess, .failed = &onFailure});
//
// Whoever does the work calls one of two callbacks when it is over. An action hangs itself into both while it
// waits.
#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

namespace game {

// Callbacks that come and go one by one.
class ActionEvent {
  public:
    using Call = std::function<void()>;
    std::shared_ptr<Call> Add(Call call);
    void Remove(const std::shared_ptr<Call>& call) { std::erase(calls_, call); }
    void Clear() { calls_.clear(); }
    void Run() const;

  private:
    std::vector<std::shared_ptr<Call>> calls_;
};

class ActionInfo {
  public:
    struct Parts {
        std::function<void()> execute;
        ActionEvent *succeeded = nullptr, *failed = nullptr; // which the work calls
        std::function<void()> onSuccess, onFailure;
        // Called twice at the end, with each handler that hangs in the callbacks above: unhook it there.
        std::function<void(const std::shared_ptr<ActionEvent::Call>&)> dispose;
    };
    explicit ActionInfo(Parts parts);
    ~ActionInfo() { Dispose(); }
    ActionInfo(const ActionInfo&) = delete;

    void Execute();
    void Dispose();

    std::string name;
    ActionEvent suc, fail;

  private:
    void Success();
    void Failure();

    Parts parts_;
    std::shared_ptr<ActionEvent::Call> hookedSuccess_, hookedFailure_;
};

class ActionList {
  public:
    void AddAction(std::shared_ptr<ActionInfo> info, const std::string& name);
    void StartAction(); // the next one; the last one's success ends the list
    void Dispose();

  private:
    std::list<std::shared_ptr<ActionInfo>> lists_;
    std::shared_ptr<ActionInfo> current_;
};

} // namespace game
