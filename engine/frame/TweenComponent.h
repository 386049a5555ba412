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
//     static const bool alpha = TweenProperty::Register({"alpha", 1, ReadAlpha, WriteAlpha});
struct TweenProperty {
    std::string name;
    int parts; // number of its components, 1 to 4
    Vector4 (*read)(SceneObject&);
    void (*write)(SceneObject&, Vector4);

    static bool Register(TweenProperty property); // always returns true
    static const TweenProperty* Find(std::string_view name);
};

class TweenComponent : public Component {
  public:
    // "position" (local), "x", "y", "z", "rotation" (local angles), "scale"; `UiTweens.cpp` adds more.
    std::string property;
    std::vector<float> from; // one number applies to all components; empty = the value at the start
    std::vector<float> to;
    float seconds = 1;
    float delay = 0;
    Ease ease = Ease::OutQuad;
    Curve curve;   // replaces `ease` unless empty
    int loops = 1; // -1 = endless
    bool thereAndBack = false;
    bool realTime = false;
    bool autoPlay = true;       // plays when the object first starts; windows also restart it when they open
    bool closeAutoPlay = false; // plays again when its window closes
    bool closeReverse = false;  // plays backwards then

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
    bool Make();
    Tween tween_;
    bool made_ = false;
    std::optional<Vector4> start_; // the value at the first start, or `from`
};

} // namespace engine
