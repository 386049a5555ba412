#include "game/spare/presentation/AudioLinsenerMgr.h"

#include <algorithm>

#include "engine/audio/SoundListener.h"

namespace game {

REGISTER_COMPONENT(AudioLinsenerMgr)

void AudioLinsenerMgr::SetListening(bool on) {
    object->GetOrAdd<SoundListener>()->SetEnabled(on);
}

void AudioLinsenerMgr::OnEnabled() {
    ListenerList.push_back(this);
    const bool isHeard = !currentAudio || currentAudio->sortIndex < sortIndex;
    if (isHeard && currentAudio) currentAudio->SetListening(false);
    if (isHeard) currentAudio = this;
    SetListening(isHeard);
}

void AudioLinsenerMgr::OnDisabled() {
    std::erase_if(ListenerList, [this](const auto& each) { return !each || each == this; });
    if (currentAudio != this) return;
    SetListening(false);
    const auto next =
        std::ranges::max_element(ListenerList, {}, [](const auto& each) { return each->sortIndex; });
    currentAudio = next == ListenerList.end() ? nullptr : *next;
    if (currentAudio) currentAudio->SetListening(true);
}

} // namespace game
