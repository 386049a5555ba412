// Documents that the player finds in the chapters of the campaign, with a reward for each. The table
// `FileData` is still empty.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

struct FileData;

struct FileInfo {
    FileInfo(const FileData& row, bool isCollected);

    int chapterIndex, order, unLockStartCount, awardType;
    int64_t awardNum;
    std::string name, info, pic; // text keys, and a picture
    int id;
    bool collected;
    int CompareTo(const FileInfo& other) const { return (order > other.order) - (order < other.order); }
};

class FileController : public Singleton<FileController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);

    std::vector<std::vector<FileInfo>> fileDataArray; // by chapter, beginning with the first
    int currentSelectChapter = 0;                     // index in `fileDataArray`
    std::function<void(int)> onSelectChapter;
    std::function<void()> onSwitchFileState;
    std::function<void(const FileInfo&)> onCollectFileReward;
    const std::vector<FileInfo>& GetCurrentChapterFileList() const; // empty if the chapter has none
    void SelectChapter(int chapterIndex);
    static void InsertData(FileInfo& fileInfo); // marks the document as found and saves this
};

} // namespace game
