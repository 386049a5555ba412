#include "game/presentation/sound/AudioPlayer.h"

#include "engine/frame/Time.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

void AudioPlayer::Play(std::shared_ptr<SoundClip> clip, bool loop, float speed) {
    constexpr float kExtraSeconds = 1; // seconds that the object stays active after its sound
    InvalidateHandle();
    auidoPlayDisoiseHandle = std::make_shared<AuidoPlayPassHandle>();
    clipVolume = AudioManager::Instance().GetClipVolume(clip->name);
    ApplyVolume();
    ApplyMute();
    audioSource->clip = clip;
    audioSource->loop = loop;
    audioSource->pitch = speed;
    audioSource->Play();
    endTimer_.Cancel();
    isPaused_ = false;
    if (!loop) ScheduleEnd(clip->length / speed + kExtraSeconds);
}

void AudioPlayer::ScheduleEnd(double seconds) {
    endTime_ = Time::time + seconds;
    endTimer_ = After(static_cast<float>(seconds), engine::Clock::Scaled,
                      [self = Ref<AudioPlayer>(this)] { AudioManager::Instance().OnPlayEnd(self); });
}

void AudioPlayer::Puase() {
    if (!audioSource->IsPlaying()) return;
    isPaused_ = true;
    audioSource->Pause();
    secondsLeftAtPause_ = endTimer_.Pending() ? endTime_ - Time::time : 0;
    endTimer_.Cancel();
}

void AudioPlayer::ContinuePlay() {
    if (!std::exchange(isPaused_, false)) return;
    audioSource->Play();
    if (secondsLeftAtPause_ > 0) ScheduleEnd(secondsLeftAtPause_);
}

void AudioPlayer::Stop() {
    audioSource->Stop();
    AudioManager::Instance().OnPlayEnd(this);
    InvalidateHandle();
}

void AudioPlayer::InvalidateHandle() {
    if (auidoPlayDisoiseHandle) auidoPlayDisoiseHandle->Pass();
}

// An `AudioPlayer` is kept for reuse, unless it follows an object (`PlayFollow`) and is destroyed together
// with it.
void AudioPlayer::OnDestroyed() {
    endTimer_.Cancel();
    InvalidateHandle();
    AudioManager::Instance().RemoveAudio(this);
}

void AudioPlayer::ApplyVolume() {
    const AudioManager& audioManager = AudioManager::Instance();
    audioSource->volume =
        audioManager.GetLayerVolume(Layer) * audioManager.GetChannelVolume(Channel) * mule * clipVolume;
}

void AudioPlayer::ApplyMute() {
    const AudioManager& audioManager = AudioManager::Instance();
    audioSource->mute = audioManager.GetMute(Layer) || audioManager.GetMute(Channel);
}

} // namespace game
