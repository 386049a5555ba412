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
    bool owned = false; // has a target, and ends when the target is destroyed
    double delay = 0, length = 0;
    int loops = 1;
    bool thereAndBack = false, realTime = false, keep = false;
    Ease ease = Ease::OutQuad;
    std::optional<Curve> curve;
    std::function<void()> onStart, onUpdate, onComplete;

    double at = 0;        // the playhead, in seconds
    bool begun = false;   // the start value has been read
    bool started = false; // `onStart` has been called since the last restart
    bool atStart = true, atEnd = false;
    bool killed = false, paused = false, backwards = false, nested = false;
    bool active = false; // advances in every frame, unless it is paused
    bool inList = false; // in the runner's list, from which inactive tweens are removed later
    double clock = 0;    // time of the last move

    double Now() const { return realTime ? Time::realTime : Time::time; }
    double Span() const { return loops < 0 ? kEndless : delay + length * loops; }
    bool Over() const { return killed || (owned && !target); }

    void Call(const std::function<void()>& call, const char* what) {
        if (!call) return;
        auto copy = call; // the call may replace the function
        Guarded(what, target.Get(), copy);
    }

    // `quiet` suppresses the callbacks, for jumps that only reset the tween.
    void MoveTo(double to, bool back, bool quiet = false) {
        if (Over()) return;
        if (!begun && (to < delay || back)) {
            at = to;
            return;
        }
        if (to < delay && atStart) {
            at = to;
            return;
        }
        auto life = shared_from_this();
        bool moved = Guarded("a tween", target.Get(), [&] {
            if (!begun) Begin();
            begun = true;
        });
        if (moved && !started && !quiet) {
            started = true;
            Call(onStart, "a tween's start");
            if (Over()) return;
        }
        at = to;
        double run = std::max(to - delay, 0.0);
        bool end = !back && to >= Span(), start = back && run <= 0;
        moved = moved && Guarded("a tween", target.Get(), [&] { Place(run, back, quiet); });
        if (!moved) killed = true;
        if (Over()) return;
        bool arrived = end && !atEnd;
        atEnd = end;
        atStart = start;
        if (quiet) return;
        Call(onUpdate, "a tween's update");
        if (arrived && !Over()) Call(onComplete, "a tween's end");
    }

    // Returns the loop that the playhead is in, and the progress in this loop from 0 to 1.
    std::pair<int64_t, double> LoopAt(double run, bool back) const {
        if (length <= 0) return {0, back ? 0 : 1};
        double turns = run / length;
        if (loops >= 0 && turns >= loops) return {loops - 1, 1};
        double whole = std::floor(turns);
        return {static_cast<int64_t>(whole), turns - whole};
    }
    double Shaped(int64_t loop, double phase) const {
        if (thereAndBack && loop % 2) phase = 1 - phase;
        return curve ? static_cast<double>(curve->At(static_cast<float>(phase))) : Eased(ease, phase);
    }

    bool Arrived() const { return backwards ? atStart : atEnd; }

    virtual void Begin() = 0;
    virtual void Place(double run, bool back, bool quiet) = 0;

    void Activate();
    void Restart() {
        if (Over()) return;
        if (begun) MoveTo(0, true, true);
        at = 0;
        started = atEnd = paused = backwards = false;
        atStart = true;
        Activate();
    }
    void Turn(bool back) { // continues in this direction
        if (Over()) return;
        paused = false;
        backwards = back;
        if (!Arrived()) Activate();
    }
};

namespace {

struct ValueTask : TweenTask {
    std::function<Tween::Motion()> start;
    Tween::Motion motion;

    void Begin() override { motion = start(); }
    void Place(double run, bool back, bool) override {
        auto [loop, phase] = LoopAt(run, back);
        motion(Shaped(loop, phase));
    }
};

struct SequenceTask : TweenTask {
    struct Item {
        double from;
        std::shared_ptr<TweenTask> tween;
        std::function<void()> call; // instead of a tween
        bool passed = false;
    };
    std::vector<Item> items; // in order of time
    double last = 0;         // where `Join` puts the next item
    int64_t loop = 0;
    double local = 0; // seconds since the start of the loop

    SequenceTask() { ease = Ease::Linear; }

    void Add(Item item, double span) {
        last = item.from;
        length = std::max(length, item.from + span);
        auto place = std::upper_bound(items.begin(), items.end(), item.from,
                                      [](double from, const Item& other) { return from < other.from; });
        items.insert(place, std::move(item));
        atEnd = false;
        if (!nested) Activate();
    }

    void Begin() override {}
    void Place(double run, bool back, bool quiet) override {
        auto [goal, phase] = LoopAt(run, back);
        // Finishes all loops before `goal`, and resets the items after each.
        for (; loop < goal; ++loop) {
            MoveItems(Shaped(loop, 1) * length, quiet);
            if (!thereAndBack) Rewind();
        }
        for (; loop > goal; --loop) {
            MoveItems(Shaped(loop, 0) * length, quiet);
            if (!thereAndBack) MoveItems(length, true);
        }
        MoveItems(Shaped(loop, phase) * length, quiet);
        if (back && run <= 0) Rewind();
    }

