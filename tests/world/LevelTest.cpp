#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/world/ChapterController.h"
#include "tests/start/FreshDevice.h"
#include "tools/src/authoring/LevelCheck.h"

using namespace game;

namespace {

std::string ErrorOf(const std::string& text) {
    std::string error;
    return LevelInfo::Read(text, error) ? "" : error;
}

std::shared_ptr<LevelInfo> ReadLevel(const std::string& text) {
    std::string error;
    auto level = LevelInfo::Read(text, error);
    EXPECT_TRUE(level) << error;
    return level;
}

TEST(Level, ReadsKnownValuesAndKeepsDefaultsForTheRest) {
    auto level = ReadLevel(R"({"ID": 10001, "sceneName": 10001, "FleePointItems": [1], "nodeInfos": [{}, {
        "playerInfo": {"createPoint": "0_1_0", "EndDelay": 2.5, "nodeQueue": 48}, "unknown": {"nodeID": ["x", {}]},
        "aiInfo": {"aiItems": [{"ID": 128, "PathName": ["1280001"], "delayBron": 1.5, "delayBronMax": "2", "camp": 2,
                                "pointEvents": [[], [{"param": null}]], "NodeHandle": 3}]}}]})");
    EXPECT_EQ(level->ID, 10001u);
    EXPECT_EQ(level->sceneName, SceneName::Hunt);
    ASSERT_EQ(level->nodeInfos.size(), 2u);
    const NodeInfo &emptyNode = level->nodeInfos[0], &node = level->nodeInfos[1];
    EXPECT_EQ(emptyNode.windRangeMinValue, 50);
    EXPECT_EQ(emptyNode.Magnification, "1");
    EXPECT_EQ(node.nodeID, 0);
    EXPECT_EQ(node.playerInfo.EndDelay, 2.5);
    EXPECT_EQ(static_cast<int>(node.playerInfo.nodeQueue), 48); // two flags combined
    const GameData::AIItem& animal = node.aiInfo.aiItems.at(0);
    EXPECT_EQ(animal.PathName, Texts{"1280001"});
    EXPECT_EQ(animal.delayBron.text + "|" + animal.delayBronMax.text, "1.5|2");
    EXPECT_EQ(animal.campIndex, CampIndex::A);
    EXPECT_EQ(animal.pointEvents.at(1).at(0).audioName, 96);
    EXPECT_EQ(animal.NodeHandle, NodeHandle::Modify);
}

