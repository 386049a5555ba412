#include <fstream>

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "game/data/generated/Tables.h"
#include "tests/data/Profile.h"

using namespace game;

TEST(Tables, HaveNoFaults) {
    Profile profile;
    for (const TableFault& fault : PackTables({"content"}, profile.folder + "/tables.db"))
        ADD_FAILURE() << fault.ToString();
}

TEST(Tables, FaultsNameFileAndLine) {
    Profile profile;
    std::string contentFolder = profile.folder + "/content";
    std::filesystem::create_directory(contentFolder);
    std::filesystem::copy("content/tables", contentFolder + "/tables",
                          std::filesystem::copy_options::recursive);
    for (const char* folder : {"texts", "levels", "package"})
        std::filesystem::create_directory_symlink(std::filesystem::absolute("content") / folder,
                                                  contentFolder + "/" + folder);
    auto firstFaultAfter = [&](const std::string& table, const std::string& oldText,
                               const std::string& newText) {
        std::string text = ReadFile("content/tables/" + table).value();
        text.replace(text.find(oldText), oldText.size(), newText);
        std::ofstream(contentFolder + "/tables/" + table) << text;
        auto faults = PackTables({contentFolder}, profile.folder + "/tables.db");
        std::filesystem::copy_file("content/tables/" + table, contentFolder + "/tables/" + table,
                                   std::filesystem::copy_options::overwrite_existing);
        // Without the path of the folder.
        return faults.empty() ? "none" : faults[0].ToString().substr(contentFolder.size() + 8);
    };
    EXPECT_EQ(firstFaultAfter("HuntingGround.csv", "120101_0.62", "120109_0.62"),
              "HuntingGround.csv:2: chestDrop: no chest 120109");
    EXPECT_EQ(firstFaultAfter("HuntingGround.csv", "0,60,90,", "0,60,150,"),
              "HuntingGround.csv:2: UnlockScore plus MaxScore must be the next ground's UnlockScore");
    EXPECT_EQ(firstFaultAfter("HuntingAi.csv", ",1802,", ",1502,"),
              "HuntingAi.csv:36: hunts on ground 4, which its AiScore doesn't open");
    EXPECT_EQ(firstFaultAfter("PurchaseItemData.csv", "2_1_1", "2_6_1"),
              "PurchaseItemData.csv:2: chest: none of type 2 and grade 6");
    EXPECT_EQ(firstFaultAfter("HuntingPath.csv", "1230001,3.8", "1230001,six"),
              "HuntingPath.csv:2: fovDefault can't be \"six\"");
    EXPECT_EQ(firstFaultAfter("Constant.csv", "0_5_20_30", "0_5_20"),
              "Constant.csv:14: value2 must be 4 numbers");
    EXPECT_EQ(firstFaultAfter("skill.csv", "ID,CD", "ID,cd"),
              "skill.csv:1: column cd is there twice, or the game doesn't read it");
    EXPECT_EQ(firstFaultAfter("HuntingPrey.csv", "ID,Mode,MaxScore", "ID,Mode,k2"),
              "HuntingPrey.csv:1: column MaxScore is missing, and " + contentFolder +
                  "/tables/defaults.csv has no default for it");
    EXPECT_EQ(firstFaultAfter("defaults.csv", "value\n", "value\nHuntingPrey,HP,,9\n"),
              "defaults.csv:2: no row uses this default: its table has the column, or no such ID");
    EXPECT_EQ(firstFaultAfter("skill.csv", "\n1,", "\n1,1,"), "skill.csv:2: 3 cells for 2 columns");
    EXPECT_EQ(firstFaultAfter("HunterTask.csv", "task_1101_name", "task_name"),
              "HunterTask.csv:2: TaskName: no text \"task_name\"");
}

TEST(Tables, GeneratedRowsCanBeWrittenAsText) {
    Config::CarAndSpecialData wolf;
    wolf.ID = 3;
    wolf.CarAndSpecialModel = "Wolf";
    wolf.CarAndSpecialModelColor = {"a1b2c3", "ffffff"};
    EXPECT_EQ(Config::RowText(TypeOf<Config::CarAndSpecialData>(), &wolf),
              "{ ID:3,CarAndSpecialModel:Wolf,CarAndSpecialModelName:,CarAndSpecialModelRoute:,"
              "CarAndSpecialModelColor:[a1b2c3,ffffff],}");
    EXPECT_EQ(Config::TypeId(TypeOf<Config::AIGoodsData>()), 1099769048);
    EXPECT_EQ(Config::TypeId(TypeOf<Config::CarData>()), -2077331074);
}

TEST(Tables, GeneratedTablesAreReadStrictly) {
    auto loadTables = [](const std::string& file, const std::string& text) {
        return Config::Tables([&](const std::string& name) {
            return nlohmann::ordered_json::parse(name == file ? text : "[]");
        });
    };
    const auto& table =
        loadTables("tbaigoodslistdata",
                   R"([{"ID": 5, "ModelType": "a"}, {"more": 1, "ModelType": "b", "ID": 2.9}])")
            .TbAIGoodsListData;
    EXPECT_EQ(table.DataList()[0]->ID, 5);
    EXPECT_EQ(table.Get(2).ModelType, "b");
    EXPECT_EQ(&table[2], table.GetOrDefault(2));
    EXPECT_EQ(table.GetOrDefault(3), nullptr);
    EXPECT_THROW(table.Get(3), std::out_of_range);

    const std::pair<std::string, std::string> invalidTables[] = {
        {"tbaigoodslistdata", R"([{"ID": "5", "ModelType": "a"}])"},
        {"tbaigoodslistdata", R"([{"ID": 5, "ModelType": null}])"},
        {"tbaigoodslistdata", R"([{"ID": 5}])"},
        {"tbaigoodslistdata", R"(["a"])"},
        {"tbaigoodslistdata", R"([{"ID": 5, "ModelType": "a"}, {"ID": 5, "ModelType": "b"}])"},
        {"tbchapterdata", R"([{"ID": 1, "Scene": "a", "Atmosphere": "dusk"}])"},
        {"tbchapterdata", R"([{"ID": 1, "Scene": "a", "Atmosphere": [3]}])"}};
    for (const auto& [file, text] : invalidTables) {
        try {
            loadTables(file, text);
            ADD_FAILURE() << text;
        } catch (const Config::TableError& error) {
            EXPECT_TRUE(std::string(error.what()).starts_with(file)) << error.what();
        }
    }
}
