// Steps that run one after another. Each call of `NextAction` ends the current step and starts the next. To
// wait for things in order, a `Routine` is simpler (engine/frame/Routine.h).
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(RunTimeName, CloseLoading, OpenStageTaskPageUI, OpenHUDUI, CreateAI, CreatePlayer, SetPlayer,
             CreateProps, PlayCGAnimator, CreateAllAiInfo, ResumeAIBT, PlayPlayerEnterAnim,
             PlayPlayerNodeAnim, CreateTimeColck)

class IRunTime {
  public:
    virtual ~IRunTime() = default;
    RunTimeName runTimeName{};
    std::string ID;
    int sort = -1; // sort key for `RunTimeSequence::Sort`
    bool isComplete = false;
    std::function<bool()> predicate; // if set, the step completes once this returns true
    Event<> onStart, onComplete;

    virtual void BeginAction() = 0;
    virtual void Complete() = 0;
    void ClearAction();
};

class RunTimeAction : public IRunTime, public std::enable_shared_from_this<RunTimeAction> {
  public:
    explicit RunTimeAction(std::function<void()> work) : action(std::move(work)) {}
    RunTimeAction(RunTimeName name, std::function<void()> work) : action(std::move(work)) {
        runTimeName = name;
    }
    const std::function<void()> action;

    void BeginAction() override;
    void Complete() override;
    void OnStart(std::function<void(IRunTime&)> handler);
    void OnComplete(std::function<void(IRunTime&)> handler);
};

class RunTimeSequence {
  public:
    using Step = std::shared_ptr<IRunTime>;
    // Returns the sequence of that name. Created on first use; lives as long as the game runs.
    static std::shared_ptr<RunTimeSequence> GetRunTime(const std::string& id);
    static std::shared_ptr<RunTimeSequence> GetRunTime() { return std::make_shared<RunTimeSequence>(); }

    std::string ID;
    std::vector<Step> actionList; // steps that haven't started yet
    std::function<void()> onComplete;
    void OnComplete(std::function<void()> handler) { onComplete = std::move(handler); }
    void OnStart(std::function<void()> handler) { onStart_ = std::move(handler); }

    void Add(Step step) { Insert(actionList.size(), std::move(step)); } // ignores a duplicate
    void Insert(size_t index, Step step);
    void AddRange(const RunTimeSequence& other);
    void Sort(); // by `sort`
    void Clear() { actionList.clear(); }

    void BeginAction();
    void NextAction();                               // completes the running step first
    const Step& run() const { return currentStep_; } // the running step, or the last one that ran
    bool isDone() const { return isDone_; }

  private:
    void RunNextStep();
    std::function<void()> onStart_;
    Step currentStep_;
    bool isDone_ = false;
};

} // namespace game
