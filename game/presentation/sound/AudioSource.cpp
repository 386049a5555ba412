#include "game/presentation/sound/AudioSource.h"

#include "game/presentation/sound/AudioController.h"

namespace game {

REGISTER_COMPONENT(AudioSource)

void AudioSource::OnCreated() {
    static int sourceCount = 0;
    if (ID.empty()) ID = std::to_string(++sourceCount);
    AudioController& audioController = AudioController::Instance();
    audioController.onVolumeChanged.Add(this, &AudioSource::OnVolumeChanged);
    audioController.onStopTypeAudio.Add(this, &AudioSource::OnStopType);
    if (type == AudioType::Effect) volume = audioController.effectVolume();
    if (type == AudioType::Music) volume = audioController.musicVolume();
}

void AudioSource::OnVolumeChanged(AudioType changedType, float newVolume) {
    if (changedType == type) volume = newVolume;
}

void AudioSource::OnStopType(AudioType stoppedType) {
    if (stoppedType == type) Stop();
}

} // namespace game
