// Plays the sounds of an object: a rifle, a wolf, the music. All fields can be changed while it plays; a new
// `clip` is used from the next `Play` on.
//
// Sounds follow the game's unscaled clock, so slow motion doesn't make them longer. They last just as long if
// nothing is heard, as on a machine without a sound device or in a run that is faster than real time.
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
    float pitch = 1;  // changes the speed, too
    bool loop = false;
    bool mute = false;
    bool playOnEnabled = false;
    // Heard from the object's position: quieter with the distance, and silent from `greatestDistance` metres
    // on.
    bool placed = false;
    float greatestDistance = 500;
    bool background = false; // fades out during `Sounds::Hush`: music, wind, water

    void Play(); // from the beginning, or continues after `Pause`
    void Pause();
    void Stop();
    void PlayOneShot(std::shared_ptr<SoundClip> oneShot, float loudness = 1); // doesn't stop other sounds
    bool IsPlaying() const { return isStarted_ && !isPaused_; }

    float Seconds() const; // position in the clip
    void SetSeconds(float seconds);

    void OnEnabled() override;
    void OnDisabled() override; // stops all its sounds

    REFLECT(SoundSource, Component, clip, volume, pitch, loop, mute, playOnEnabled, placed, greatestDistance,
            background, Play, Pause, Stop)

  private:
    friend class Sounds;
    struct Voice {
        int id = 0; // 0 = not started
        std::shared_ptr<SoundClip> clip;
        double secondsIntoClip = 0;
        float loudness = 1;
        int64_t startFrame = 0;
        bool isMutedDuplicate = false; // a louder sound of the same clip started in the same frame
    };
    Voice mainVoice_;
    std::vector<Voice> oneShots_;
    bool isStarted_ = false, isPaused_ = false; // a paused sound has both set
};

} // namespace engine
