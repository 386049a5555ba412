#include "game/core/LanguageController.h"

#include <gtest/gtest.h>

#include "tests/assets/Packed.h"

using namespace game;

namespace {

TEST(Languages, AFailedLoadKeepsTheOldTexts) {
    Packed package({{"Language/English.txt", R"([{"ID": "go", "text": "Go"}, {"ID": "go", "text": "Run"},
                                                 {"ID": "", "text": "nothing"}, {"ID": "stay", "text": "Stay"}])"},
                    {"Language/Chinese.txt", R"([{"ID": "go", "text": "走"}])"},
                    {"Language/Broken.txt", R"([{"ID": "go")"}});
    Assets::OpenBuiltIn(package.Folder());
    auto& texts = LanguageController::Instance();
    EXPECT_EQ(texts.GetContent("go"), "文本缺失go");
    int changes = 0;
    texts.onLanguageChanged.Add([&](const std::string&) { ++changes; });
    texts.ChangeLanguage("English");
    EXPECT_EQ(texts.GetContent(" go\n"), "Go"); // the first text of a key counts
    texts.ChangeLanguage("Broken");
    texts.ChangeLanguage("Missing");
    EXPECT_EQ(texts.GetContent("stay"), "Stay");
    EXPECT_EQ(texts.currentLanguage(), "English");
    EXPECT_EQ(changes, 1);
    texts.ChangeLanguage("Chinese");
    EXPECT_EQ(texts.GetContent("go"), "走");
    EXPECT_EQ(texts.GetContent("stay"), "文本缺失stay");
}

} // namespace
