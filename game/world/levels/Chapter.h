// A chapter with its ways of playing, and the missions of each.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "game/data/config/WorldTables.h"
#include "game/world/levels/PlayMode.h"

namespace engine {
class AssetDownload;
}

namespace game {

class WeaponInfo;

class Chapter {
  public:
    Chapter(const ChapterData& row, bool isMade);

    const int chapterID;
    const std::string chapterName; // a language key
    const int index;               // 1 for the first
    const int k2, pg, levelBreak;
    const bool made; // it can be played
    const bool BloodyBattleLock, MultipleHitsBattleLock, SneakINBattleLock, rewardBattleLock,
        PrecisionKillLock;
    const std::vector<WeaponInfo*> missionWeapon; // what this chapter unlocks

    std::vector<std::unique_ptr<PlayMode>> modeList; // in the order in which the missions name them
    PlayMode* GetMode(ModeType type) const;          // none when the chapter lacks it
    PlayMode* currentMode = nullptr;
    PlayMode* SelectPlayMode(ModeType type) { return currentMode = GetMode(type); }
    bool MissionUnlock(ModeType type) const;               // its first mission can be played
    void RefMissionData(std::unique_ptr<Mission> mission); // in place of the main line's one of that number

    void InitPlayerData(const std::vector<std::shared_ptr<PlayerProgressData>>& progress);
    void InitCurrentMission();

    bool IsUnLock() const { return made; }
    bool IsMade() const { return made; }
    // Nothing in a chapter calls for attention with a red dot.
    bool HaveRedTip() const { return false; }
    bool HaveNextRedTip() const { return false; }
    bool HavePreRedTip() const { return false; }
    bool ChaperNeedTip(const Chapter&) const { return false; }
    bool CheckNeedDownload(); // begins to fetch what is missing; true until all is there

    static bool IsLockMode(const ChapterData& row, ModeType mode); // none of the chapter's two rewards

  private:
    std::shared_ptr<engine::AssetDownload> resourceDownloaderOperation;
};

} // namespace game
