// Sounds that follow the timeline player on the same object: they start, fade, pause, jump and stop with it.
// The sounds in the timeline's own file don't: once started, they always play to their end.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/SoundClip.h"
#include "engine/scene/Component.h"

namespace engine {

class SoundSource;

struct TrackSound {
    float time = 0;
    std::string node; // path below this object; the node's `SoundSource` sets the place and the volume
    std::shared_ptr<SoundClip> sound;
    float volume = 1;
    float length = 0;              // in seconds; 0 = until the end of the clip
    float fadeIn = 0, fadeOut = 0; // in seconds
    bool loop = false, mute = false;
    float pitch = 1;
    float startTime = 0; // position in the clip at which it starts, in seconds

    float Duration() const;
    // `elapsedSeconds`: seconds since the sound started.
    float ClipPositionAt(float elapsedSeconds) const; // in seconds
    float LoudnessAt(float elapsedSeconds) const;
    REFLECT(TrackSound, void, time, node, sound, volume, length, fadeIn, fadeOut, loop, mute, pitch,
            startTime)
};

class SoundTrack : public Component {
  public:
    std::vector<TrackSound> sounds;

    void OnStarted() override;
    void OnLateUpdate() override;
    void OnDisabled() override { StopSounds(); }

    REFLECT(SoundTrack, Component, sounds)

  private:
    struct PlayingSound {
        const TrackSound* trackSound = nullptr;
        // `source` plays the sound. Its volume follows `nodeSource`, the node's own source.
        Ref<SoundSource> source, nodeSource;
    };
    float ElapsedSeconds(const TrackSound& trackSound) const {
        return static_cast<float>(timelineTime_) - trackSound.time;
    }
    bool IsInProgress(const TrackSound& trackSound) const;
    void StartSound(const TrackSound& trackSound);
    void SetPaused(bool isPaused);
    void StopSounds();

    std::vector<PlayingSound> playingSounds_;
    std::vector<const TrackSound*> startedSounds_; // these don't start again until `StopSounds` is called
    double timelineTime_ = 0;                      // the timeline's time in the last frame
    bool isPaused_ = false;
};

} // namespace engine
