#include "game/ui/screen/ScreenOrientationListener.h"

#include "game/core/EventCenter.h"
#include "game/ui/WindowEvents.h"

namespace game {

void ScreenOrientationListener::CheckScreenOrientation() {
    ScreenOrientation now = Screen::Orientation();
    if (now == last_ || (now != ScreenOrientation::Landscape && now != ScreenOrientation::LandscapeRight))
        return;
    last_ = now;
    EventCenter::Dispatch(ConstKey::Event_ScreenOrientationChange, now);
}

} // namespace game
