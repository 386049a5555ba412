// Plays a timeline on the nodes below its object, in scaled time.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Timeline.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class TimelinePlayer : public Component {
  public:
    std::shared_ptr<Timeline> timeline;
    bool playOnEnabled = false;
    // By `Stop` while it played or was paused, and at the natural end; hiding the object stops it.
    Event<> onStopped;

    void Play(); // onwards from `Time()`; from the start when it had come to its end
    void Pause();
    void Resume();   // only a paused one
    void Stop();     // the time goes back to 0; everything stays where it is
    void Evaluate(); // puts everything where it belongs at `Time()`, and raises no signal

    bool Playing() const { return mode_ == Mode::Playing; }
    bool Paused() const { return mode_ == Mode::Paused; }
    double Time() const { return time_; }
    void SetTime(double seconds); // what lies between is skipped
    // Lets a node of the timeline be any object.
    void Bind(const std::string& node, Ref<SceneObject> object) { nodes_[node] = object; }

    void OnEnabled() override;
    void OnDisabled() override;
    void Advance(float seconds); // called by the frame

    REFLECT(TimelinePlayer, Component, timeline, playOnEnabled, onStopped, Play, Pause, Resume, Stop)

  private:
    enum class Mode { Stopped, Playing, Paused };
    struct Running {
        const TimelineClip* entry = nullptr;
        std::shared_ptr<ClipState> state;
    };
    SceneObject* Node(const std::string& name);
    void Move();
    void StartClip(const TimelineClip& entry, float fadeSeconds);
    void ShowClips();
    void HappenUntil(double time);
    void End();

    Mode mode_ = Mode::Stopped;
    double time_ = 0;
    double due_ = 0;     // what happens from here on is still to come
    int64_t begun_ = -1; // the frame in which it was played: it moves from the next one on
    bool ended_ = false; // by itself
    std::unordered_map<std::string, Ref<SceneObject>> nodes_;
    std::unordered_map<std::string, Running> clips_; // by node
};

} // namespace engine
