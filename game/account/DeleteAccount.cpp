#include "game/account/DeleteAccount.h"

#include "game/core/StillToCome.h"

namespace game {

void DeleteAccount() { StillToCome(); }

} // namespace game
