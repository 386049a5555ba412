#include "game/spare/core/RunTimeSequence.h"

#include <algorithm>
#include <map>

#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"

namespace game {

namespace {

struct NamedSequences : Singleton<NamedSequences> {
    std::map<std::string, std::shared_ptr<RunTimeSequence>> byName;
};

Routine CompleteLater(std::shared_ptr<IRunTime> step) {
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
    if (predicate) StartOnRoot(CompleteLater(shared_from_this()));
}
void RunTimeAction::Complete() {
    isComplete = true;
    onComplete.RaiseOrThrow();
}
void RunTimeAction::OnStart(std::function<void(IRunTime&)> call) {
    onStart.Add([this, call] { call(*this); });
}
void RunTimeAction::OnComplete(std::function<void(IRunTime&)> call) {
    onComplete.Add([this, call] { call(*this); });
}

std::shared_ptr<RunTimeSequence> RunTimeSequence::GetRunTime(const std::string& id) {
    auto& sequence = NamedSequences::Instance().byName[id];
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
    const std::vector<Step> more = other.actionList; // a copy, because `other` may be this sequence
    actionList.insert(actionList.end(), more.begin(), more.end());
}
void RunTimeSequence::Sort() {
    std::ranges::stable_sort(actionList, {}, [](const Step& step) { return step->sort; });
}

void RunTimeSequence::BeginAction() {
    isDone_ = false;
    if (onStart_) onStart_();
    RunNext();
}
void RunTimeSequence::NextAction() {
    isDone_ = false;
    if (const Step last = run_) last->Complete();
    try {
        RunNext();
    } catch (const std::exception& error) {
        GameDebug::LogError(error.what());
        throw;
    }
}
void RunTimeSequence::RunNext() {
    if (!actionList.empty()) {
        const Step step = run_ = actionList.front();
        actionList.erase(actionList.begin());
        step->BeginAction();
        return;
    }
    isDone_ = true;
    if (const auto call = onComplete) call(); // a copy, because the callback may replace `onComplete`
}

} // namespace game
