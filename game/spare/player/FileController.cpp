#include "game/spare/player/FileController.h"

#include <algorithm>
#include <utility>

#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/data/player/ProfileTables.h"

namespace game {

FileInfo::FileInfo(const FileData& row, bool isCollected)
    : chapterIndex(row.chapter), order(row.order), unLockStartCount(row.unLock), awardType(row.awardType),
      awardNum(row.awardNum), name(row.name), info(row.info), pic(row.pic), id(row.ID),
      collected(isCollected) {}

AsyncLoadProcess FileController::Init(AsyncLoadProcess process) {
    constexpr int kChapterCount = 6;
    process.Reset();
    fileDataArray.clear();
    for (const auto& row : Table<FileData>().tableList()) {
        if (row->chapter > kChapterCount) break; // the table is sorted by chapter
        if (row->chapter < 1) continue;
        const auto chapter = static_cast<size_t>(row->chapter);
        if (fileDataArray.size() < chapter) fileDataArray.resize(chapter);
        const bool isCollected = Table<PlayerFileData>().Where([&](const PlayerFileData& playerFile) {
            return playerFile.fileID == row->ID;
        }) != nullptr;
        fileDataArray[chapter - 1].emplace_back(*row, isCollected);
    }
    for (auto& files : fileDataArray) std::ranges::stable_sort(files, {}, &FileInfo::order);
    process.SetComplete();
    return process;
}

const std::vector<FileInfo>& FileController::GetCurrentChapterFileList() const {
    static const std::vector<FileInfo> kNoFiles;
    const auto chapter = static_cast<size_t>(currentSelectChapter);
    return chapter < fileDataArray.size() ? fileDataArray[chapter] : kNoFiles;
}

void FileController::SelectChapter(int chapterIndex) {
    currentSelectChapter = chapterIndex;
    if (onSelectChapter) onSelectChapter(chapterIndex);
}

void FileController::InsertData(FileInfo& fileInfo) {
    if (std::exchange(fileInfo.collected, true)) return;
    PlayerFileData newRow;
    newRow.fileID = fileInfo.id;
    Table<PlayerFileData>().Insert(newRow);
}

} // namespace game
