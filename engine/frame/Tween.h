// Animates values over time:
//
//     TweenScale(transform, Vector3(1.1f), 0.2f).Delay(0.5f).Eased(Ease::OutBack).OnComplete([=] { … });
//
// The start value is read when the tween starts, after its delay. A tween first moves in the next tween
// phase, never inside the call that creates it. With a length of 0, it also completes in that phase. It ends
// silently when its target is destroyed, but goes on while the target is hidden. Set the options right where
// the tween is created. A routine can wait for it: `co_await tween;`
//
// To animate another kind of value, write a small function next to its owner:
//
//     Tween TweenZoom(Ref<Scope> scope, float to, float seconds) {
//         return TweenTo(scope, [=] { return scope->Zoom(); }, [=](float zoom) { scope->SetZoom(zoom); }, to,
//         seconds);
//     }
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/base/Curve.h"
#include "engine/base/Ease.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace engine {

class Transform;
struct TweenTask;

class Tween {
  public:
    Tween() = default;

    // ---- Options ----
    Tween& Delay(float seconds);
    Tween& Eased(Ease ease);                                // default: OutQuad
    Tween& Eased(Curve progress);                           // the progress over time; both go from 0 to 1
    Tween& Loops(int loopCount, bool thereAndBack = false); // -1 = endless; there and back are two loops
    Tween& RealTime();
    Tween& Keep(); // `Tweens::Restart` and the like still find it after its end
    Tween& OnStart(std::function<void()> callback);
    Tween& OnUpdate(std::function<void()> callback); // after each change of the value
    Tween& OnComplete(std::function<void()> callback);

    // ---- Control; has no effect once the tween is killed ----
    void Kill();     // stops it where it is, without `OnComplete`
    void Complete(); // jumps to the end; does nothing if the tween is endless
    // Resets the value at once, then plays again from the beginning, with the delay. Also works for a tween
    // that has ended.
    void Restart();
    void Pause();
    void Play();          // forwards from the current position
    void PlayBackwards(); // from the current position to the start
    bool Playing() const; // also true during the delay
    bool IsBusy() const { return Playing(); }
    explicit operator bool() const { return Playing(); }

    // ---- For functions that create tweens ----
    using Motion = std::function<void(double progress)>; // sets the value; 0 = start, 1 = end
    // `beginMotion` reads the start value and returns the function that moves it. Without a target, the tween
    // runs until it completes or is killed.
    static Tween Make(Ref<Object> target, float seconds, std::function<Motion()> beginMotion);

  protected:
    friend class Sequence;
    explicit Tween(std::shared_ptr<TweenTask> task) : task_(std::move(task)) {}
    std::shared_ptr<TweenTask> task_;
};

// Plays tweens, pauses and calls one after another or in parallel. A sequence is a tween itself, so sequences
// can be nested. It starts in the next tween phase. The tweens in it follow its clock, and `Tweens` no longer
// finds them by their targets.
class Sequence : public Tween {
  public:
    Sequence();

    Sequence& Append(Tween tween); // after everything so far
    Sequence& Join(Tween tween);   // starts together with the last item or interval
    Sequence& AppendInterval(float seconds);
    Sequence& PrependInterval(float seconds); // delays everything so far
    Sequence& AppendCall(std::function<void()> callback);
    // The sequence ends when `target` is destroyed, and `Tweens` finds it by `target`.
    Sequence& Target(Ref<Object> target);
    float Length() const; // seconds of one loop
};

// Controls all tweens of a target: a component, or a scene object including its components.
struct Tweens {
    static void Kill(const Ref<Object>& target);
    static void Restart(const Ref<Object>& target);
    static void Pause(const Ref<Object>& target);
    static void Play(const Ref<Object>& target);
    static void PlayBackwards(const Ref<Object>& target);
    static bool Any(const Ref<Object>& target);
};

// ---- Interpolation; progress may be below 0 or above 1 ----
template <class T>
    requires std::is_floating_point_v<T>
T Between(T from, T to, double progress) {
    return progress == 1 ? to : static_cast<T>(from + (static_cast<double>(to) - from) * progress);
}
int64_t Between(int64_t from, int64_t to, double progress); // exact at both ends
inline int32_t Between(int32_t from, int32_t to, double progress) {
    return static_cast<int32_t>(Between(int64_t{from}, int64_t{to}, progress));
}
Vector2 Between(Vector2 from, Vector2 to, double progress);
Vector3 Between(Vector3 from, Vector3 to, double progress);
Vector4 Between(Vector4 from, Vector4 to, double progress);
Color Between(Color from, Color to, double progress);
Quaternion Between(Quaternion from, Quaternion to, double progress);

// ---- Making tweens ----
template <class Get, class Set, class T = std::decay_t<std::invoke_result_t<Get>>>
Tween TweenTo(Ref<Object> target, Get get, Set set, std::type_identity_t<T> to, float seconds) {
    return Tween::Make(target, seconds, [get = std::move(get), set = std::move(set), to]() -> Tween::Motion {
        return [set, from = T(get()), to](double progress) { set(Between(from, to, progress)); };
    });
}
template <class T, class Set>
Tween TweenBetween(Ref<Object> target, T from, std::type_identity_t<T> to, float seconds, Set set) {
    return TweenTo(target, [from] { return from; }, std::move(set), to, seconds);
}

Tween TweenPosition(Ref<Transform> transform, Vector3 to, float seconds); // in the world
Tween TweenLocalPosition(Ref<Transform> transform, Vector3 to, float seconds);
Tween TweenLocalAxis(Ref<Transform> transform, int axis, float to, float seconds); // 0 x, 1 y, 2 z
// In the world, by the shorter way round.
Tween TweenRotation(Ref<Transform> transform, Quaternion to, float seconds);
Tween TweenLocalRotation(Ref<Transform> transform, Quaternion to, float seconds);
// Turns by the full angles, even by more than 360°.
Tween TweenLocalEulerAngles(Ref<Transform> transform, Vector3 to, float seconds);
Tween TweenScale(Ref<Transform> transform, Vector3 to, float seconds);
inline Tween TweenScale(Ref<Transform> transform, float to, float seconds) {
    return TweenScale(transform, Vector3(to), seconds);
}

} // namespace engine
