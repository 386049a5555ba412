// Events that control sounds.
#pragma once

#include "game/core/GameEvent.h"

namespace game {

namespace ConstKey {

// True: a cutscene with its own sounds begins, so all scene sounds are muted. False: it has ended. Only the
// cutscenes of `campaign/` raise it.
inline constexpr EventName<bool> Event_BGMuteAudio{"Event_BGMuteAudio"};

} // namespace ConstKey
} // namespace game
