// The chapters of the campaign. There is none yet.
#pragma once

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class Chapter {
  public:
    int chapterID = 0;
};

class ChapterController : public Singleton<ChapterController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process) {
        process.SetComplete();
        return process;
    }
    Chapter* currentChapter = nullptr;
};

} // namespace game
