#include "game/ui/screen/ScreenOrientationListener.h"

#include "game/core/EventCenter.h"
#include "game/ui/WindowEvents.h"

namespace game {

void ScreenOrientationListener::CheckScreenOrientation() {
    ScreenOrientation orientation = Screen::Orientation();
    if (orientation == lastOrientation_ ||
        (orientation != ScreenOrientation::Landscape && orientation != ScreenOrientation::LandscapeRight))
        return;
    lastOrientation_ = orientation;
    EventCenter::Dispatch(ConstKey::Event_ScreenOrientationChange, orientation);
}

} // namespace game
