#include "game/progression/codes/CDKeySystem.h"

#include "game/core/StillToCome.h"

namespace game {

void CDKeySystem::ExchangeCDKey(const std::string&, std::function<void(const std::vector<CDKAward>&)>) { StillToCome(); }

} // namespace game
