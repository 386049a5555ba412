#include "game/spare/presentation/AudioLinsenerMgr.h"

#include <algorithm>

#include "engine/audio/SoundListener.h"

namespace game {

REGISTER_COMPONENT(AudioLinsenerMgr)

void AudioLinsenerMgr::SetListening(bool isListening) {
    object->GetOrAdd<SoundListener>()->SetEnabled(isListening);
}

void AudioLinsenerMgr::OnEnabled() {
    ListenerList.push_back(this);
    const bool hasPriority = !currentAudio || currentAudio->sortIndex < sortIndex;
    if (hasPriority && currentAudio) currentAudio->SetListening(false);
    if (hasPriority) currentAudio = this;
    SetListening(hasPriority);
}

void AudioLinsenerMgr::OnDisabled() {
    std::erase_if(ListenerList, [this](const auto& each) { return !each || each == this; });
    if (currentAudio != this) return;
    SetListening(false);
    const auto nextListener =
        std::ranges::max_element(ListenerList, {}, [](const auto& each) { return each->sortIndex; });
    currentAudio = nextListener == ListenerList.end() ? nullptr : *nextListener;
    if (currentAudio) currentAudio->SetListening(true);
}

} // namespace game
