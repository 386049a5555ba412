#include "game/core/GameDebug.h"

#include "engine/base/Log.h"
#include "game/core/Common.h"

namespace game {

void GameDebug::Write(const std::string& line) {
    Log::Info(line);
}
void GameDebug::WriteError(const std::string& line) {
    Log::Error(line);
}

} // namespace game