    void Rewind() {
        MoveItems(0, true);
        // `MoveItems` has marked the callbacks at 0 seconds as called. The next loop must call them again.
        for (Item& item : items) item.passed = false;
    }

    void MoveItems(double to, bool quiet) {
        bool back = to < local;
        local = to;
        auto move = [&](size_t i) {
            Item item = items[i]; // a copy, because a callback may add items
            bool reached = to >= item.from - Time::kSlack;
            if (item.call) {
                if (item.passed == reached) return;
                items[i].passed = reached;
                if (!quiet) Call(item.call, "a sequence's call");
            } else if (back) {
                if (item.tween->begun && !item.tween->atStart)
                    item.tween->MoveTo(std::max(to - item.from, 0.0), true, quiet);
            } else if (reached && !item.tween->atEnd) {
                double itemTime = std::max(to - item.from, 0.0), span = item.tween->Span();
                item.tween->MoveTo(itemTime >= span - Time::kSlack ? span : itemTime, false, quiet);
            }
        };
        size_t count = items.size();
        for (size_t i = 0; i < count && !Over(); ++i) move(back ? count - 1 - i : i);
    }
};

class Runner {
  public:
    explicit Runner(Runtime& runtime) {
        runtime.Each(Phase::Tweens, [this] { Step(); });
    }

    void Step() {
        for (size_t i = 0, count = tasks_.size(); i < count; ++i) {
            std::shared_ptr<TweenTask> task = tasks_[i];
            double now = task->Now(), passed = now - task->clock;
            task->clock = now;
            if (task->Over()) task->active = false;
            if (!task->active || task->paused) continue;
            if (!task->Arrived()) {
                double span = task->Span(), to = task->at + (task->backwards ? -passed : passed);
                if (task->backwards)
                    task->MoveTo(to <= task->delay + Time::kSlack ? 0 : to, true);
                else
                    task->MoveTo(to >= span - Time::kSlack ? span : to, false);
            }
            if (task->Over() || (task->Arrived() && !task->keep)) task->active = false;
        }
        std::erase_if(tasks_, [](const auto& task) {
            if (!task->active) task->inList = false;
            return !task->active;
        });
    }

    template <class F>
    void EachOf(const Ref<Object>& target, F&& work) {
        if (!target) return;
        for (size_t i = 0, count = tasks_.size(); i < count; ++i) {
            std::shared_ptr<TweenTask> task = tasks_[i];
            Object* object = task->target.Get();
            if (task->active && object && (object == target.Get() || ObjectOf(object) == target.Get()))
                work(*task);
        }
    }

    std::vector<std::shared_ptr<TweenTask>> tasks_;
};

Runner& TheRunner() {
    return Runtime::Current().Part<Runner>();
}

} // namespace

void TweenTask::Activate() {
    clock = Now();
    active = true;
    if (inList) return;
    inList = true;
    TheRunner().tasks_.push_back(shared_from_this());
}

// ---- The handle ----

