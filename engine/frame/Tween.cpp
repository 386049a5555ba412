// A tween is a playhead on a timeline, which consists of a delay and the loops after it. Frames, restarts and
// enclosing sequences all move it with `MoveTo`. A sequence is a tween that moves other tweens.
#include "engine/frame/Tween.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"

namespace engine {

namespace {
constexpr double kEndless = std::numeric_limits<double>::infinity();
} // namespace

struct TweenTask : std::enable_shared_from_this<TweenTask> {
    virtual ~TweenTask() = default;

    Ref<Object> target;
    bool hasTarget = false; // the tween ends when its target is destroyed
    double delay = 0, length = 0;
    int loops = 1;
    bool thereAndBack = false, usesRealTime = false, staysActiveAfterEnd = false;
    Ease ease = Ease::OutQuad;
    std::optional<Curve> curve;
    std::function<void()> onStart, onUpdate, onComplete;

    double playhead = 0;            // in seconds
    bool hasPreparedMotion = false; // the start value has been read
    bool hasCalledOnStart = false;  // since the last restart
    bool isAtStart = true, isAtEnd = false;
    bool isKilled = false, isPaused = false, playsBackwards = false, isNested = false;
    bool isActive = false;       // advances in every frame, unless it is paused
    bool isInRunnerList = false; // in the runner's list, from which inactive tweens are removed later
    double lastMoveTime = 0;

    double CurrentTime() const { return usesRealTime ? Time::realTime : Time::time; }
    double TotalLength() const { return loops < 0 ? kEndless : delay + length * loops; }
    bool IsDead() const { return isKilled || (hasTarget && !target); }

    void CallGuarded(const std::function<void()>& callback, const char* callbackName) {
        if (!callback) return;
        auto callbackCopy = callback; // the call may replace the function
        Guarded(callbackName, target.Get(), callbackCopy);
    }

    // `isSilent` suppresses the callbacks, for jumps that only reset the tween.
    void MoveTo(double newPlayhead, bool movesBack, bool isSilent = false) {
        if (IsDead()) return;
        if (!hasPreparedMotion && (newPlayhead < delay || movesBack)) {
            playhead = newPlayhead;
            return;
        }
        if (newPlayhead < delay && isAtStart) {
            playhead = newPlayhead;
            return;
        }
        auto self = shared_from_this();
        bool succeeded = Guarded("a tween", target.Get(), [&] {
            if (!hasPreparedMotion) PrepareMotion();
            hasPreparedMotion = true;
        });
        if (succeeded && !hasCalledOnStart && !isSilent) {
            hasCalledOnStart = true;
            CallGuarded(onStart, "a tween's start");
            if (IsDead()) return;
        }
        playhead = newPlayhead;
        double elapsedSeconds = std::max(newPlayhead - delay, 0.0);
        bool reachesEnd = !movesBack && newPlayhead >= TotalLength(),
             reachesStart = movesBack && elapsedSeconds <= 0;
        succeeded = succeeded && Guarded("a tween", target.Get(),
                                         [&] { ApplyElapsedTime(elapsedSeconds, movesBack, isSilent); });
        if (!succeeded) isKilled = true;
        if (IsDead()) return;
        bool hasJustEnded = reachesEnd && !isAtEnd;
        isAtEnd = reachesEnd;
        isAtStart = reachesStart;
        if (isSilent) return;
        CallGuarded(onUpdate, "a tween's update");
        if (hasJustEnded && !IsDead()) CallGuarded(onComplete, "a tween's end");
    }

    // Returns the loop that the playhead is in, and the progress in this loop from 0 to 1.
    std::pair<int64_t, double> LoopAt(double elapsedSeconds, bool movesBack) const {
        if (length <= 0) return {0, movesBack ? 0 : 1};
        double loopsDone = elapsedSeconds / length;
        if (loops >= 0 && loopsDone >= loops) return {loops - 1, 1};
        double fullLoops = std::floor(loopsDone);
        return {static_cast<int64_t>(fullLoops), loopsDone - fullLoops};
    }
    double EasedProgress(int64_t loopIndex, double progress) const {
        if (thereAndBack && loopIndex % 2) progress = 1 - progress;
        return curve ? static_cast<double>(curve->At(static_cast<float>(progress))) : Eased(ease, progress);
    }

