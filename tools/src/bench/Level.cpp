#include "engine/base/Files.h"
#include "engine/reflect/Json.h"
#include "game/data/levels/LevelInfo.h"
#include "tools/src/bench/Figure.h"

#include <nlohmann/json.hpp>

// Returns a level whose rounds are repeated until its file is far longer than those of the game (1 KB).
static std::string LongLevelText() {
    auto level = engine::ParseJson(engine::ReadFile("build/package/Hunt/leveldata/10101.json").value());
    const engine::Json rounds = level["nodeInfos"];
    while (level.dump(1).size() < 60'000)
        for (const auto& round : rounds) level["nodeInfos"].push_back(round);
    return level.dump(1);
}

FIGURE("reading a level file of 60 KB", 3) {
    const std::string text = LongLevelText();
    std::string error;
    for (auto _ : state)
        if (!game::LevelInfo::Read(text, error)) state.SkipWithError(error.c_str());
}
