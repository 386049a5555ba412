// Sounds that belong to the timeline of the player on the same object: they begin, fade, pause, jump and stop
// with it. Those that a timeline itself names are shots, which go on by themselves.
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
    std::string node; // below the player; it is heard from there, as loud as the node's own source
    std::shared_ptr<SoundClip> sound;
    float volume = 1;
    float length = 0;              // seconds that it is heard; 0: to its clip's end
    float fadeIn = 0, fadeOut = 0; // seconds of them
    bool loop = false, mute = false;
    float pitch = 1;
    float startTime = 0; // where in the clip it begins

    float Duration() const;
    float PlaceIn(float since) const; // in the clip, so long after its beginning
    float LoudnessAt(float since) const;
    REFLECT(TrackSound, void, time, node, sound, volume, length, fadeIn, fadeOut, loop, mute, pitch,
            startTime)
};

class SoundTrack : public Component {
  public:
    std::vector<TrackSound> sounds;

    void OnStarted() override;
    void OnLateUpdate() override;
    void OnDisabled() override { End(); }

    REFLECT(SoundTrack, Component, sounds)

  private:
    struct Sounding {
        const TrackSound* entry = nullptr;
        Ref<SoundSource> own, like; // the latter tells how loud its node is
    };
    float Since(const TrackSound& entry) const { return static_cast<float>(last_) - entry.time; }
    bool IsHeard(const TrackSound& entry) const;
    void Start(const TrackSound& entry);
    void Pause(bool isPaused);
    void End(); // of a run

    std::vector<Sounding> sounding_;
    std::vector<const TrackSound*> heard_; // each once a run
    double last_ = 0;                      // where the timeline was
    bool isPaused_ = false;
};

} // namespace engine
