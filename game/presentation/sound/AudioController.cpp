#include "game/presentation/sound/AudioController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/frame/Timers.h"
#include "engine/scene/World.h"
#include "game/core/FormatText.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

// Types whose sources `Init` creates. They are muted while a video ad plays. The game has no sounds of the
// other two types.
constexpr AudioType kInitialTypes[] = {AudioType::Effect,     AudioType::Music, AudioType::CAR,
                                       AudioType::Helicopter, AudioType::Fire,  AudioType::Dog,
                                       AudioType::Button};

std::shared_ptr<SoundClip> LoadClip(AudioName name) {
    return AssetKit::ResMgr::Instance().LoadAssets<SoundClip>("Audio/" + ToText(name));
}

// In real time, like the sounds themselves.
void DestroyAfter(float seconds, Ref<SceneObject> object) {
    After(seconds, engine::Clock::Real, [object] {
        if (object) Destroy(object);
    });
}

} // namespace

void AudioController::Init() {
    AudioManager::Instance().OnSwitched.Add(this, &AudioController::OnAudioSetChanged);
    OnAudioSetChanged();
}

Ref<AudioSource> AudioController::GetAudioSourceByType(AudioType type) {
    Ref<AudioSource>& source = sourcesByType_[type];
    if (!source) {
        Ref<SceneObject> object = Create("AudioSource" + ToText(type));
        KeepAcrossScenes(object);
        source = object->Add<AudioSource>();
        source->type = type;
        source->volume = type == AudioType::Music ? musicVolume_ : effectVolume_;
    }
    return source;
}

std::shared_ptr<SoundClip> AudioController::GetAudioClip(AudioName name) const {
    auto clip = LoadClip(name);
    if (!clip) Log::Error(ToText(name) + "不存在音频文件....");
    return clip;
}

// ---- Playing ----

float AudioController::PlayOneShot(AudioName name, AudioType type) {
    return PlayOneShot(name, *GetAudioSourceByType(type));
}

float AudioController::PlayOneShot(AudioName name, SoundSource& source) {
    auto clip = GetAudioClip(name);
    if (!clip) return 0;
    source.PlayOneShot(clip);
    if (Ref<AudioSource> audioSource = Ref(&source).As<AudioSource>()) onPlayAudio.Raise(audioSource);
    return clip->length;
}

float AudioController::PlayOneShot(AudioName name, Vector3 position) {
    constexpr float kAudibleDistance = 200;
    auto clip = GetAudioClip(name);
    if (!clip) return 0;
    Ref<SceneObject> object = Create("audio");
    object->transform->SetPosition(position);
    Ref<AudioSource> source = object->Add<AudioSource>();
    source->volume = effectVolume_;
    source->placed = true;
    source->greatestDistance = kAudibleDistance;
    DestroyAfter(clip->length, object);
    return Play(clip, *source);
}

float AudioController::PlayOneShotChangeSpeed(AudioName name, float seconds) {
    auto clip = GetAudioClip(name);
    if (!clip || seconds <= 0) return 0;
    Ref<AudioSource> source = Create("audio")->Add<AudioSource>();
    source->volume = effectVolume_;
    source->pitch = clip->length / seconds;
    DestroyAfter(seconds, source->object);
    return Play(clip, *source);
}

float AudioController::Play(AudioName name, AudioType type, bool loop) {
    if (type == AudioType::CAR) ++playingCarCount_;
    return Play(name, *GetAudioSourceByType(type), loop);
}

float AudioController::Play(AudioName name, SoundSource& source, bool loop) {
    return Play(LoadClip(name), source, loop);
}

float AudioController::Play(const std::shared_ptr<SoundClip>& clip, SoundSource& source, bool loop) {
    if (!clip) return 0;
    source.clip = clip;
    source.loop = loop;
    source.Stop();
    source.Play();
    if (Ref<AudioSource> audioSource = Ref(&source).As<AudioSource>()) onPlayAudio.Raise(audioSource);
    return clip->length;
}

Ref<SoundSource> AudioController::PlayReturnAudiosource(AudioName name, bool loop) {
    auto clip = GetAudioClip(name);
    if (!clip) return nullptr;
    Ref<SoundSource> source = Create("AudioSource" + clip->name)->Add<SoundSource>();
    Play(clip, *source, loop);
    if (!loop) DestroyAfter(clip->length, source->object);
    return source;
}

void AudioController::PlayList(std::vector<AudioName> names, AudioType type, bool loop) {
    auto& routines = playlistRoutines_[type];
    std::erase_if(routines, [](const RoutineHandle& each) { return !each.Running(); });
    routines.push_back(StartOnRoot(PlayOneByOne(std::move(names), type, loop)));
}

Routine AudioController::PlayOneByOne(std::vector<AudioName> names, AudioType type, bool loop) {
    float playedSeconds = 0;
    do {
        playedSeconds = 0;
        for (AudioName name : names) {
            const float seconds = Play(name, *GetAudioSourceByType(type));
            if (seconds > 0) co_await RealSeconds(seconds);
            playedSeconds += seconds;
        }
        // Without this check, a list of missing clips would loop forever without waiting.
    } while (loop && playedSeconds > 0);
}

void AudioController::Stop(AudioType type, bool immediately) {
    if (type == AudioType::CAR) {
        playingCarCount_ = immediately ? 0 : std::max(playingCarCount_ - 1, 0);
        if (playingCarCount_ > 0) return;
    }
    Ref<AudioSource> source = GetAudioSourceByType(type);
    source->Stop();
    source->clip = nullptr;
    onStopAudio.Raise(source);
    for (RoutineHandle& routine : std::exchange(playlistRoutines_[type], {})) routine.Stop();
}

// ---- Volume ----

void AudioController::OnAudioSetChanged() {
    const AudioManager& audioManager = AudioManager::Instance();
    SetMusicVolume(audioManager.GetChannelVolume(EAudioChannel::Music));
    SetEffectVolume(areEffectsMuted_ ? 0 : audioManager.GetChannelVolume(EAudioChannel::Effect));
    for (AudioType type : kInitialTypes) GetAudioSourceByType(type);
    for (const auto& [type, source] : sourcesByType_)
        if (source) source->volume = type == AudioType::Music ? musicVolume_ : effectVolume_;
    OnEffectVolumeChanged.Raise();
}

void AudioController::SetMusicVolume(float volume) {
    musicVolume_ = volume;
    onVolumeChanged.Raise(AudioType::Music, volume);
}

void AudioController::SetEffectVolume(float volume) {
    effectVolume_ = volume;
    onVolumeChanged.Raise(AudioType::Effect, volume);
    onVolumeChanged.Raise(AudioType::Button, volume);
}

void AudioController::Pause(bool isPaused) {
    areEffectsMuted_ = isPaused;
    OnAudioSetChanged();
}

void AudioController::MuteAudio() {
    for (AudioType type : kInitialTypes) MuteAudio(type);
}
void AudioController::MuteAudio(AudioType type) {
    GetAudioSourceByType(type)->volume = 0;
}

} // namespace game
