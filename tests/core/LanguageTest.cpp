#include "game/core/LanguageController.h"

#include <gtest/gtest.h>

#include "tests/assets/Packed.h"
#include "tools/src/authoring/PackTexts.h"
#include "tools/src/shared/TemporaryFolder.h"

using namespace game;

namespace {

TEST(Languages, AFailedLoadKeepsTheOldTexts) {
    Packed package({{"Language/English.txt", R"([{"ID": "go", "text": "Go"}, {"ID": "go", "text": "Run"},
                                                 {"ID": "", "text": "nothing"}, {"ID": "stay", "text": "Stay"}])"},
                    {"Language/Chinese.txt", R"([{"ID": "go", "text": "走"}])"},
                    {"Language/Broken.txt", R"([{"ID": "go")"}});
    Assets::OpenBuiltIn(package.Folder());
    auto& controller = LanguageController::Instance();
    EXPECT_EQ(controller.GetContent("go"), "文本缺失go");
    int changeCount = 0;
    controller.onLanguageChanged.Add([&](const std::string&) { ++changeCount; });
    controller.ChangeLanguage("English");
    EXPECT_EQ(controller.GetContent(" go\n"), "Go"); // the first text of a key counts
    controller.ChangeLanguage("Broken");
    controller.ChangeLanguage("Missing");
    EXPECT_EQ(controller.GetContent("stay"), "Stay");
    EXPECT_EQ(controller.currentLanguage(), "English");
    EXPECT_EQ(changeCount, 1);
    controller.ChangeLanguage("Chinese");
    EXPECT_EQ(controller.GetContent("go"), "走");
    EXPECT_EQ(controller.GetContent("stay"), "文本缺失stay");
}

TEST(Languages, ThePackageToolFindsFaultyTranslations) {
    const std::pair<const char*, const char*> cases[] = {
        {"{0} gold won,赢得{0}金币,14,{0} gold", ""},
        {"{0} gold won,赢得金币,14,{0} gold", "Chinese: has other placeholders than the English text"},
        {"{0} gold won, ,14,{0} gold", "Chinese: empty"},
        {"{0} gold won,赢得{0} gold,14,{0} gold", "Chinese: has an English word or half-width punctuation"},
        {"{0} gold won,赢得{0}金币金币,14,{0} gold",
         "Chinese: as wide as 17 letters; the column \"longest\" allows 14"},
        {"{0} gold won,赢得{0}金币,14,", "English: the column \"arguments\" doesn't say what fills {0}"}};
    TemporaryFolder contentFolder;
    std::filesystem::create_directory(contentFolder.path + "/texts");
    for (const auto& [row, expectedFault] : cases) {
        std::ofstream(contentFolder.path + "/texts/texts.csv")
            << "key,English,Chinese,longest,arguments,where,note\nwon," << row << ",,\n";
        std::vector<TableFault> faults;
        PackTexts({contentFolder.path}, faults);
        EXPECT_EQ(faults.empty() ? "" : faults[0].message,
                  *expectedFault ? std::string("won ") + expectedFault : "")
            << row;
    }
}

} // namespace
