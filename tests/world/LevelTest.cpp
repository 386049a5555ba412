#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/player/CultivateSystem.h"
#include "game/world/ChapterController.h"
#include "tests/core/FreshDevice.h"

using namespace game;

namespace {

std::string FaultOf(const std::string& text) {
    std::string fault;
    return LevelInfo::Read(text, fault) ? "" : fault;
}

std::shared_ptr<LevelInfo> Read(const std::string& text) {
    std::string fault;
    auto level = LevelInfo::Read(text, fault);
    EXPECT_TRUE(level) << fault;
    return level;
}

TEST(Level, ReadsWhatIsThereAndKeepsTheRest) {
    auto level = Read(R"({"ID": 10001, "sceneName": 10001, "FleePointItems": [1], "nodeInfos": [{}, {
        "playerInfo": {"createPoint": "0_1_0", "EndDelay": 2.5, "nodeQueue": 48}, "unknown": {"nodeID": ["x", {}]},
        "aiInfo": {"aiItems": [{"ID": 128, "PathName": ["1280001"], "delayBron": 1.5, "delayBronMax": "2", "camp": 2,
                                "pointEvents": [[], [{"param": null}]], "NodeHandle": 3}]}}]})");
    EXPECT_EQ(level->ID, 10001u);
    EXPECT_EQ(level->sceneName, SceneName::Hunt);
    ASSERT_EQ(level->nodeInfos.size(), 2u);
    const NodeInfo &empty = level->nodeInfos[0], &node = level->nodeInfos[1];
    EXPECT_EQ(empty.windRangeMinValue, 50);
    EXPECT_EQ(empty.Magnification, "1");
    EXPECT_EQ(node.nodeID, 0);
    EXPECT_EQ(node.playerInfo.EndDelay, 2.5);
    EXPECT_EQ(static_cast<int>(node.playerInfo.nodeQueue), 48); // two steps added together
    const Level::AIItem& animal = node.aiInfo.aiItems.at(0);
    EXPECT_EQ(animal.PathName, Texts{"1280001"});
    EXPECT_EQ(animal.delayBron.text + "|" + animal.delayBronMax.text, "1.5|2");
    EXPECT_EQ(animal.campIndex, CampIndex::A);
    EXPECT_EQ(animal.pointEvents.at(1).at(0).audioName, 96);
    EXPECT_EQ(animal.NodeHandle, NodeHandle::Modify);
}

TEST(Level, OneWrongValueRefusesTheFileAndIsNamed) {
    const std::pair<const char*, const char*> wrong[] = {
        {R"({"nodeInfos": [{}, {"timeTick": 30}]})", "1: nodeInfos[1].timeTick: 30 (number)"},
        {"{\"ID\": 1,\n\"sceneName\": \"Hunt\"}", "2: sceneName: \"Hunt\" (string)"},
        {R"({"nodeInfos": [{"playerInfo": {"EndDelay": null}}]})",
         "1: nodeInfos[0].playerInfo.EndDelay: null (null)"},
        {R"({"nodeInfos": [{"nodeID": 1.5}]})", "1: nodeInfos[0].nodeID: 1.5"},
        {R"({"nodeInfos": [{"nodeID": 1e0}]})", "1: nodeInfos[0].nodeID: 1.0"},
        {R"({"nodeInfos": [{"nodeID": 18446744073709551615}]})",
         "1: nodeInfos[0].nodeID: 18446744073709551615"},
        {R"({"ID": -1})", "1: ID: -1"},
        {R"({"isKOTimeLine": 1})", "1: isKOTimeLine: 1"},
        {R"({"nodeInfos": {}})", "1: nodeInfos: {…} (object)"},
        {R"({"AtmosphereAiInfo": {"aiItems": [{"delayBron": []}]}})",
         "1: AtmosphereAiInfo.aiItems[0].delayBron"},
        {"[]", "1: the file"},
        {"null", "1: the file"},
        {"{\"ID\": 1,\n\n", "3: "}};
    for (const auto& [text, fault] : wrong)
        EXPECT_TRUE(FaultOf(text).starts_with(fault)) << text << "\n" << FaultOf(text);
}

TEST(Level, SunWithoutAKeyIsNotTheSunSwitchedOff) {
    auto sun = [](const std::string& node) {
        return Read("{\"nodeInfos\": [" + node + "]}")->nodeInfos[0].sunPos;
    };
    EXPECT_EQ(sun("{}"), NodeInfo::kSunOfScene);
    EXPECT_EQ(sun(R"({"sunPos": null})"), NodeInfo::kSunOfScene);
    EXPECT_EQ(sun(R"({"sunPos": ""})"), "");
}

TEST(Level, FleePointsAreBuiltOnce) {
    auto level = Read(R"({"PointItems": ["1_2_3", "4"]})");
    const auto& points = level->FleePointItems();
    ASSERT_EQ(points.size(), 2u);
    EXPECT_EQ(points[0].pos, Vector3(1, 2, 3));
    EXPECT_EQ(points[1].pos, Vector3(4, 0, 0));
    EXPECT_EQ(&level->FleePointItems(), &points);
    EXPECT_EQ(points.size(), 2u);
}

// A level that couldn't be read is read again when it is asked for again; one that could is kept.
TEST(Level, AMissionKeepsItsLevelOnceItIsSound) {
    FreshDevice device;
    device.Pack("Hunt/leveldata/10101.json", "text", R"({"ID": "10101"})");
    ASSERT_TRUE(device.Start());
    CultivateSystem::Instance().weaponSystem = std::make_unique<WeaponSystem>();
    ChapterController::Instance().Init({});
    Mission& mission = *ChapterController::Instance().FindMission(10101);

    engine::LogCapture log;
    EXPECT_FALSE(mission.levelData());
    EXPECT_TRUE(log.Has("Hunt/leveldata/10101.json:1: ID: \"10101\"")) << log.Text();
    EXPECT_FALSE(ChapterController::Instance().FindMission(10102)->levelData()); // there is no such file

    engine::Manifest list;
    engine::FromJson(engine::ReadFile(device.folder + "/packaged/manifest.json").value(), list);
    std::ofstream(device.folder + "/packaged/" + list.files.back().file) << R"({"ID": 10101})";
    engine::Assets::UnloadUnused();
    auto level = mission.levelData();
    ASSERT_TRUE(level);
    EXPECT_EQ(level->ID, 10101u);
    EXPECT_EQ(mission.levelData(), level);
}

} // namespace
