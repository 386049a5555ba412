// Brings the player's folder of content up to the server's list, or back to what came with the game. Either
// the whole new content takes its place, or the old one stays.
#pragma once

#include <deque>
#include <memory>
#include <string>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"
#include "game/resources/updates/DownloadItem.h"

namespace game {

class StagedFolder;

class HFunctions : public Singleton<HFunctions> {
  public:
    Event<> OnUpdateStart;    // there is something to fetch
    Event<float> OnUpdating;  // which part of it is there
    Event<> OnUpdateComplete; // the new content is in place
    Event<const std::string&> OnUpdateFaild;

    // Both steps complete, however it went.
    AsyncLoadProcess UpdateResource();
    AsyncLoadProcess CheckExtractResource();
    void OnDownloadSuccess(DownloadItem&) { ++hasDownloadCount; }

    // Of the last update.
    float TotalProgress = 0, downloadingProgress = 0;
    int hasDownloadCount = 0, totalCount = 0;
    bool isUpdateComplete = false;

  private:
    Routine Update(AsyncLoadProcess process);
    Routine TakeList(std::string list, StagedFolder& folder, std::string& fault);
    Routine FetchAll(std::string& fault);
    Routine Extract(AsyncLoadProcess process);

    std::deque<std::shared_ptr<HotUpdate::Downloader>> downloadList;
    AsyncLoadProcess process_;
    RoutineHandle updating_;
};

} // namespace game
