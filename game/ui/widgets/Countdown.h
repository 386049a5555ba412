// A text that tells how long something still takes: 01:02:05, or in the words of a language text.
#pragma once

#include <string>

#include "engine/ui/Text.h"
#include "game/core/Common.h"
#include "game/time/Deadline.h"

namespace game {

class Countdown : public engine::Component {
  public:
    // On that text, instead of what it told before. `key` has places for days, hours, minutes and seconds.
    static void Show(const Ref<Text>& text, int64_t unixSeconds, Deadline::By clock = Deadline::By::Server,
                     const std::string& key = {});

    void OnUpdate() override;
    REFLECT(Countdown, engine::Component)

  private:
    int64_t until_ = 0, shown_ = -1;
    Deadline::By clock_{};
    std::string key_;
};

} // namespace game
