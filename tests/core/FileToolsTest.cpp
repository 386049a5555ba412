#include "game/core/FileTools.h"

#include <filesystem>

#include <gtest/gtest.h>
#include <unistd.h>

using namespace game;

namespace {

struct FileToolsTest : testing::Test {
    const std::string folder =
        std::filesystem::temp_directory_path() / ("file-tools" + std::to_string(getpid())) / "below";
    const std::string file = folder + "/list.txt";

    FileToolsTest() { GameUtil::CreateDic(folder); }
    ~FileToolsTest() override { std::filesystem::remove_all(std::filesystem::path(folder).parent_path()); }
};

TEST_F(FileToolsTest, WritingAppendsToTheFile) {
    EXPECT_EQ(GameUtil::GetFileLength(file), 0);
    EXPECT_TRUE(GameUtil::WriteFile(file, "message too long", 8));
    EXPECT_TRUE(GameUtil::WriteFile(file, "digest", 6));
    EXPECT_EQ(GameUtil::ReadFileString(file), "message digest");
    EXPECT_EQ(GameUtil::GetFileLength(file), 14);
    EXPECT_EQ(GameUtil::GetFileMD5(file), "F96B697D7CB7938D525A2F31AAF161D0");
    GameUtil::WriteFile(file, "\r\n\nlast\n", 8);
    EXPECT_EQ(GameUtil::ReadFileStrings(file), (std::vector<std::string>{"message digest", "", "last"}));
}

TEST_F(FileToolsTest, MissingAndUnreadableFilesAreDistinguished) {
    EXPECT_FALSE(GameUtil::ExistsFile(file));
    EXPECT_FALSE(GameUtil::ExistsFile(folder));
    EXPECT_TRUE(GameUtil::ExistsDic(folder));
    EXPECT_THROW(GameUtil::ReadFileBytes(file), std::system_error);
    EXPECT_THROW(GameUtil::GetFileMD5(file), std::system_error);
    EXPECT_THROW(GameUtil::WriteFile(file + "/below", "text", 4), std::system_error);
    EXPECT_NO_THROW(GameUtil::DeleteFile(file));
    EXPECT_THROW(GameUtil::DeleteFile(folder), std::system_error);
    EXPECT_FALSE(GameUtil::WriteFile("/dev/full", "text", 4)); // fails like a full disk
}

} // namespace
