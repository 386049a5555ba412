#include "game/presentation/sound/AudioPlayer.h"

#include "game/presentation/sound/AudioManager.h"

namespace game {

void AudioPlayer::Play(std::shared_ptr<SoundClip> clip, bool loop, float speed) {
    constexpr float kFadingAway = 1; // seconds that the object stays on behind its sound
    clipVolume = AudioManager::Instance().GetClipVolume(clip->name);
    ApplyVolume();
    ApplyMute();
    audioSource->clip = clip;
    audioSource->loop = loop;
    audioSource->pitch = speed;
    audioSource->Play();
    end_.Cancel();
    if (loop) return;
    end_ = engine::After(clip->length / speed + kFadingAway, engine::Clock::Scaled,
                         [self = Ref<AudioPlayer>(this)] { AudioManager::Instance().OnPlayEnd(self); });
}

void AudioPlayer::Stop() {
    audioSource->Stop();
    AudioManager::Instance().OnPlayEnd(this);
}

void AudioPlayer::ApplyVolume() {
    const AudioManager& sounds = AudioManager::Instance();
    audioSource->volume = sounds.GetLayerVolume(Layer) * sounds.GetChannelVolume(Channel) * mule * clipVolume;
}

void AudioPlayer::ApplyMute() {
    const AudioManager& sounds = AudioManager::Instance();
    audioSource->mute = sounds.GetMute(Layer) || sounds.GetMute(Channel);
}

} // namespace game