Tween Tween::Make(Ref<Object> target, float seconds, std::function<Motion()> start) {
    auto task = std::make_shared<ValueTask>();
    task->target = target;
    task->owned = static_cast<bool>(target);
    task->length = std::max(seconds, 0.0f);
    task->start = std::move(start);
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
Tween& Tween::Loops(int times, bool thereAndBack) {
    if (task_) task_->loops = times < 0 ? -1 : std::max(times, 1), task_->thereAndBack = thereAndBack;
    return *this;
}
Tween& Tween::RealTime() {
    if (task_) task_->realTime = true, task_->clock = Time::realTime;
    return *this;
}
Tween& Tween::Keep() {
    if (task_) task_->keep = true;
    return *this;
}
Tween& Tween::OnStart(std::function<void()> call) {
    if (task_) task_->onStart = std::move(call);
    return *this;
}
Tween& Tween::OnUpdate(std::function<void()> call) {
    if (task_) task_->onUpdate = std::move(call);
    return *this;
}
Tween& Tween::OnComplete(std::function<void()> call) {
    if (!task_) return *this;
    task_->onComplete = std::move(call);
    // An empty sequence isn't active yet, but has to complete as well.
    if (!task_->begun && !task_->nested && !task_->inList) task_->Activate();
    return *this;
}
void Tween::Kill() {
    if (task_) task_->killed = true;
}
void Tween::Complete() {
    if (task_ && task_->loops >= 0) task_->MoveTo(task_->Span(), false);
}
void Tween::Restart() {
    if (task_) task_->Restart();
}
void Tween::Pause() {
    if (task_) task_->paused = true;
}
void Tween::Play() {
    if (task_) task_->Turn(false);
}
void Tween::PlayBackwards() {
    if (task_) task_->Turn(true);
}
bool Tween::Playing() const {
    if (!task_ || task_->Over() || task_->paused) return false;
    return task_->nested ? task_->begun && !task_->atEnd : task_->active && !task_->Arrived();
}

// ---- Sequences ----

static SequenceTask& In(const std::shared_ptr<TweenTask>& task) {
    return static_cast<SequenceTask&>(*task);
}

// Makes a tween a part of a sequence, so that it no longer advances by itself. Returns its length in seconds.
static double Nest(TweenTask& task) {
    task.nested = true;
    task.active = false;
    if (task.loops < 0) {
        Log::Error("a tween without end can't be part of a sequence: it runs once there");
        task.loops = 1;
    }
    return task.Span();
}

Sequence::Sequence() : Tween(std::make_shared<SequenceTask>()) {}

Sequence& Sequence::Append(Tween tween) {
    if (tween.task_) In(task_).Add({In(task_).length, tween.task_, nullptr}, Nest(*tween.task_));
    return *this;
}
Sequence& Sequence::Join(Tween tween) {
    if (tween.task_) In(task_).Add({In(task_).last, tween.task_, nullptr}, Nest(*tween.task_));
    return *this;
}
Sequence& Sequence::AppendInterval(float seconds) {
    SequenceTask& task = In(task_);
    task.last = task.length;
    task.length += std::max(seconds, 0.0f);
    if (!task.nested) task.Activate();
    return *this;
}
Sequence& Sequence::PrependInterval(float seconds) {
    SequenceTask& task = In(task_);
    for (auto& item : task.items) item.from += std::max(seconds, 0.0f);
    task.last = 0;
    task.length += std::max(seconds, 0.0f);
    if (!task.nested) task.Activate();
    return *this;
}
Sequence& Sequence::AppendCall(std::function<void()> call) {
    In(task_).Add({In(task_).length, nullptr, std::move(call)}, 0);
    return *this;
}
Sequence& Sequence::Target(Ref<Object> target) {
    task_->target = target;
    task_->owned = static_cast<bool>(target);
    return *this;
}
float Sequence::Length() const {
    return static_cast<float>(task_->length);
}

// ---- By target ----

void Tweens::Kill(const Ref<Object>& target) {
    TheRunner().EachOf(target, [](TweenTask& task) { task.killed = true; });
}
void Tweens::Restart(const Ref<Object>& target) {
    TheRunner().EachOf(target, [](TweenTask& task) { task.Restart(); });
}
void Tweens::Pause(const Ref<Object>& target) {
    TheRunner().EachOf(target, [](TweenTask& task) { task.paused = true; });
}
void Tweens::Play(const Ref<Object>& target) {
    TheRunner().EachOf(target, [](TweenTask& task) { task.Turn(false); });
}
void Tweens::PlayBackwards(const Ref<Object>& target) {
    TheRunner().EachOf(target, [](TweenTask& task) { task.Turn(true); });
}
bool Tweens::Any(const Ref<Object>& target) {
    bool any = false;
    TheRunner().EachOf(target, [&](TweenTask& task) { any |= !task.Over(); });
    return any;
}

// ---- Values ----

int64_t Between(int64_t from, int64_t to, double progress) {
    if (progress == 0) return from;
    if (progress == 1) return to;
    long double start = from, value = start + (static_cast<long double>(to) - start) * progress;
    constexpr auto least = std::numeric_limits<int64_t>::min(), most = std::numeric_limits<int64_t>::max();
    if (value <= static_cast<long double>(least)) return least;
    if (value >= static_cast<long double>(most)) return most;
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

// ---- Places ----

Tween TweenPosition(Ref<Transform> transform, Vector3 to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->Position(); }, [=](Vector3 now) { transform->SetPosition(now); },
        to, seconds);
}
Tween TweenLocalPosition(Ref<Transform> transform, Vector3 to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->LocalPosition(); },
        [=](Vector3 now) { transform->SetLocalPosition(now); }, to, seconds);
}
Tween TweenLocalAxis(Ref<Transform> transform, int axis, float to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->LocalPosition()[axis]; },
        [=](float now) {
            Vector3 position = transform->LocalPosition(); // other tweens may move the other axes
            position[axis] = now;
            transform->SetLocalPosition(position);
        },
        to, seconds);
}
Tween TweenRotation(Ref<Transform> transform, Quaternion to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->Rotation(); },
        [=](Quaternion now) { transform->SetRotation(now); }, to, seconds);
}
Tween TweenLocalRotation(Ref<Transform> transform, Quaternion to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->LocalRotation(); },
        [=](Quaternion now) { transform->SetLocalRotation(now); }, to, seconds);
}
Tween TweenLocalEulerAngles(Ref<Transform> transform, Vector3 to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->LocalEulerAngles(); },
        [=](Vector3 now) { transform->SetLocalEulerAngles(now); }, to, seconds);
}
Tween TweenScale(Ref<Transform> transform, Vector3 to, float seconds) {
    return TweenTo(
        transform, [=] { return transform->LocalScale(); },
        [=](Vector3 now) { transform->SetLocalScale(now); }, to, seconds);
}

} // namespace engine
