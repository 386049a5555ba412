#include "game/presentation/sound/AudioController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/core/FormatText.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {
// Those that are there from the start and follow the player's switches.
constexpr AudioType kFollowing[] = {AudioType::Effect,     AudioType::Music, AudioType::CAR,
                                    AudioType::Helicopter, AudioType::Fire,  AudioType::Dog,
                                    AudioType::Button};
} // namespace

void AudioController::Init() {
    AudioManager::Instance().OnSwitched.Add(this, &AudioController::OnAudioSetChanged);
    OnAudioSetChanged();
}

void AudioController::OnAudioSetChanged() {
    const AudioManager& sounds = AudioManager::Instance();
    musicVolume_ = sounds.GetChannelVolume(EAudioChannel::Music);
    effectVolume_ = sounds.GetChannelVolume(EAudioChannel::Effect);
    for (AudioType type : kFollowing)
        GetAudioSourceByType(type)->volume = type == AudioType::Music ? musicVolume_ : effectVolume_;
    OnEffectVolumeChanged.Raise();
}

void AudioController::MuteAudio() {
    for (AudioType type : kFollowing) GetAudioSourceByType(type)->volume = 0;
}

Ref<SoundSource> AudioController::GetAudioSourceByType(AudioType type) {
    Ref<SoundSource>& source = sources_[type];
    if (!source) {
        Ref<SceneObject> object = engine::Create("AudioSource" + ToText(type));
        engine::KeepAcrossScenes(object);
        source = object->Add<SoundSource>();
    }
    return source;
}

std::shared_ptr<SoundClip> AudioController::Clip(AudioName name) const {
    return AssetKit::ResMgr::Instance().LoadAssets<SoundClip>("Audio/" + ToText(name));
}

float AudioController::PlayOneShot(AudioName name) {
    auto clip = Clip(name);
    if (!clip) {
        engine::Log::Error(ToText(name) + "不存在音频文件....");
        return 0;
    }
    GetAudioSourceByType(AudioType::Effect)->PlayOneShot(clip);
    return clip->length;
}

float AudioController::Play(AudioName name, AudioType type, bool loop) {
    if (type == AudioType::CAR) ++engines_;
    auto clip = Clip(name);
    if (!clip) return 0;
    Ref<SoundSource> source = GetAudioSourceByType(type);
    source->clip = clip;
    source->loop = loop;
    source->Stop();
    source->Play();
    return clip->length;
}

void AudioController::Stop(AudioType type, bool immediately) {
    if (type == AudioType::CAR) {
        engines_ = immediately ? 0 : std::max(engines_ - 1, 0);
        if (engines_ > 0) return;
    }
    Ref<SoundSource> source = GetAudioSourceByType(type);
    source->Stop();
    source->clip = nullptr;
}

} // namespace game
