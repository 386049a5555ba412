// Preferences of the account that outlive a run.
#pragma once

#include "engine/services/Kept.h"
#include "game/core/Common.h"

namespace game {

// Stamps (see `OwnStamps`) of the uploads that the server hasn't confirmed: " 1766490000 1766490060".
inline const Kept<std::string> kUnconfirmedStamps{"CloudSaveSent"};

} // namespace game
