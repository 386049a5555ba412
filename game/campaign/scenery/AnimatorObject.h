// A cut scene: plays the timeline of its object and the sound that belongs to `animatorKey`.
//
// After `Play`, raises `Event_NodeAnimatorFinish` once, when the scene is removed: after its end, when it is
// skipped, or with the ground. Then nothing stays muted or hidden for the scene.
#pragma once

#include <functional>
#include <string>

#include "engine/animation/TimelinePlayer.h"
#include "game/core/Common.h"

namespace game {

class AnimatorObject : public Component {
  public:
    std::string animatorKey;
    bool autoKill = true; // destroys the object at the end; else the last picture stays until `Stop`
    bool isPlaying = false, isPuase = false, isDone = false;
    Ref<TimelinePlayer> timeline; // of the same object

    void Play();
    void Pause();
    void Resume();
    void Jump(double seconds); // continues from there
    void JumpToEnd();          // skips the rest, with the same result as if it had been played
    void Stop();               // destroys the object, and doesn't call back

    // Called once, when the scene is over or skipped, but not if it is stopped or destroyed before.
    void OnComplete(std::function<void()> onComplete) { onComplete_.Add(std::move(onComplete)); }
    // For quick-time events. No scene has any, so it is never called.
    void OnQTEComplete(std::function<void(bool)> onQTEComplete) {
        onQTEComplete_.Add(std::move(onQTEComplete));
    }

    // Makes the timeline move `boundObject` instead of the track's own node.
    void SetTrackDynamic(const std::string& trackName, Ref<SceneObject> boundObject);

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

    REFLECT(AnimatorObject, Component, animatorKey, autoKill, Play, Pause, Resume, JumpToEnd, Stop)

  private:
    void OnSkip();
    void Complete();
    void ReportEnd();
    void SetGroundMuted(bool isMuted);

    Event<> onComplete_;
    Event<bool> onQTEComplete_;
    bool mustReportEnd_ = false; // `Event_NodeAnimatorFinish` must still be raised
    bool isStopped_ = false;
    bool isGroundMuted_ = false; // by a scene with sounds of its own
};

} // namespace game
