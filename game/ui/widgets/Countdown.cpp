#include "game/ui/widgets/Countdown.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "game/time/TimeUtil.h"

namespace game {

REGISTER_COMPONENT(Countdown)

void Countdown::Show(const Ref<Text>& text, int64_t unixSeconds, Deadline::By clock, const std::string& key) {
    auto own = text->object->GetOrAdd<Countdown>();
    own->until_ = unixSeconds;
    own->clock_ = clock;
    own->key_ = key;
    own->shown_ = -1;
    own->OnUpdate(); // the first frame shows it already
}

void Countdown::OnUpdate() {
    int64_t left = std::max<int64_t>(0, until_ - Deadline::Now(clock_));
    if (left == shown_) return;
    shown_ = left;
    auto seconds = static_cast<double>(left);
    Get<Text>()->text =
        key_.empty() ? TimeUtil::GetRefreshTime(seconds) : TimeUtil::ToTimeFormat(seconds, key_);
}

} // namespace game
