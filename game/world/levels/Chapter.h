// A chapter with its game modes and their missions.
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
    Chapter(const ChapterData& row, bool isPlayable);

    const int chapterID;
    const std::string chapterName; // a text key
    const int index;               // 1 for the first
    const int k2, pg, levelBreak;
    const bool made; // can be played; false for a chapter that is only announced
    const bool BloodyBattleLock, MultipleHitsBattleLock, SneakINBattleLock, rewardBattleLock,
        PrecisionKillLock;
    const std::vector<WeaponInfo*> missionWeapon; // the weapons that this chapter unlocks

    std::vector<std::unique_ptr<PlayMode>> modeList; // in the order of the missions' table
    PlayMode* GetMode(ModeType type) const;          // null if the chapter doesn't have it
    PlayMode* currentMode = nullptr;
    PlayMode* SelectPlayMode(ModeType type) { return currentMode = GetMode(type); }
    bool MissionUnlock(ModeType type) const;               // whether its first mission can be played
    void RefMissionData(std::unique_ptr<Mission> mission); // replaces the main mission with the same ID

    void InitPlayerData(const std::vector<std::shared_ptr<PlayerProgressData>>& progressRows);
    void InitCurrentMission();

    bool IsUnLock() const { return made; }
    bool IsMade() const { return made; }
    // Chapters never show a red dot.
    bool HaveRedTip() const { return false; }
    bool HaveNextRedTip() const { return false; }
    bool HavePreRedTip() const { return false; }
    bool ChaperNeedTip(const Chapter&) const { return false; }
    bool CheckNeedDownload(); // whether assets are missing; the first call starts their download

    // True unless `mode` is one of the chapter's two reward modes.
    static bool IsLockMode(const ChapterData& row, ModeType mode);

  private:
    std::shared_ptr<AssetDownload> resourceDownloaderOperation; // of the chapter's assets
};

} // namespace game
