// The player's progress through the chapters.
#pragma once

#include <algorithm>

#include "game/world/ChapterController.h"

namespace game::Chapters {

inline bool IsComplete(const Chapter& chapter) { // whether all missions of its main mode are complete
    const PlayMode* mainMode = chapter.GetMode(ModeType::Main);
    return mainMode && !mainMode->missionList.empty() &&
           std::ranges::all_of(mainMode->missionList, [](const auto& mission) {
               return mission->station == MissionStation::Complete;
           });
}
inline int GetPassChapterNum() {
    return static_cast<int>(std::ranges::count_if(ChapterController::Instance().chapters,
                                                  [](const auto& chapter) { return IsComplete(*chapter); }));
}
inline bool IsFristChapter() { // whether the current chapter is the first
    const auto& chapters = ChapterController::Instance().chapters;
    const Chapter* currentChapter = ChapterController::Instance().currentChapter;
    return currentChapter && !chapters.empty() && chapters.front().get() == currentChapter;
}

} // namespace game::Chapters
