#include "game/ui/widgets/Countdown.h"

#include <algorithm>
#include <utility>

#include "engine/scene/SceneObject.h"
#include "game/time/TimeUtil.h"

namespace game {

REGISTER_COMPONENT(Countdown)

void Countdown::Show(const Ref<Text>& text, int64_t unixSeconds, Deadline::By clock, Words words) {
    auto countdown = text->object->GetOrAdd<Countdown>();
    countdown->until_ = unixSeconds;
    countdown->clock_ = clock;
    countdown->words_ = std::move(words);
    countdown->shown_ = -1;
    countdown->OnUpdate(); // so that the text is right from the first frame
}

void Countdown::OnUpdate() {
    int64_t left = std::max<int64_t>(0, until_ - Deadline::Now(clock_));
    if (left == shown_) return;
    shown_ = left;
    Get<Text>()->text = words_ ? words_(left) : TimeUtil::GetRefreshTime(static_cast<double>(left));
}

} // namespace game
