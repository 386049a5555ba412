#include "game/presentation/sound/AudioPlayer.h"

#include "engine/frame/Time.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

void AudioPlayer::Play(std::shared_ptr<SoundClip> clip, bool loop, float speed) {
    constexpr float kExtraSeconds = 1; // seconds that the object stays active after its sound
    Pass();
    auidoPlayDisoiseHandle = std::make_shared<AuidoPlayPassHandle>();
    clipVolume = AudioManager::Instance().GetClipVolume(clip->name);
    ApplyVolume();
    ApplyMute();
    audioSource->clip = clip;
    audioSource->loop = loop;
    audioSource->pitch = speed;
    audioSource->Play();
    end_.Cancel();
    isPaused_ = false;
    if (!loop) EndAfter(clip->length / speed + kExtraSeconds);
}

void AudioPlayer::EndAfter(double seconds) {
    endsAt_ = Time::time + seconds;
    end_ = After(static_cast<float>(seconds), engine::Clock::Scaled,
                 [self = Ref<AudioPlayer>(this)] { AudioManager::Instance().OnPlayEnd(self); });
}

void AudioPlayer::Puase() {
    if (!audioSource->IsPlaying()) return;
    isPaused_ = true;
    audioSource->Pause();
    left_ = end_.Pending() ? endsAt_ - Time::time : 0;
    end_.Cancel();
}

void AudioPlayer::ContinuePlay() {
    if (!std::exchange(isPaused_, false)) return;
    audioSource->Play();
    if (left_ > 0) EndAfter(left_);
}

void AudioPlayer::Stop() {
    audioSource->Stop();
    AudioManager::Instance().OnPlayEnd(this);
    Pass();
}

void AudioPlayer::Pass() {
    if (auidoPlayDisoiseHandle) auidoPlayDisoiseHandle->Pass();
}

// An `AudioPlayer` is kept for reuse, unless it follows an object (`PlayFollow`) and is destroyed together
// with it.
void AudioPlayer::OnDestroyed() {
    end_.Cancel();
    Pass();
    AudioManager::Instance().RemoveAudio(this);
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
