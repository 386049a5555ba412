// The player's progress through the chapters.
#pragma once

#include <algorithm>

#include "game/world/ChapterController.h"

namespace game::Chapters {

inline bool IsComplete(const Chapter& chapter) { // whether all missions of its main mode are complete
    const PlayMode* main = chapter.GetMode(ModeType::Main);
    return main && !main->missionList.empty() &&
           std::ranges::all_of(main->missionList, [](const auto& mission) {
               return mission->station == MissionStation::Complete;
           });
}
inline int GetPassChapterNum() {
    return static_cast<int>(std::ranges::count_if(ChapterController::Instance().chapters,
                                                  [](const auto& chapter) { return IsComplete(*chapter); }));
}
inline bool IsFristChapter() { // whether the current chapter is the first
    const auto& all = ChapterController::Instance().chapters;
    const Chapter* chosen = ChapterController::Instance().currentChapter;
    return chosen && !all.empty() && all.front().get() == chosen;
}

} // namespace game::Chapters
