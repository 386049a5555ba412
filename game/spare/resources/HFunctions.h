// Updates the content folder to the server's list of files, or restores the content that came with the game.
// If anything fails, the old content stays unchanged.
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
    Event<> OnUpdateStart;    // only if there is something to download
    Event<float> OnUpdating;  // progress from 0 to 1
    Event<> OnUpdateComplete; // the new content is in place
    Event<const std::string&> OnUpdateFaild;

    // Both complete even if they fail. `OnUpdateFaild` tells why.
    AsyncLoadProcess UpdateResource();
    AsyncLoadProcess CheckExtractResource(); // restores the content that came with the game
    void OnDownloadSuccess(DownloadItem&) { ++hasDownloadCount; }

    // Progress of the last update.
    float TotalProgress = 0, downloadingProgress = 0; // of all files, and of the current one; 0 to 1
    int hasDownloadCount = 0, totalCount = 0;         // files that have arrived, and all to download
    bool isUpdateComplete = false;

  private:
    Routine UpdateContent(AsyncLoadProcess process);
    Routine QueueMissingFiles(std::string fileList, StagedFolder& stagedFolder, std::string& errorMessage);
    Routine DownloadMissingFiles(std::string& errorMessage);
    Routine ExtractContent(AsyncLoadProcess process);

    std::deque<std::shared_ptr<HotUpdate::Downloader>> downloadList;
    AsyncLoadProcess updateProcess_;
    RoutineHandle updateRoutine_;
};

} // namespace game
