// A tween that is set up in a template: which property of the object it changes, how and when.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/frame/Tween.h"
#include "engine/scene/Component.h"

namespace engine {

// A property that templates can animate by its name. Register it in the .cpp file of its owner:
//
//     static const bool alpha = TweenProperty::Register({"alpha", ReadAlpha, WriteAlpha});
struct TweenProperty {
    std::string name;
    Vector4 (*read)(SceneObject&);
    void (*write)(SceneObject&, Vector4);

    static bool Register(TweenProperty property); // always returns true
    static const TweenProperty* Find(std::string_view name);
};

class TweenComponent : public Component {
  public:
    // "position" (local), "x", "y", "z", "rotation" (local angles), "scale"; `UiTweens.cpp` adds more.
    std::string property;
    // As many numbers as the property has, or one for all of them. If `from` is empty, the tween begins at
    // the value that the object has when it first plays.
    std::vector<float> from;
    std::vector<float> to;
    float seconds = 1;
    float delay = 0;
    Ease ease = Ease::OutQuad;
    Curve curve;   // replaces `ease` unless empty
    int loops = 1; // -1 = endless
    bool thereAndBack = false;
    bool realTime = false;
    // Plays when the object first starts. Windows also restart it when they open, unless it is endless.
    bool autoPlay = true;
    bool closeAutoPlay = false; // plays again when its window closes, unless it is endless
    bool closeReverse = false;  // with `closeAutoPlay`: plays backwards

    Event<> onStart, onStep, onEnd;

    void Restart(); // sets the value to `from` before it returns
    void PlayForward();
    void PlayBackwards();
    void Pause();
    void Complete(); // jumps to the end; does nothing if the tween is endless
    void Stop();     // leaves the value as it is
    bool Playing() const { return tween_.Playing(); }

    void OnStarted() override;

    REFLECT(TweenComponent, Component, property, from, to, seconds, delay, ease, curve, loops, thereAndBack,
            realTime, autoPlay, closeAutoPlay, closeReverse, onStart, onStep, onEnd, Restart, PlayForward,
            PlayBackwards, Pause, Stop)

  private:
    bool StartTween();
    Tween tween_;
    bool hasTween_ = false;
    std::optional<Vector4> startValue_; // the value at the first start, or `from`
};

} // namespace engine
