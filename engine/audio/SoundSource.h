// A thing that sounds: a rifle, a wolf, the music. Its fields may be changed at any time, also while it
// plays.
//
// A sound lasts as long as its clip by the game's real clock, whether or not anything is heard: on a machine
// without a sound device, and in a run that is faster than real time. The time scale doesn't touch it.
#pragma once

#include <memory>
#include <vector>

#include "engine/audio/SoundClip.h"
#include "engine/scene/Component.h"

namespace engine {

class SoundSource : public Component {
  public:
    std::shared_ptr<SoundClip> clip;
    float volume = 1; // 0 to 1
    float pitch = 1;  // speed and tone
    bool loop = false;
    bool mute = false;
    bool playOnEnabled = false;
    // Heard from where the object is, fainter with the distance, silent from `greatestDistance` on.
    bool placed = false;
    float greatestDistance = 500;
    bool background = false; // gives way when the world is hushed: music, wind, water

    void Play(); // from the beginning, or on from where it was paused
    void Pause();
    void Stop();
    void PlayOneShot(std::shared_ptr<SoundClip> shot, float loudness = 1); // beside whatever sounds already
    bool IsPlaying() const { return playing_ && !paused_; }

    float Seconds() const; // within the clip
    void SetSeconds(float seconds);

    void OnEnabled() override;
    void OnDisabled() override; // ends everything that sounds here

    REFLECT(SoundSource, Component, clip, volume, pitch, loop, mute, playOnEnabled, placed, greatestDistance,
            background, Play, Pause, Stop)

  private:
    friend class Sounds;
    struct Voice {
        int id = 0; // 0: not begun
        std::shared_ptr<SoundClip> clip;
        double seconds = 0;
        float loudness = 1;
    };
    Voice main_;
    std::vector<Voice> shots_;
    bool playing_ = false, paused_ = false; // paused: playing, but standing still
};

} // namespace engine
