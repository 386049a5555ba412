// Plays a timeline on the nodes below its object, in scaled time.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/animation/Timeline.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class TimelinePlayer : public Component {
  public:
    std::shared_ptr<Timeline> timeline;
    bool playAtStart = false;
    Event<> onStopped; // by `Stop` while it played or was paused, and at its natural end

    void Play(); // from `Time()`; from the start when it had ended
    void Pause();
    void Resume();   // only a paused one
    void Stop();     // the time goes back to 0; nothing moves
    void Evaluate(); // puts everything where it is at `Time()`, and raises no signal

    bool Playing() const { return mode_ == Mode::Playing; }
    bool Paused() const { return mode_ == Mode::Paused; }
    double Time() const { return time_; }
    void SetTime(double seconds); // signals on the way are not raised
    void SetTimeline(std::shared_ptr<Timeline> other);
    // Lets `node` of the timeline be any object.
    void Bind(const std::string& node, Ref<SceneObject> object);

    // How timelines sound: set by the audio side.
    static inline std::function<void(SceneObject& at, const std::string& sound, float volume)> playSound;

    void OnEnabled() override;
    void OnStarted() override;
    void OnDisabled() override;
    void Advance(double seconds); // called by the frame

    REFLECT(TimelinePlayer, Component, timeline, playAtStart, onStopped, Play, Pause, Resume, Stop)

  private:
    enum class Mode { Stopped, Playing, Paused };
    SceneObject* Node(const std::string& name);
    void Pose();
    void RaiseUntil(double time);

    Mode mode_ = Mode::Stopped;
    double time_ = 0;
    bool ended_ = false;
    std::unordered_map<std::string, Ref<SceneObject>> nodes_;
};

} // namespace engine
