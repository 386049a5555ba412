// Ticks and vibrates while a zoom slider moves. The hunt's rifle has no slider: it zooms by itself.
#pragma once

#include "engine/frame/Timers.h"
#include "game/presentation/sound/AudioPlayer.h"

namespace game {

class ZoomTick {
  public:
    void SliderChangeGenerateVibration(float value); // `value` is from 0 to 1; ticks every 0.05

  private:
    int lastPoint = 0;          // the value at the last tick, in steps of 0.05
    Ref<AudioPlayer> audioPlay; // plays the last tick
    Cancellable ignoreVibrate;  // pending for a moment after each vibration, and suppresses others
};

} // namespace game
