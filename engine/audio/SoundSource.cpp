#include "engine/audio/SoundSource.h"

#include <algorithm>

#include "engine/audio/Sounds.h"

namespace engine {

void SoundSource::Play() {
    if (!clip || !ActiveAndEnabled()) return;
    bool isResuming = isPaused_ && mainVoice_.clip == clip;
    // Keeps a position that was set before the start. A sound that is already playing starts over.
    if (!isResuming)
        mainVoice_ = {.clip = clip, .secondsIntoClip = isStarted_ ? 0 : mainVoice_.secondsIntoClip};
    isStarted_ = true;
    isPaused_ = false;
    Sounds::Current().Join(*this);
}

void SoundSource::Pause() {
    if (isStarted_) isPaused_ = true;
}

void SoundSource::Stop() {
    mainVoice_ = {};
    isStarted_ = isPaused_ = false;
}

void SoundSource::PlayOneShot(std::shared_ptr<SoundClip> oneShot, float loudness) {
    if (!oneShot || !ActiveAndEnabled()) return;
    oneShots_.push_back({.clip = std::move(oneShot), .loudness = loudness});
    Sounds::Current().Join(*this);
}

float SoundSource::Seconds() const {
    return static_cast<float>(mainVoice_.secondsIntoClip);
}

void SoundSource::SetSeconds(float seconds) {
    const auto& currentClip = mainVoice_.clip ? mainVoice_.clip : clip;
    mainVoice_.secondsIntoClip = std::clamp(seconds, 0.0f, currentClip ? currentClip->length : seconds);
    mainVoice_.id = 0; // restarts the sound at the new position
}

void SoundSource::OnEnabled() {
    if (playOnEnabled) Play();
}

void SoundSource::OnDisabled() {
    Stop();
    oneShots_.clear();
}

REGISTER_COMPONENT(SoundSource)

} // namespace engine
