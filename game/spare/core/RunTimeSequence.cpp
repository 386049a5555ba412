#include "game/spare/core/RunTimeSequence.h"

#include <algorithm>
#include <map>

#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"

namespace game {

namespace {

struct NamedSequences : Singleton<NamedSequences> {
    std::map<std::string, std::shared_ptr<RunTimeSequence>> sequences;
};

Routine CompleteWhenReady(std::shared_ptr<IRunTime> step) {
    co_await Until([step] { return step->predicate(); });
    step->Complete();
}

} // namespace

void IRunTime::ClearAction() {
    onStart.Clear();
    onComplete.Clear();
}

void RunTimeAction::BeginAction() {
    onStart.RaiseOrThrow();
    if (action) action();
    if (predicate) StartOnRoot(CompleteWhenReady(shared_from_this()));
}
void RunTimeAction::Complete() {
    isComplete = true;
    onComplete.RaiseOrThrow();
}
void RunTimeAction::OnStart(std::function<void(IRunTime&)> handler) {
    onStart.Add([this, handler] { handler(*this); });
}
void RunTimeAction::OnComplete(std::function<void(IRunTime&)> handler) {
    onComplete.Add([this, handler] { handler(*this); });
}

std::shared_ptr<RunTimeSequence> RunTimeSequence::GetRunTime(const std::string& id) {
    auto& sequence = NamedSequences::Instance().sequences[id];
    if (!sequence) {
        sequence = std::make_shared<RunTimeSequence>();
        sequence->ID = id;
    }
    return sequence;
}

void RunTimeSequence::Insert(size_t index, Step step) {
    if (std::ranges::find(actionList, step) != actionList.end()) return;
    actionList.insert(actionList.begin() + static_cast<ptrdiff_t>(std::min(index, actionList.size())),
                      std::move(step));
}
void RunTimeSequence::AddRange(const RunTimeSequence& other) {
    const std::vector<Step> newSteps = other.actionList; // a copy, because `other` may be this sequence
    actionList.insert(actionList.end(), newSteps.begin(), newSteps.end());
}
void RunTimeSequence::Sort() {
    std::ranges::stable_sort(actionList, {}, [](const Step& step) { return step->sort; });
}

void RunTimeSequence::BeginAction() {
    isDone_ = false;
    if (onStart_) onStart_();
    RunNextStep();
}
void RunTimeSequence::NextAction() {
    isDone_ = false;
    if (const Step previousStep = currentStep_) previousStep->Complete();
    try {
        RunNextStep();
    } catch (const std::exception& error) {
        GameDebug::LogError(error.what());
        throw;
    }
}
void RunTimeSequence::RunNextStep() {
    if (!actionList.empty()) {
        const Step step = currentStep_ = actionList.front();
        actionList.erase(actionList.begin());
        step->BeginAction();
        return;
    }
    isDone_ = true;
    if (const auto callback = onComplete) callback(); // a copy, because the callback may replace `onComplete`
}

} // namespace game
