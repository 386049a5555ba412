// A sound listener with a priority. Of all enabled ones, only the one with the greatest `sortIndex` is
// active; if several have the same, the first of them.
#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

class AudioLinsenerMgr : public Component {
  public:
    int32_t sortIndex = 0;
    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(AudioLinsenerMgr, Component, sortIndex)

  private:
    void SetListening(bool isListening);
    static inline std::vector<Ref<AudioLinsenerMgr>> ListenerList; // the enabled ones
    static inline Ref<AudioLinsenerMgr> currentAudio;              // the active one, or null
};

} // namespace game