    bool HasArrived() const { return playsBackwards ? isAtStart : isAtEnd; }

    virtual void PrepareMotion() = 0;
    virtual void ApplyElapsedTime(double elapsedSeconds, bool movesBack, bool isSilent) = 0;

    void Activate();
    void Restart() {
        if (IsDead()) return;
        if (hasPreparedMotion) MoveTo(0, true, true);
        playhead = 0;
        hasCalledOnStart = isAtEnd = isPaused = playsBackwards = false;
        isAtStart = true;
        Activate();
    }
    void ContinuePlaying(bool isBackwards) {
        if (IsDead()) return;
        isPaused = false;
        playsBackwards = isBackwards;
        if (!HasArrived()) Activate();
    }
};

namespace {

struct ValueTask : TweenTask {
    std::function<Tween::Motion()> beginMotion;
    Tween::Motion motion;

    void PrepareMotion() override { motion = beginMotion(); }
    void ApplyElapsedTime(double elapsedSeconds, bool movesBack, bool) override {
        auto [loopIndex, progress] = LoopAt(elapsedSeconds, movesBack);
        motion(EasedProgress(loopIndex, progress));
    }
};

struct SequenceTask : TweenTask {
    struct Item {
        double startTime;
        std::shared_ptr<TweenTask> tween;
        std::function<void()> callback; // instead of a tween
        bool isCalled = false;
    };
    std::vector<Item> items; // in order of time
    double joinTime = 0;     // where `Join` puts the next item
    int64_t currentLoop = 0;
    double loopTime = 0; // seconds since the start of the loop

    SequenceTask() { ease = Ease::Linear; }

    void AddItem(Item item, double itemLength) {
        joinTime = item.startTime;
        length = std::max(length, item.startTime + itemLength);
        auto nextItem =
            std::upper_bound(items.begin(), items.end(), item.startTime,
                             [](double startTime, const Item& other) { return startTime < other.startTime; });
        items.insert(nextItem, std::move(item));
        isAtEnd = false;
        if (!isNested) Activate();
    }

    void PrepareMotion() override {}
    void ApplyElapsedTime(double elapsedSeconds, bool movesBack, bool isSilent) override {
        auto [newLoop, progress] = LoopAt(elapsedSeconds, movesBack);
        // Finishes all loops before `newLoop`, and resets the items after each.
        for (; currentLoop < newLoop; ++currentLoop) {
            MoveItems(EasedProgress(currentLoop, 1) * length, isSilent);
            if (!thereAndBack) Rewind();
        }
        for (; currentLoop > newLoop; --currentLoop) {
            MoveItems(EasedProgress(currentLoop, 0) * length, isSilent);
            if (!thereAndBack) MoveItems(length, true);
        }
        MoveItems(EasedProgress(currentLoop, progress) * length, isSilent);
        if (movesBack && elapsedSeconds <= 0) Rewind();
    }

    void Rewind() {
        MoveItems(0, true);
        // `MoveItems` has marked the callbacks at 0 seconds as called. The next loop must call them again.
        for (Item& item : items) item.isCalled = false;
    }

