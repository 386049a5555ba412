// Shows a countdown in a text, as 01:02:05 or in the caller's own words.
//
//     Countdown::Show(TimeText, end, Deadline::By::Server, [](int64_t left) {
//         return TimeUtil::ToTimeFormat(left, left > 600 ? "hunt_187" : "hunt_223");
//     });
#pragma once

#include <functional>
#include <string>

#include "engine/ui/Text.h"
#include "game/core/Common.h"
#include "game/time/Deadline.h"

namespace game {

class Countdown : public Component {
  public:
    using TextFunction = std::function<std::string(int64_t secondsLeft)>;
    // Starts a countdown on `text` that ends at `unixSeconds`. Replaces an earlier one.
    static void Show(const Ref<Text>& text, int64_t unixSeconds, Deadline::By clock = Deadline::By::Server,
                     TextFunction toText = {});

    void OnUpdate() override;
    REFLECT(Countdown, Component)

  private:
    int64_t endTime_ = 0, shownSeconds_ = -1; // in Unix seconds; the seconds left in the text, -1 = none yet
    Deadline::By clock_{};
    TextFunction toText_;
};

} // namespace game
