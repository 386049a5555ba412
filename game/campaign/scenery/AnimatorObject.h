// One cut scene: plays the timeline of its object, with the sound of its key, and tells when it is over.
//
// However it ends, by itself, by the player who skips it or with its ground, it ends once, and whatever was
// silent or hidden for it comes back.
#pragma once

#include <functional>
#include <string>

#include "engine/animation/TimelinePlayer.h"
#include "game/core/Common.h"

namespace game {

class AnimatorObject : public Component {
  public:
    std::string animatorKey;
    bool autoKill = true; // its object goes with the end; else it stands at its last picture until `Stop`
    bool isPlaying = false, isPuase = false, isDone = false;
    Ref<engine::TimelinePlayer> timeline; // of the same object

    void Play();
    void Pause();
    void Resume();
    void Jump(double seconds); // plays on from there
    void JumpToEnd();          // skipped: as if all of it had been seen
    void Stop();               // takes its object away, and calls nobody back

    // Called once, when it is over or skipped; not when it is taken away before.
    void OnComplete(std::function<void()> call) { onComplete_.Add(std::move(call)); }
    void OnQTEComplete(std::function<void(bool)> call) { onQTEComplete_.Add(std::move(call)); }

    // From now on the timeline moves that object in place of its own node.
    void SetTrackDynamic(const std::string& track, Ref<SceneObject> object);

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

    REFLECT(AnimatorObject, Component, animatorKey, autoKill, Play, Pause, Resume, JumpToEnd, Stop)

  private:
    void OnSkip();
    void Complete();
    void TellFinish();
    void MuteGround(bool mute);

    engine::Event<> onComplete_;
    engine::Event<bool> onQTEComplete_;
    bool isTold_ = false; // others hide for it
    bool isStopped_ = false;
    bool groundMuted_ = false; // for a scene with sounds of its own
};

} // namespace game
