#include <gtest/gtest.h>

#include "game/data/levels/LevelInfo.h"
#include "game/resources/HUtils.h"
#include "tests/data/Profile.h"

using namespace game;

namespace {

struct Medal {
    std::string name;
    int32_t points = 0;
    REFLECT(Medal, void, name, points)
};

void OpenBuiltInTexts(const std::string& folder, const std::map<std::string, std::string>& texts) {
    Manifest manifest;
    for (const auto& [location, text] : texts) {
        std::string name = "text" + std::to_string(manifest.files.size());
        std::ofstream(folder + "/" + name) << text;
        manifest.files.push_back({location + ".json", "text", name, "", "", 1, {}});
    }
    std::ofstream(folder + "/manifest.json") << ToJsonText(manifest);
    Assets::OpenBuiltIn(folder);
}

} // namespace

TEST(OlderData, LevelsAreReadFromTheGameOrFromDownloads) {
    Profile profile;
    profile.Begin();
    OpenBuiltInTexts(profile.folder,
                     {{"Chapter1/leveldata/leveldata1/10150", R"({"ID": 10150, "title": "built in"})"},
                      {"Config/Medals", R"([{"name": "gold", "points": 3}])"}});
    std::string chapterFolder = HUtils::DataPathWithPlatform() + "leveldata/leveldata3";
    std::filesystem::create_directories(chapterFolder);
    std::ofstream(chapterFolder + "/10305.json") << R"({"ID": 10305, "title": "downloaded"})";

    DataMgr& manager = DataMgr::Instance();
    ASSERT_TRUE(manager.GetLevelInfo(10150));
    EXPECT_EQ(manager.GetLevelInfo(10150)->title, "built in");
    ASSERT_TRUE(manager.GetLevelInfo(10305));
    std::filesystem::remove_all(chapterFolder);
    EXPECT_EQ(manager.GetLevelInfo(10305)->title, "downloaded") << "a level is only read once";
    EXPECT_FALSE(manager.GetLevelInfo(10099));

    manager.InitJsonData<Medal>("Medals");
    EXPECT_EQ(manager.GetDataArray<Medal>(true)->at(0).points, 3);
    EXPECT_FALSE(manager.GetDataArray<Medal>(false));
}
