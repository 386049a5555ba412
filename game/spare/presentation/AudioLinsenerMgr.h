// Ears that know how important they are: of all that are there, those with the greatest `sortIndex` hear, and
// of equal ones those that came first.
#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

class AudioLinsenerMgr : public engine::Component {
  public:
    int32_t sortIndex = 0;
    void OnEnabled() override;
    void OnDisabled() override;

    REFLECT(AudioLinsenerMgr, Component, sortIndex)

  private:
    void Hear(bool on);
    static inline std::vector<Ref<AudioLinsenerMgr>> ListenerList;
    static inline Ref<AudioLinsenerMgr> currentAudio;
};

} // namespace game
