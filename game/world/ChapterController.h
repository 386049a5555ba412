// All chapters with their missions: where the game finds a mission by its number.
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

    std::vector<std::unique_ptr<Chapter>> chapters; // in the order of the table
    Chapter* GetChapter(int id) const; // this one and the next four: none when there is no such chapter
    Chapter* GetChapterByIndex(int index) const;
    Chapter* GetChapterByArrayIndex(int index) const;
    Chapter* GetNextChapter(const Chapter* chapter) const;
    Chapter* GetWeaponChpater(const WeaponInfo& weapon) const;
    Chapter* GetNearestChapter() const; // the furthest that can be played
    Mission* FindMission(int missionID) const;

    // Reads the file anew each time; `Mission::levelData` keeps it. None, with a log line, when it is missing
    // or faulty.
    std::shared_ptr<LevelInfo> GetLevelData(uint32_t levelID) const;

    // ---- The one that is chosen: none until a window lets the player choose ----
    Chapter* currentChapter = nullptr;
    Chapter* GetNextChapter() const { return Beside(1); } // the chosen one itself when it is the last
    Chapter* GetPreviousChapter() const { return Beside(-1); }
    void ResetCurrentChapter(); // leaves a chapter that can't be played
    void SelectChapter(int chapterId, bool DontDispatch);
    void SelectNextChapter() { StepChapter(1); }
    void SelectPreviousChapter() { StepChapter(-1); }
    void SelectMode(ModeType type);
    void SelectMission(Mission* mission);
    void SelectNextMission(bool autoNextChapter) { StepMission(1, autoNextChapter); }
    void SelectPreviousMission(bool autoPreviousChapter) { StepMission(-1, autoPreviousChapter); }
    void OnChapterComplete();
    // What chapter windows ask before they announce another chapter: there is none to announce.
    bool CanSelectNextChapter() const { return false; }
    bool IsLatestChapter() const { return false; }

    // For the first time; with the missions that it unlocks.
    engine::Event<Mission*, const std::vector<Mission*>&> onMissionComplete;
    void OnMissionComplete(Mission* mission, const std::vector<Mission*>& next) {
        onMissionComplete.Raise(mission, next);
    }
    engine::Event<Chapter*, PlayMode*, Mission*> onSelectMission;
    engine::Event<Chapter*> onSelectChapter, onChapterComplete;
    engine::Event<PlayMode*> onSelectPlayMode;

  private:
    int PlaceOf(const Chapter* chapter) const; // -1: nowhere
    Chapter* Beside(int by) const;
    void StepChapter(int by);
    void StepMission(int by, bool overChapters);
    void TellMission() const;
    void DispatchMission() const;
    void DispatchSelection();
    void TellChapter();
};

} // namespace game
