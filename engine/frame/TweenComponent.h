// A tween set up in a template: which property of its object moves, from where to where, and when.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/frame/Tween.h"
#include "engine/scene/Component.h"

namespace engine {

// A property that templates can name. Whoever owns one registers it in a .cpp file:
//
//     static const bool alpha = TweenProperty::Register({"alpha", 1, ReadAlpha, WriteAlpha});
struct TweenProperty {
    std::string name;
    int parts; // how many numbers it has, 1 to 4
    Vector4 (*read)(SceneObject&);
    void (*write)(SceneObject&, Vector4);

    static bool Register(TweenProperty property); // true, for the line above
    static const TweenProperty* Find(std::string_view name);
};

class TweenComponent : public Component {
  public:
    // "position" (local), "x", "y", "z", "rotation" (local angles), "scale"; the UI has more.
    std::string property;
    std::vector<float> from; // one number counts for all parts; empty: the value it has at the start
    std::vector<float> to;
    float seconds = 1;
    float delay = 0;
    Ease ease = Ease::OutQuad;
    Curve curve;   // instead of `ease`, if there is one
    int loops = 1; // -1: without end
    bool thereAndBack = false;
    bool realTime = false;
    bool autoPlay = true;       // plays when the object first starts; windows also restart it when they open
    bool closeAutoPlay = false; // for windows that close: play it again then,
    bool closeReverse = false;  // backwards

    Event<> onStart, onStep, onEnd;

    void Restart(); // the value is `from` when this returns
    void PlayForward();
    void PlayBackwards();
    void Pause();
    void Complete(); // jumps to the end; an endless one stays
    void Stop();     // leaves the value where it is
    bool Playing() const { return tween_.Playing(); }

    void OnStarted() override;

    REFLECT(TweenComponent, Component, property, from, to, seconds, delay, ease, curve, loops, thereAndBack,
            realTime, autoPlay, closeAutoPlay, closeReverse, onStart, onStep, onEnd, Restart, PlayForward,
            PlayBackwards, Pause, Stop)

  private:
    bool Make();
    Tween tween_;
    bool made_ = false;
    std::optional<Vector4> start_; // the value it had when it first started
};

} // namespace engine
