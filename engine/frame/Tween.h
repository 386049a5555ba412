// Values that move by themselves:
//
//     TweenScale(transform, Vector3(1.1f), 0.2f).Delay(0.5f).Eased(Ease::OutBack).OnComplete([=] { … });
//
// The start value is read when the tween starts, after its delay. A tween first moves in the next tween step,
// never inside the call that makes it; length 0 completes in that step. It ends silently with its target; a
// hidden target goes on moving. Give the options in the call that makes the tween. A routine can wait:
// `co_await tween;`
//
// Any value can be moved, and whoever owns one adds a small function for it:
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
    Tween& Eased(Ease ease);                            // OutQuad unless told otherwise
    Tween& Eased(Curve progress);                       // over the tween's length, from 0 to 1
    Tween& Loops(int times, bool thereAndBack = false); // -1: without end; each way counts as one
    Tween& RealTime();
    Tween& Keep(); // stays within reach of `Tweens::Restart` and the like after its end
    Tween& OnStart(std::function<void()> call);
    Tween& OnUpdate(std::function<void()> call); // after each change of the value
    Tween& OnComplete(std::function<void()> call);

    // ---- Control; all of it does nothing once killed ----
    void Kill();     // never completes
    void Complete(); // jumps to the end; an endless one stays
    void Restart();  // from the start value, at once, and then after its delay; also when it has ended
    void Pause();
    void Play();          // onwards from where it stands
    void PlayBackwards(); // from where it stands to the start
    bool Playing() const; // on its way, its delay included
    bool IsBusy() const { return Playing(); }
    explicit operator bool() const { return Playing(); }

    // ---- For those who make tweens ----
    using Motion = std::function<void(double progress)>; // puts the value there; 0 start, 1 end
    // `start` reads the start value. A tween without a target belongs to nobody.
    static Tween Make(Ref<Object> target, float seconds, std::function<Motion()> start);

  protected:
    friend class Sequence;
    explicit Tween(std::shared_ptr<TweenTask> task) : task_(std::move(task)) {}
    std::shared_ptr<TweenTask> task_;
};

// Tweens, pauses and calls one after another or side by side; runs as one tween, from the next tween step on.
// Sequences nest. What is in it follows the sequence's clock and is no longer reached by target.
class Sequence : public Tween {
  public:
    Sequence();

    Sequence& Append(Tween tween); // behind all there is
    Sequence& Join(Tween tween);   // beginning with what was added last, an interval included
    Sequence& AppendInterval(float seconds);
    Sequence& PrependInterval(float seconds); // moves all there is back
    Sequence& AppendCall(std::function<void()> call);
    Sequence& Target(Ref<Object> target); // ends with it, and is reached by it
    float Length() const;                 // of one run
};

// All tweens of a target: a component, or a scene object with the tweens of all its components.
struct Tweens {
    static void Kill(const Ref<Object>& target);
    static void Restart(const Ref<Object>& target);
    static void Pause(const Ref<Object>& target);
    static void Play(const Ref<Object>& target);
    static void PlayBackwards(const Ref<Object>& target);
    static bool Any(const Ref<Object>& target);
};

// ---- Values between two others; progress may leave 0..1 ----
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
Tween TweenRotation(Ref<Transform> transform, Quaternion to, float seconds); // in the world, the shortest way
Tween TweenLocalRotation(Ref<Transform> transform, Quaternion to, float seconds);
// The whole way, also more than a turn.
Tween TweenLocalEulerAngles(Ref<Transform> transform, Vector3 to, float seconds);
Tween TweenScale(Ref<Transform> transform, Vector3 to, float seconds);
inline Tween TweenScale(Ref<Transform> transform, float to, float seconds) {
    return TweenScale(transform, Vector3(to), seconds);
}

} // namespace engine
