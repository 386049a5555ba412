// Tests reading and writing texts: configuration values, dates, packed archives.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/data/CompressTools.h"
#include "game/spare/core/Conversions.h"
#include "game/spare/core/ListTools.h"

using namespace game;

namespace {

TEST(Texts, CompressedTextsAreRestored) {
    for (std::string text : {std::string(), std::string("one\ntwo\r\n"), std::string("猎人 🦌 \"*#*\""),
                             std::string(300000, 'x')})
        EXPECT_EQ(CompressTools::DecompressString(CompressTools::CompressString(text)), text);
    std::string damagedText = CompressTools::CompressString("gold: 100");
    damagedText[20] = damagedText[20] == 'A' ? 'B' : 'A';
    for (std::string invalidText :
         {std::string("bm8gZ3ppcA=="), std::string("no Base64!"), std::string(), damagedText})
        EXPECT_THROW(CompressTools::DecompressString(invalidText), std::exception) << invalidText;
}

TEST(Texts, ConfigurationValuesAreReadLeniently) {
    EXPECT_EQ(Util::ToInt("12"), 12);
    EXPECT_EQ(Util::ToInt("abc"), 0);
    EXPECT_TRUE(Util::ToBool("true"));
    EXPECT_FALSE(Util::ToBool("1"));
    EXPECT_TRUE(Util::ToBool(2));
    EXPECT_EQ(Util::ToVector("1,2", ','), Vector4(1, 2, 0, 0));
    EXPECT_EQ(Util::ToVector("1,2,3,4,5", ','), Vector4(1, 2, 3, 4));
    EXPECT_EQ(Util::ToVector("", ','), Vector4(0));
    EXPECT_EQ(Util::ToColor("", ','), Color(1, 1, 1, 1));
    Matrix4 placement = Util::ToMatrix4x4("1,2,3|4,5,6|1,1,1", '|', ',');
    EXPECT_EQ(Util::ToPostion(placement), Vector3(1, 2, 3));
    EXPECT_EQ(Util::ToRotation(placement), Vector3(4, 5, 6));

    GameDebug::ActiveLog(true);
    LogCapture log;
    EXPECT_EQ(Util::ToFloat("1.5"), 1.5f);
    for (const char* invalidText : {"x", "nan", "1e999"})
        EXPECT_EQ(Util::ToFloat(invalidText), 0) << invalidText;
    EXPECT_EQ(log.Errors(), 3);
}

TEST(Texts, LargeNumbersAreShortened) {
    const std::pair<int64_t, const char*> kCases[] = {{-5, "-5"},
                                                      {999'999, "999999"},
                                                      {1'000'000, "1000K"},
                                                      {1'500'000'000, "1500M"},
                                                      {2'000'000'000'000, "2000B"},
                                                      {999'999'999, "999999K"}};
    for (auto [value, text] : kCases) EXPECT_EQ(Util::SpiteDot(value), text);
}

TEST(Texts, PlaceholdersAreFilledAndUnknownOnesStay) {
    EXPECT_EQ(FormatText("{0} of {1}, {0:D3}", 7, 12.5f), "7 of 12.5, 007");
    EXPECT_EQ(FormatText("{2} {x} {", 1), "{2} {x} {");
    EXPECT_EQ(FormatText("{0} {0:duck|ducks}, {1} {1:duck|ducks}", 1, 21), "1 duck, 21 ducks");
    EXPECT_EQ(FormatText("{0:D3}{}", -7), "-007{}");
}

TEST(Texts, TheLogIsSilentUntilSwitchedOn) {
    GameDebug::ActiveLog(false);
    LogCapture log;
    GameDebug::Log("hidden");
    GameDebug::LogError("hidden");
    GameDebug::ActiveLog(true);
    GameDebug::Log(1, "a", true);
    EXPECT_EQ(log.Text(), "1   a   True   \n");
}

TEST(Texts, ItemsAreMovedWithinAList) {
    std::vector<char> list{'a', 'b', 'c', 'd'};
    Util::Move(list, 'a', 2);
    EXPECT_EQ(list, (std::vector{'b', 'c', 'a', 'd'}));
    Util::Move(list, 'd', 0);
    EXPECT_EQ(list, (std::vector{'d', 'b', 'c', 'a'}));
    EXPECT_EQ(Util::Find(list, [](char each) { return each > 'x'; }), 0);
    Util::Clear(list);
    EXPECT_EQ(list, std::vector<char>(4));
    EXPECT_FALSE(Util::IsNullOrEmpty(list));
    EXPECT_TRUE(Util::IsNullOrEmpty(std::vector<std::shared_ptr<int>>(2)));
    std::map<std::string, int> prices{{"elk", 5}};
    EXPECT_THROW(Util::Add(prices, {"elk", 7}), std::invalid_argument);
}

TEST(Texts, DatesAreReadInAllFormats) {
    DateTime expected(2025, 1, 31, 14, 5, 6), time;
    for (const char* text : {"2025-01-31 14:05:06", "2025/1/31 14:05:06", "1/31/2025 2:05:06 PM",
                             "2025-01-31T14:05:06Z", "2025-01-31T16:05:06+02:00"}) {
        time = DateTime();
        EXPECT_TRUE(DateTime::Parse(text, time)) << text;
        EXPECT_EQ(time, expected) << text;
    }
    EXPECT_EQ(expected.ToString(), "2025-01-31 14:05:06");
    EXPECT_EQ(expected.ToGeneralText(), "1/31/2025 2:05:06 PM");
    EXPECT_EQ(DateTime().ToString(), "0001-01-01 00:00:00");
    for (const char* text : {"", "soon", "2025-02-30", "2025-01-31 25:00"})
        EXPECT_FALSE(DateTime::Parse(text, time)) << text;

    setenv("TZ", "Europe/Berlin", 1); // one hour ahead of UTC in winter, two in summer
    tzset();
    EXPECT_EQ(Util::ConvertUnixTimeToDateTime(1'735'689'600), DateTime(2025, 1, 1, 1));
    EXPECT_EQ(Util::ConvertUnixTimeToDateTime(1'751'328'000), DateTime(2025, 7, 1, 2));
    EXPECT_EQ(DateTime(2025, 7, 1, 2).LocalToUtc(), DateTime(2025, 7, 1));

    setenv("TZ", "CST5CDT,M3.2.0/0,M11.1.0/1", 1); // in Havana, summer begins at midnight: 0:00 becomes 1:00
    tzset();
    for (int day : {8, 9}) EXPECT_EQ(DateTime(2025, 3, day).LocalToUtc(), DateTime(2025, 3, day, 5)) << day;
    EXPECT_EQ(DateTime(2025, 3, 10).LocalToUtc(), DateTime(2025, 3, 10, 4));
}

} // namespace
