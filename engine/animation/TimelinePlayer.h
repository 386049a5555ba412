// Plays a timeline on the nodes below its object. Slow motion slows it down.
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
    // Raised at the end of the timeline, and by `Stop` unless the timeline has already stopped. Deactivating
    // the object also stops it.
    Event<> onStopped;

    void Play(); // continues at `Time()`; starts over if it had reached its end
    void Pause();
    void Resume();   // does nothing unless it is paused
    void Stop();     // resets the time to 0; the nodes stay as they are
    void Evaluate(); // sets all nodes to their state at `Time()`, without signals and sounds

    bool Playing() const { return mode_ == Mode::Playing; }
    bool Paused() const { return mode_ == Mode::Paused; }
    double Time() const { return time_; }
    void SetTime(double seconds); // skips the events in between
    // Replaces a node of the timeline by any other object.
    void Bind(const std::string& node, Ref<SceneObject> object) { nodesByPath_[node] = object; }

    void OnEnabled() override;
    void OnDisabled() override;
    void Advance(float seconds); // called by `Animator` in each frame

    REFLECT(TimelinePlayer, Component, timeline, playOnEnabled, onStopped, Play, Pause, Resume, Stop)

  private:
    enum class Mode { Stopped, Playing, Paused };
    struct RunningClip {
        const TimelineClip* timelineClip = nullptr;
        std::shared_ptr<ClipState> state;
    };
    SceneObject* TimelineNode(const std::string& nodePath);
    void MoveNodes();
    void StartClip(const TimelineClip& timelineClip, float fadeSeconds);
    void UpdateClips();
    void RunEventsUntil(double endTime);

    Mode mode_ = Mode::Stopped;
    double time_ = 0;
    double nextEventTime_ = 0; // the events from this time on haven't happened yet
    int64_t startFrame_ = -1;  // the time advances from the next frame on
    bool hasReachedEnd_ = false;
    std::unordered_map<std::string, Ref<SceneObject>> nodesByPath_;
    std::unordered_map<std::string, RunningClip> runningClips_; // by node
};

} // namespace engine
