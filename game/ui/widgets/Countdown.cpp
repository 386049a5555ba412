#include "game/ui/widgets/Countdown.h"

#include <algorithm>
#include <utility>

#include "engine/scene/SceneObject.h"
#include "game/time/TimeUtil.h"

namespace game {

REGISTER_COMPONENT(Countdown)

void Countdown::Show(const Ref<Text>& text, int64_t unixSeconds, Deadline::By clock, TextFunction toText) {
    auto countdown = text->object->GetOrAdd<Countdown>();
    countdown->endTime_ = unixSeconds;
    countdown->clock_ = clock;
    countdown->toText_ = std::move(toText);
    countdown->shownSeconds_ = -1;
    countdown->OnUpdate(); // so that the text is right from the first frame
}

void Countdown::OnUpdate() {
    int64_t secondsLeft = std::max<int64_t>(0, endTime_ - Deadline::Now(clock_));
    if (secondsLeft == shownSeconds_) return;
    shownSeconds_ = secondsLeft;
    Get<Text>()->text =
        toText_ ? toText_(secondsLeft) : TimeUtil::GetRefreshTime(static_cast<double>(secondsLeft));
}

} // namespace game
