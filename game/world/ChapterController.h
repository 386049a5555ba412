// All chapters and their missions. Finds a mission by its ID and keeps track of what the player has selected.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"
#include "game/world/levels/Chapter.h"

namespace game {

class ChapterController : public Singleton<ChapterController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);

    std::vector<std::unique_ptr<Chapter>> chapters; // in the table's order
    // These five return null if there is no such chapter.
    Chapter* GetChapter(int id) const;
    Chapter* GetChapterByIndex(int index) const;
    Chapter* GetChapterByArrayIndex(int index) const;
    Chapter* GetNextChapter(const Chapter* chapter) const;
    Chapter* GetWeaponChpater(const WeaponInfo& weapon) const;
    Chapter* GetNearestChapter() const; // the last one that can be played
    // Returns null if there is no such mission.
    Mission* FindMission(int missionID) const;

    // Reads the level's file on every call; `Mission::levelData` caches it. Returns null
    // if the file is missing or faulty, which is logged, or if it must be downloaded first.
    std::shared_ptr<LevelInfo> GetLevelData(uint32_t levelID) const;

    // ---- The selected chapter; null until a window lets the player select one ----
    Chapter* currentChapter = nullptr;
    // These two return the selected chapter itself if there is no other in that direction.
    Chapter* GetNextChapter() const { return ChapterAtOffset(1); }
    Chapter* GetPreviousChapter() const { return ChapterAtOffset(-1); }
    void ResetCurrentChapter(); // if the chapter can't be played, selects the last one that can
    void SelectChapter(int chapterId, bool DontDispatch);
    void SelectNextChapter() { StepChapter(1); }
    void SelectPreviousChapter() { StepChapter(-1); }
    void SelectMode(ModeType type);
    void SelectMission(Mission* mission);
    void SelectNextMission(bool autoNextChapter) { StepMission(1, autoNextChapter); }
    void SelectPreviousMission(bool autoPreviousChapter) { StepMission(-1, autoPreviousChapter); }
    void OnChapterComplete();
    // Chapter windows ask these before they announce another chapter. There is none to announce.
    bool CanSelectNextChapter() const { return false; }
    bool IsLatestChapter() const { return false; }

    // Raised when a mission is completed for the first time. The list of missions that this unlocks is always
    // empty.
    Event<Mission*, const std::vector<Mission*>&> onMissionComplete;
    void OnMissionComplete(Mission* mission, const std::vector<Mission*>& unlockedMissions) {
        onMissionComplete.Raise(mission, unlockedMissions);
    }
    Event<Chapter*, PlayMode*, Mission*> onSelectMission;
    Event<Chapter*> onSelectChapter, onChapterComplete;
    Event<PlayMode*> onSelectPlayMode;

  private:
    int IndexOf(const Chapter* chapter) const; // -1 if it isn't in the list
    Chapter* ChapterAtOffset(int offset) const;
    void StepChapter(int step);
    void StepMission(int step, bool mayLeaveChapter);
    void RaiseMissionSelected() const;
    void DispatchSelectedMission() const;
    void DispatchSelectionEvents();
    void DispatchSelectedChapter();
};

} // namespace game
