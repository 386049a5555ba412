#include "game/core/GameDebug.h"

#include "engine/base/Log.h"

namespace game {

void GameDebug::Write(const std::string& line) {
    engine::Log::Info(line);
}
void GameDebug::WriteError(const std::string& line) {
    engine::Log::Error(line);
}

} // namespace game
