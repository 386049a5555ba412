// What a zoom slider tells ear and hand as it moves. The hunt's rifle has no slider: it zooms by itself.
#pragma once

#include "engine/frame/Timers.h"
#include "game/presentation/sound/AudioPlayer.h"

namespace game {

class ZoomTick {
  public:
    void SliderChangeGenerateVibration(float value); // 0 to 1; a tick for each twentieth

  private:
    int lastPoint = 0;
    Ref<AudioPlayer> audioPlay;        // the last tick
    engine::Cancellable ignoreVibrate; // runs for a moment after each
};

} // namespace game
