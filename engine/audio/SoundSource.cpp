#include "engine/audio/SoundSource.h"

#include <algorithm>

#include "engine/audio/Sounds.h"

namespace engine {

void SoundSource::Play() {
    if (!clip || !ActiveAndEnabled()) return;
    bool goesOn = paused_ && main_.clip == clip;
    // Keeps a position that was set before the start. A sound that is already playing starts over.
    if (!goesOn) main_ = {.clip = clip, .seconds = playing_ ? 0 : main_.seconds};
    playing_ = true;
    paused_ = false;
    Sounds::Current().Join(*this);
}

void SoundSource::Pause() {
    if (playing_) paused_ = true;
}

void SoundSource::Stop() {
    main_ = {};
    playing_ = paused_ = false;
}

void SoundSource::PlayOneShot(std::shared_ptr<SoundClip> shot, float loudness) {
    if (!shot || !ActiveAndEnabled()) return;
    shots_.push_back({.clip = std::move(shot), .loudness = loudness});
    Sounds::Current().Join(*this);
}

float SoundSource::Seconds() const {
    return static_cast<float>(main_.seconds);
}

void SoundSource::SetSeconds(float seconds) {
    const auto& sounding = main_.clip ? main_.clip : clip;
    main_.seconds = std::clamp(seconds, 0.0f, sounding ? sounding->length : seconds);
    main_.id = 0; // restarts the sound at the new position
}

void SoundSource::OnEnabled() {
    if (playOnEnabled) Play();
}

void SoundSource::OnDisabled() {
    Stop();
    shots_.clear();
}

REGISTER_COMPONENT(SoundSource)

} // namespace engine