    void MoveItems(double newLoopTime, bool isSilent) {
        bool movesBack = newLoopTime < loopTime;
        loopTime = newLoopTime;
        auto moveItem = [&](size_t i) {
            Item item = items[i]; // a copy, because a callback may add items
            bool isStartReached = newLoopTime >= item.startTime - Time::kSlack;
            if (item.callback) {
                if (item.isCalled == isStartReached) return;
                items[i].isCalled = isStartReached;
                if (!isSilent) CallGuarded(item.callback, "a sequence's call");
            } else if (movesBack) {
                if (item.tween->hasPreparedMotion && !item.tween->isAtStart)
                    item.tween->MoveTo(std::max(newLoopTime - item.startTime, 0.0), true, isSilent);
            } else if (isStartReached && !item.tween->isAtEnd) {
                double itemTime = std::max(newLoopTime - item.startTime, 0.0),
                       itemLength = item.tween->TotalLength();
                item.tween->MoveTo(itemTime >= itemLength - Time::kSlack ? itemLength : itemTime, false,
                                   isSilent);
            }
        };
        size_t count = items.size();
        for (size_t i = 0; i < count && !IsDead(); ++i) moveItem(movesBack ? count - 1 - i : i);
    }
};

class Runner {
  public:
    explicit Runner(Runtime& runtime) {
        runtime.Each(Phase::Tweens, [this] { AdvanceTweens(); });
    }

    void AdvanceTweens() {
        for (size_t i = 0, count = tasks_.size(); i < count; ++i) {
            std::shared_ptr<TweenTask> task = tasks_[i];
            double currentTime = task->CurrentTime(), secondsSinceMove = currentTime - task->lastMoveTime;
            task->lastMoveTime = currentTime;
            if (task->IsDead()) task->isActive = false;
            if (!task->isActive || task->isPaused) continue;
            if (!task->HasArrived()) {
                double totalLength = task->TotalLength(),
                       newPlayhead =
                           task->playhead + (task->playsBackwards ? -secondsSinceMove : secondsSinceMove);
                if (task->playsBackwards)
                    task->MoveTo(newPlayhead <= task->delay + Time::kSlack ? 0 : newPlayhead, true);
                else
                    task->MoveTo(newPlayhead >= totalLength - Time::kSlack ? totalLength : newPlayhead,
                                 false);
            }
            if (task->IsDead() || (task->HasArrived() && !task->staysActiveAfterEnd)) task->isActive = false;
        }
        std::erase_if(tasks_, [](const auto& task) {
            if (!task->isActive) task->isInRunnerList = false;
            return !task->isActive;
        });
    }

    template <class F>
    void ForEachTween(const Ref<Object>& target, F&& work) {
        if (!target) return;
        for (size_t i = 0, count = tasks_.size(); i < count; ++i) {
            std::shared_ptr<TweenTask> task = tasks_[i];
            Object* object = task->target.Get();
            if (task->isActive && object && (object == target.Get() || ObjectOf(object) == target.Get()))
                work(*task);
        }
    }

