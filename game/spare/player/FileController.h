// Documents that are found chapter by chapter, each with a reward. No ground holds any yet.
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
    std::string name, info, pic; // keys of texts, and a picture
    int id;
    bool collected;
    int CompareTo(const FileInfo& other) const { return (order > other.order) - (order < other.order); }
};

class FileController : public Singleton<FileController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);

    std::vector<std::vector<FileInfo>> fileDataArray; // the first chapter's first
    int currentSelectChapter = 0;                     // its place there
    std::function<void(int)> onSelectChapter;
    std::function<void()> onSwitchFileState;
    std::function<void(const FileInfo&)> onCollectFileReward;
    const std::vector<FileInfo>& GetCurrentChapterFileList() const; // empty for a chapter without any
    void SelectChapter(int index);
    static void InsertData(FileInfo& fileInfo); // the player has found it: kept once
};

} // namespace game
