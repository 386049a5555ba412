// The documents that players collect, with tables that the test fills.
#include "game/data/config/GeneralTables.h"
#include "game/spare/player/FileController.h"
#include "tests/player/PlayerTest.h"

using namespace game;

TEST_F(PlayerTest, FilesAreListedByChapterAndOrder) {
    auto& rows = Table<FileData>().tableList();
    rows.clear();
    const std::pair<int, int> chaptersAndOrders[] = {{1, 2}, {1, 1}, {2, 1}, {7, 1}, {2, 2}};
    for (auto [chapter, order] : chaptersAndOrders) {
        auto row = std::make_shared<FileData>();
        row->ID = static_cast<int>(rows.size()) + 1;
        row->chapter = chapter;
        row->order = order;
        rows.push_back(row);
    }
    PlayerFileData collectedFile;
    collectedFile.fileID = 2;
    Table<PlayerFileData>().Insert(collectedFile);

    FileController& files = FileController::Instance();
    EXPECT_TRUE(files.Init({}).IsDone());
    ASSERT_EQ(files.fileDataArray.size(), 2u);
    EXPECT_EQ(files.fileDataArray[1].size(), 1u) << "a later chapter ends the list";
    ASSERT_EQ(files.GetCurrentChapterFileList().size(), 2u);
    EXPECT_EQ(files.GetCurrentChapterFileList()[0].id, 2);
    EXPECT_TRUE(files.GetCurrentChapterFileList()[0].collected);
    FileInfo& secondFile = files.fileDataArray[0][1];
    FileController::InsertData(secondFile);
    FileController::InsertData(secondFile);
    EXPECT_EQ(Table<PlayerFileData>().GetTableLength(), 2);
    files.SelectChapter(-1);
    EXPECT_TRUE(files.GetCurrentChapterFileList().empty());
}
