#include "game/presentation/sound/AudioSource.h"

#include "game/presentation/sound/AudioController.h"

namespace game {

REGISTER_COMPONENT(AudioSource)

void AudioSource::OnCreated() {
    static int made = 0;
    if (ID.empty()) ID = std::to_string(++made);
    AudioController& sounds = AudioController::Instance();
    sounds.onVolumeChanged.Add(this, &AudioSource::OnVolumeChanged);
    sounds.onStopTypeAudio.Add(this, &AudioSource::OnStopType);
    if (type == AudioType::Effect) volume = sounds.effectVolume();
    if (type == AudioType::Music) volume = sounds.musicVolume();
}

void AudioSource::OnVolumeChanged(AudioType changed, float newVolume) {
    if (changed == type) volume = newVolume;
}

void AudioSource::OnStopType(AudioType stopped) {
    if (stopped == type) Stop();
}

} // namespace game
