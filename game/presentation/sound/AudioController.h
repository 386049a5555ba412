// Sounds by kind, each kind on a source of its own, for the few callers that want it so: rifles put on and
// made better, a finished purchase, steps, engines. Everything else goes through `AudioManager`.
//
// It also tells how loud effects are, for sources that stand in a scene (see `EffectevoCtrl`).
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

    // ---- Each gives the clip's length in seconds, 0 when there is none ----
    float PlayOneShot(AudioName name, AudioType type = AudioType::Effect); // beside whatever sounds already
    float PlayOneShot(AudioName name, SoundSource& source);
    float PlayOneShot(AudioName name, Vector3 place);            // heard up to 200 metres away
    float PlayOneShotChangeSpeed(AudioName name, float seconds); // takes so long, whatever the clip's length
    float Play(AudioName name, AudioType type, bool loop = false); // instead of what this kind plays
    float Play(AudioName name, bool loop) { return Play(name, AudioType::Music, loop); }
    float Play(AudioName name, SoundSource& source, bool loop = false);
    float Play(const std::shared_ptr<SoundClip>& clip, SoundSource& source, bool loop = false);

    // On an object of its own, which goes when the sound is over; a loop is the caller's to end. None without
    // a clip.
    Ref<SoundSource> PlayReturnAudiosource(AudioName name, bool loop = false);
    // One after the other, until the kind is stopped if it loops.
    void PlayList(std::vector<AudioName> names, AudioType type, bool loop);

    // Engines are counted: each one that was started is to be stopped, unless `immediately`.
    void Stop(AudioType type, bool immediately = false);
    void StopAudio(AudioType type) { onStopTypeAudio.Raise(type); } // all sources of that kind, in scenes too
    void StopAndDestoryAudio(SoundSource& source) { source.Stop(); }

    // ---- Loudness ----
    void MuteAudio();                           // while an ad sounds
    void MuteAudio(AudioType type);             // until the next change
    void RevertAudio() { OnAudioSetChanged(); } // as the player has chosen
    void Pause(bool isPaused);                  // effects are silent, and go on
    float musicVolume() const { return musicVolume_; }
    float effectVolume() const { return effectVolume_; }
    void SetMusicVolume(float volume);
    void SetEffectVolume(float volume);
    engine::Event<> OnEffectVolumeChanged;
    engine::Event<AudioType, float> onVolumeChanged;

    engine::Event<AudioType> onStopTypeAudio;
    engine::Event<Ref<AudioSource>> onPlayAudio, onStopAudio; // of the sources of a kind
    // For who silences or halts a source himself: nothing here does.
    engine::Event<bool> onMuteChanged;
    engine::Event<Ref<AudioSource>> onPauseAudio;

    Ref<AudioSource> GetAudioSourceByType(AudioType type);
    // None, with a log line, when it is missing.
    std::shared_ptr<SoundClip> GetAudioClip(AudioName name) const;

  private:
    void OnAudioSetChanged();
    Routine PlayEach(std::vector<AudioName> names, AudioType type, bool loop);

    std::map<AudioType, Ref<AudioSource>> sources_;
    std::map<AudioType, std::vector<RoutineHandle>> lists_;
    float musicVolume_ = 1, effectVolume_ = 1;
    bool isPause_ = false;
    int engines_ = 0;
};

} // namespace game
