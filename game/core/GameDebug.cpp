#include "game/core/GameDebug.h"

#include "engine/base/Log.h"
#include "game/core/Common.h"

namespace game {

void GameDebug::WriteToLog(const std::string& line) {
    Log::Info(line);
}
void GameDebug::WriteErrorToLog(const std::string& line) {
    Log::Error(line);
}

} // namespace game