    std::vector<std::shared_ptr<TweenTask>> tasks_;
};

Runner& CurrentTweenRunner() {
    return Runtime::Current().Part<Runner>();
}

} // namespace

void TweenTask::Activate() {
    lastMoveTime = CurrentTime();
    isActive = true;
    if (isInRunnerList) return;
    isInRunnerList = true;
    CurrentTweenRunner().tasks_.push_back(shared_from_this());
}

// ---- The handle ----

Tween Tween::Make(Ref<Object> target, float seconds, std::function<Motion()> beginMotion) {
    auto task = std::make_shared<ValueTask>();
    task->target = target;
    task->hasTarget = static_cast<bool>(target);
    task->length = std::max(seconds, 0.0f);
    task->beginMotion = std::move(beginMotion);
    task->Activate();
    return Tween(task);
}

Tween& Tween::Delay(float seconds) {
    if (task_) task_->delay = std::max(seconds, 0.0f);
    return *this;
}
Tween& Tween::Eased(Ease ease) {
    if (task_) task_->ease = ease, task_->curve.reset();
    return *this;
}
Tween& Tween::Eased(Curve progress) {
    if (task_) task_->curve = std::move(progress);
    return *this;
}
Tween& Tween::Loops(int loopCount, bool thereAndBack) {
    if (task_) task_->loops = loopCount < 0 ? -1 : std::max(loopCount, 1), task_->thereAndBack = thereAndBack;
    return *this;
}
Tween& Tween::RealTime() {
    if (task_) task_->usesRealTime = true, task_->lastMoveTime = Time::realTime;
    return *this;
}
Tween& Tween::Keep() {
    if (task_) task_->staysActiveAfterEnd = true;
    return *this;
}
Tween& Tween::OnStart(std::function<void()> callback) {
    if (task_) task_->onStart = std::move(callback);
    return *this;
}
Tween& Tween::OnUpdate(std::function<void()> callback) {
    if (task_) task_->onUpdate = std::move(callback);
    return *this;
}
Tween& Tween::OnComplete(std::function<void()> callback) {
    if (!task_) return *this;
    task_->onComplete = std::move(callback);
    // An empty sequence isn't active yet, but has to complete as well.
    if (!task_->hasPreparedMotion && !task_->isNested && !task_->isInRunnerList) task_->Activate();
    return *this;
}
void Tween::Kill() {
    if (task_) task_->isKilled = true;
}
void Tween::Complete() {
    if (task_ && task_->loops >= 0) task_->MoveTo(task_->TotalLength(), false);
}
void Tween::Restart() {
    if (task_) task_->Restart();
}
void Tween::Pause() {
    if (task_) task_->isPaused = true;
}
void Tween::Play() {
    if (task_) task_->ContinuePlaying(false);
}
void Tween::PlayBackwards() {
    if (task_) task_->ContinuePlaying(true);
}
bool Tween::Playing() const {
    if (!task_ || task_->IsDead() || task_->isPaused) return false;
    return task_->isNested ? task_->hasPreparedMotion && !task_->isAtEnd
                           : task_->isActive && !task_->HasArrived();
}

// ---- Sequences ----

static SequenceTask& AsSequence(const std::shared_ptr<TweenTask>& task) {
    return static_cast<SequenceTask&>(*task);
}

// Makes a tween a part of a sequence, so that it no longer advances by itself. Returns its length in seconds.
static double NestInSequence(TweenTask& task) {
    task.isNested = true;
    task.isActive = false;
    if (task.loops < 0) {
        Log::Error("a tween without end can't be part of a sequence: it runs once there");
        task.loops = 1;
    }
    return task.TotalLength();
}

Sequence::Sequence() : Tween(std::make_shared<SequenceTask>()) {}

Sequence& Sequence::Append(Tween tween) {
    if (tween.task_)
        AsSequence(task_).AddItem({AsSequence(task_).length, tween.task_, nullptr},
                                  NestInSequence(*tween.task_));
    return *this;
}
Sequence& Sequence::Join(Tween tween) {
    if (tween.task_)
        AsSequence(task_).AddItem({AsSequence(task_).joinTime, tween.task_, nullptr},
                                  NestInSequence(*tween.task_));
    return *this;
}
Sequence& Sequence::AppendInterval(float seconds) {
    SequenceTask& task = AsSequence(task_);
    task.joinTime = task.length;
    task.length += std::max(seconds, 0.0f);
    if (!task.isNested) task.Activate();
    return *this;
}
Sequence& Sequence::PrependInterval(float seconds) {
    SequenceTask& task = AsSequence(task_);
    for (auto& item : task.items) item.startTime += std::max(seconds, 0.0f);
    task.joinTime = 0;
    task.length += std::max(seconds, 0.0f);
    if (!task.isNested) task.Activate();
    return *this;
}
Sequence& Sequence::AppendCall(std::function<void()> callback) {
    AsSequence(task_).AddItem({AsSequence(task_).length, nullptr, std::move(callback)}, 0);
    return *this;
}
Sequence& Sequence::Target(Ref<Object> target) {
    task_->target = target;
    task_->hasTarget = static_cast<bool>(target);
    return *this;
}
float Sequence::Length() const {
    return static_cast<float>(task_->length);
}

// ---- By target ----

void Tweens::Kill(const Ref<Object>& target) {
    CurrentTweenRunner().ForEachTween(target, [](TweenTask& task) { task.isKilled = true; });
}
void Tweens::Restart(const Ref<Object>& target) {
    CurrentTweenRunner().ForEachTween(target, [](TweenTask& task) { task.Restart(); });
}
void Tweens::Pause(const Ref<Object>& target) {
    CurrentTweenRunner().ForEachTween(target, [](TweenTask& task) { task.isPaused = true; });
}
void Tweens::Play(const Ref<Object>& target) {
    CurrentTweenRunner().ForEachTween(target, [](TweenTask& task) { task.ContinuePlaying(false); });
}
void Tweens::PlayBackwards(const Ref<Object>& target) {
    CurrentTweenRunner().ForEachTween(target, [](TweenTask& task) { task.ContinuePlaying(true); });
}
bool Tweens::Any(const Ref<Object>& target) {
    bool hasTween = false;
    CurrentTweenRunner().ForEachTween(target, [&](TweenTask& task) { hasTween |= !task.IsDead(); });
    return hasTween;
}

// ---- Values ----

int64_t Between(int64_t from, int64_t to, double progress) {
    if (progress == 0) return from;
    if (progress == 1) return to;
    long double start = from, value = start + (static_cast<long double>(to) - start) * progress;
    constexpr auto min = std::numeric_limits<int64_t>::min(), max = std::numeric_limits<int64_t>::max();
    if (value <= static_cast<long double>(min)) return min;
    if (value >= static_cast<long double>(max)) return max;
    return std::llrint(value);
}

template <class V>
static V BetweenVectors(V from, V to, double progress) {
    return progress == 1 ? to : from + (to - from) * static_cast<float>(progress);
}
Vector2 Between(Vector2 from, Vector2 to, double progress) {
    return BetweenVectors(from, to, progress);
}
Vector3 Between(Vector3 from, Vector3 to, double progress) {
    return BetweenVectors(from, to, progress);
}
Vector4 Between(Vector4 from, Vector4 to, double progress) {
    return BetweenVectors(from, to, progress);
}
Color Between(Color from, Color to, double progress) {
    return {Between(from.r, to.r, progress), Between(from.g, to.g, progress), Between(from.b, to.b, progress),
            Between(from.a, to.a, progress)};
}
Quaternion Between(Quaternion from, Quaternion to, double progress) {
    return progress == 1 ? to : glm::slerp(Normalized(from), Normalized(to), static_cast<float>(progress));
}

// ---- Transforms ----

Tween TweenPosition(Ref<Transform> transform, Vector3 to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->Position(); },
        [=](Vector3 position) { transform->SetPosition(position); }, to, seconds);
}
Tween TweenLocalPosition(Ref<Transform> transform, Vector3 to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->LocalPosition(); },
        [=](Vector3 position) { transform->SetLocalPosition(position); }, to, seconds);
}
Tween TweenLocalAxis(Ref<Transform> transform, int axis, float to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->LocalPosition()[axis]; },
        [=](float coordinate) {
            Vector3 position = transform->LocalPosition(); // other tweens may move the other axes
            position[axis] = coordinate;
            transform->SetLocalPosition(position);
        },
        to, seconds);
}
Tween TweenRotation(Ref<Transform> transform, Quaternion to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->Rotation(); },
        [=](Quaternion rotation) { transform->SetRotation(rotation); }, to, seconds);
}
Tween TweenLocalRotation(Ref<Transform> transform, Quaternion to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->LocalRotation(); },
        [=](Quaternion rotation) { transform->SetLocalRotation(rotation); }, to, seconds);
}
Tween TweenLocalEulerAngles(Ref<Transform> transform, Vector3 to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->LocalEulerAngles(); },
        [=](Vector3 angles) { transform->SetLocalEulerAngles(angles); }, to, seconds);
}
Tween TweenScale(Ref<Transform> transform, Vector3 to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->LocalScale(); },
        [=](Vector3 scale) { transform->SetLocalScale(scale); }, to, seconds);
}

} // namespace engine
