// Plays sounds by type, with one source for each type. Only a few callers use it: equipping and upgrading
// rifles, purchases, and the campaign. Everything else uses `AudioManager`.
//
// Also knows the volume of effects, for sound sources that are part of a scene (see `EffectevoCtrl`).
#pragma once

#include <map>
#include <vector>

#include "engine/base/Event.h"
#include "engine/frame/Routine.h"
#include "game/core/Singleton.h"
#include "game/presentation/sound/AudioName.h"
#include "game/presentation/sound/AudioSource.h"

namespace game {

class AudioController : public Singleton<AudioController> {
  public:
    void Init();

    // ---- These return the clip's length in seconds, or 0 if there is no clip ----
    // Adds to the sounds that already play.
    float PlayOneShot(AudioName name, AudioType type = AudioType::Effect);
    float PlayOneShot(AudioName name, SoundSource& source);
    float PlayOneShot(AudioName name, Vector3 position); // can be heard up to 200 metres away
    // Changes the speed, so that the clip lasts `seconds`.
    float PlayOneShotChangeSpeed(AudioName name, float seconds);
    float Play(AudioName name, AudioType type, bool loop = false); // replaces the sound of this type
    float Play(AudioName name, bool loop) { return Play(name, AudioType::Music, loop); }
    float Play(AudioName name, SoundSource& source, bool loop = false);
    float Play(const std::shared_ptr<SoundClip>& clip, SoundSource& source, bool loop = false);

    // Plays on a new object, which is destroyed when the sound ends. A loop must be ended by the caller.
    // Returns null if there is no clip.
    Ref<SoundSource> PlayReturnAudiosource(AudioName name, bool loop = false);
    // Plays the sounds one after the other. With `loop`, starts over until `Stop` is called for the type.
    void PlayList(std::vector<AudioName> names, AudioType type, bool loop);

    // Stops the type's sound. Engines (`CAR`) are counted: the sound ends with the last one, or at once if
    // `immediately`.
    void Stop(AudioType type, bool immediately = false);
    // Stops all sources of this type, including those in scenes.
    void StopAudio(AudioType type) { onStopTypeAudio.Raise(type); }
    void StopAndDestoryAudio(SoundSource& source) { source.Stop(); }

    // ---- Volume ----
    void MuteAudio();                           // while a video ad plays
    void MuteAudio(AudioType type);             // until the volume changes next
    void RevertAudio() { OnAudioSetChanged(); } // back to the player's settings
    void Pause(bool isPaused);                  // mutes the effects without stopping them
    float musicVolume() const { return musicVolume_; }
    float effectVolume() const { return effectVolume_; }
    void SetMusicVolume(float volume);
    void SetEffectVolume(float volume);
    Event<> OnEffectVolumeChanged;
    Event<AudioType, float> onVolumeChanged;

    Event<AudioType> onStopTypeAudio;
    Event<Ref<AudioSource>> onPlayAudio, onStopAudio; // only for sources of type `AudioSource`
    // Raised by nothing in this game. Kept for code that mutes or pauses a source itself.
    Event<bool> onMuteChanged;
    Event<Ref<AudioSource>> onPauseAudio;

    Ref<AudioSource> GetAudioSourceByType(AudioType type);
    // Logs an error and returns null if the clip is missing.
    std::shared_ptr<SoundClip> GetAudioClip(AudioName name) const;

  private:
    void OnAudioSetChanged(); // applies the player's sound settings
    Routine PlayOneByOne(std::vector<AudioName> names, AudioType type, bool loop);

    std::map<AudioType, Ref<AudioSource>> sourcesByType_;
    std::map<AudioType, std::vector<RoutineHandle>> playlistRoutines_;
    float musicVolume_ = 1, effectVolume_ = 1;
    bool areEffectsMuted_ = false;
    int playingCarCount_ = 0;
};

} // namespace game