TEST(Level, AFileWithAWrongValueIsRefusedWithItsPlace) {
    const std::pair<const char*, const char*> invalidLevels[] = {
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
    for (const auto& [text, expectedError] : invalidLevels)
        EXPECT_TRUE(ErrorOf(text).starts_with(expectedError)) << text << "\n" << ErrorOf(text);
}

TEST(Level, AMissingSunIsDifferentFromASunThatIsOff) {
    auto sunPosition = [](const std::string& node) {
        return ReadLevel("{\"nodeInfos\": [" + node + "]}")->nodeInfos[0].sunPos;
    };
    EXPECT_EQ(sunPosition("{}"), NodeInfo::kSunOfScene);
    EXPECT_EQ(sunPosition(R"({"sunPos": null})"), NodeInfo::kSunOfScene);
    EXPECT_EQ(sunPosition(R"({"sunPos": ""})"), "");
}

TEST(Level, FleePointsAreBuiltOnce) {
    auto level = ReadLevel(R"({"PointItems": ["1_2_3", "4"]})");
    const auto& points = level->FleePointItems();
    ASSERT_EQ(points.size(), 2u);
    EXPECT_EQ(points[0].pos, Vector3(1, 2, 3));
    EXPECT_EQ(points[1].pos, Vector3(4, 0, 0));
    EXPECT_EQ(&level->FleePointItems(), &points);
    EXPECT_EQ(points.size(), 2u);
}

// If a level can't be read, the next call tries again. A level that was read is kept.
TEST(Level, AMissionKeepsItsLevelOnceItIsValid) {
    FreshDevice device;
    device.Pack("Hunt/leveldata/10101.json", "text", R"({"ID": "10101"})");
    ASSERT_TRUE(device.Start());
    CultivateSystem::Instance().weaponSystem = std::make_unique<WeaponSystem>();
    ChapterController::Instance().Init({});
    Mission& mission = *ChapterController::Instance().FindMission(10101);

    LogCapture log;
    EXPECT_FALSE(mission.levelData());
    EXPECT_TRUE(log.Has("Hunt/leveldata/10101.json:1: ID: \"10101\"")) << log.Text();
    EXPECT_FALSE(ChapterController::Instance().FindMission(10102)->levelData()); // the file doesn't exist

    Manifest manifest;
    FromJson(ReadFile(device.folder + "/packaged/manifest.json").value(), manifest);
    std::ofstream(device.folder + "/packaged/" + manifest.files.back().file) << R"({"ID": 10101})";
    Assets::UnloadUnused();
    auto level = mission.levelData();
    ASSERT_TRUE(level);
    EXPECT_EQ(level->ID, 10101u);
    EXPECT_EQ(mission.levelData(), level);
}

// Checks the smallest valid level, then the same level with one error at a time.
TEST(Level, ThePackageToolFindsMissingReferences) {
    FreshDevice device;
    device.Pack("Animal/Wolf.json", "template", "{}");
    device.Pack("Scene/Hunt/Hunt.json", "template",
                R"({"children": [{"name": "BattleController", "children": [
        {"name": "HuntPreyTime", "children": [{"name": "1280001", "children": [{"name": "Move"}]},
            {"name": "1280002", "children": [{"name": "Move"}],
             "components": [{"type": "TimelinePlayer", "timeline": "Assets/HotRes/Scene/Hunt/Runs"}]}]}]}]})");
    device.Pack("Scene/Hunt/Runs.json", "data",
                R"({"type": "Timeline", "length": 40, "signals": [{"time": 30, "text": "128|1|Run"}]})");
    ASSERT_TRUE(device.Start());
    std::vector<TableFault> tableErrors;
    AuthoredTables tables({"content"}, tableErrors);

    const std::string level = R"({"ID": 10001, "sceneName": 10001, "nodeInfos": [{"nodeID": 0,
        "playerInfo": {"createPoint": "0_1.7_0", "createDir": "0_0_0", "horLimit": "-40_40", "verLimit": "-20_25"},
        "aiInfo": {"aiItems": [{"UID": 1, "ID": 128, "isSpecialModel": true, "specialModel": "128",
        "PathName": ["1280001"]}]}}]})";
    auto errorsAfterReplacing = [&](const std::string& oldText, const std::string& newText) {
        std::string text = level, errors;
        text.replace(text.find(oldText), oldText.size(), newText);
        for (const std::string& error : CheckLevel(10001, text, tables, *DataMgr::Instance().LevelTables))
            errors += error + "\n";
        return errors;
    };
    EXPECT_EQ(errorsAfterReplacing("", ""), "");
    const std::string animalPath = "nodeInfos[0].aiInfo.aiItems[0].", hunterPath = "nodeInfos[0].playerInfo.";
    const struct {
        const char *oldText, *newText;
        std::string expectedError;
    } cases[] = {
        {"\"ID\": 10001", "\"ID\": 10002", "1: ID: not the number in the file's name"},
        {"\"sceneName\": 10001", "\"sceneName\": 10003", "1: sceneName: there is no scene Hunt02_Winter"},
        {"\"nodeID\": 0", "\"nodeID\": 1", "1: nodeInfos[0].nodeID: 1, but it is node 0"},
        {"\"0_0_0\"", "\"0_0\"", "2: " + hunterPath + "createDir: needs three numbers"},
        {"-40_40", "-40_4O", "2: " + hunterPath + "horLimit: needs two numbers"},
        {"\"ID\": 128", "\"ID\": 129", "3: " + animalPath + "ID: no prey 129"},
        {"\"specialModel\": \"128\"", "\"specialModel\": \"128_123\"",
         "3: " + animalPath + "specialModel: there is no Animal/Deer"},
        {"\"specialModel\": \"128\"", "\"mark\": \"1\"",
         "3: " + animalPath + "specialModel: tbcarandspecialdata has no"},
        {"[\"1280001\"]", "[]", "4: " + animalPath + "PathName: needs a route"},
        {"[\"1280001\"]", "[\"1230001\"]", "4: " + animalPath + "PathName: the scene has no route"},
        {"[\"1280001\"]", "[\"1280001\", \"1230001\"]",
         "4: " + animalPath + "PathName: the scene has no route"},
        {"[\"1280001\"]", "[\"1280002\"]",
         "4: " + animalPath + "PathName: \"1280002\" ends at a Run after 40.0 s of a turn of 45"},
        {"\"UID\": 1", R"("UID": 1, "isDieSendEvent": true, "dieSendEventItems": [{"evenType": 2}])",
         "3: " + animalPath + "dieSendEventItems[0].evenType: the game has no event DOAction"},
        {"\"UID\": 1", "\"UID\": true", "3: " + animalPath + "UID: true (boolean)"}};
    for (const auto& [oldText, newText, expectedError] : cases) {
        std::string errors = errorsAfterReplacing(oldText, newText);
        EXPECT_TRUE(errors.starts_with(expectedError)) << errors << expectedError;
        EXPECT_EQ(std::count(errors.begin(), errors.end(), '\n'), 1) << errors;
    }
}

} // namespace
