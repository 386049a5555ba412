// Tests the conversion between values and texts.
#include "game/spare/core/Conversions.h"

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/ui/layout/SizeFitter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/data/player/ProfileTables.h"
#include "game/spare/core/Copies.h"

using namespace game;

namespace {

TEST(Conversions, ValuesBecomeTexts) {
    const std::pair<std::string, std::string> kCases[] = {
        {Conversions::SpiteDot(int32_t{-1'234'567}), "-1,234,567"},
        {Conversions::SpiteDot(int32_t{-999}), "-999"},
        {Conversions::SpiteDot(INT32_MIN), "-2,147,483,648"},
        {Conversions::GetLevelName(4), "IV"},
        {Conversions::GetLevelName(11), "11"},
        {GameUtil::ToStr("\x0A\xFF"), "0A-FF"},
        {GameUtil::ToBytes("élan"), "?lan"},
        {GameUtil::GetStr("a/b/c", '/', 2), "b/c"},
        {GameUtil::GetStr("a/b/c", '/', 7), "a/b/c"},
        {GameUtil::GetStr("a/b/c", '/', 0), ""},
        {Conversions::CutStringByte("猎人 Ida", 5), "猎人"}, // each of these characters counts as two
        {Conversions::CutStringByte("Ida", 4), "Ida"},
        {Conversions::FormatIconPath("elk", "UI/{0}.png"), "UI/elk.png"},
        {Conversions::GetPairJson({{"b", "1"}, {"a", "\"x\""}}), R"({"b":"1","a":"\"x\""})"},
        {Conversions::ToDataString(Color{1, 0.5f, 0, 1}, '_'), "1_0.5_0_1"},
        {Conversions::ToDatestring(kIdentity, ','), "0,0,0,1"},
    };
    for (const auto& [actual, expected] : kCases) EXPECT_EQ(actual, expected);
    EXPECT_THROW(Conversions::GetPairJson({{"a", "1"}, {"a", "2"}}), std::invalid_argument);
}

TEST(Conversions, WrittenValuesCanBeReadAgain) {
    const Matrix4 placement = Util::ToMatrix4x4("1,2,3|4,5,6|1,1,0.25", '|', ',');
    EXPECT_EQ(Util::ToMatrix4x4(Conversions::ToDataString(placement, '|', ','), '|', ','), placement);
    EXPECT_EQ(Conversions::ToLocalscale(placement), Vector3(1, 1, 0.25f));
    EXPECT_EQ(Conversions::ToQuaternion("0,0,0,1", ','), kIdentity);
    EXPECT_EQ(Conversions::ToQuaternion("", ','), kIdentity);
    EXPECT_EQ(Conversions::Vector3Parse("1,-2,3.5"), Vector3(1, -2, 3.5f));
    EXPECT_EQ(Conversions::ToDouble("0.1"), 0.1);
    EXPECT_EQ(Conversions::ToDouble("0.1x"), 0);
    EXPECT_EQ(GameUtil::ToEnum<Fit>("Minimum"), Fit::Minimum);
    EXPECT_EQ(GameUtil::ToEnum<Fit>("2"), Fit::Preferred);
    EXPECT_THROW(GameUtil::ToEnum<Fit>("minimum"), std::invalid_argument);
    for (const char* invalidText : {"", "x", "1,2", "1,2,x"})
        EXPECT_THROW(Conversions::Vector3Parse(invalidText), std::invalid_argument);
    EXPECT_THROW(GameUtil::ToLong("12 "), std::invalid_argument);
}

TEST(Conversions, DurationsBecomeTexts) {
    Runtime runtime; // without language files, each text is its key, marked as missing
    const std::string dayUnit = Words("Member10"), hourUnit = Words("mp28"), minuteUnit = Words("mp29"),
                      secondUnit = Words("mp30");
    constexpr double kDay = 86400, kHour = 3600;
    using Formatter = std::string (*)(double);
    const Formatter formatToDay = [](double seconds) { return Conversions::formatDateTimeToDay(seconds); };
    const Formatter formatToSecond = [](double seconds) {
        return Conversions::formatDateTimeDayToSec(seconds);
    };
    const std::tuple<Formatter, double, std::string> kCases[] = {
        {Conversions::formatDateTime, 0, "0"},
        {Conversions::formatDateTime, 59.9, "00" + minuteUnit + " 59" + secondUnit},
        {Conversions::formatDateTime, kDay + kHour, "25" + hourUnit + " 00" + minuteUnit + " "},
        {Conversions::formatDateTimeWithoutSecAndDay, 2 * kHour, "02" + hourUnit + " 01" + minuteUnit + " "},
        {Conversions::formatDateTimeWithOutSecond, kDay + kHour, "1" + dayUnit + " 01" + hourUnit + " "},
        {Conversions::formatDateTimeWithOutSecond, 5, "00" + hourUnit + " 01" + minuteUnit + " "},
        {formatToDay, kDay + 61, "1" + dayUnit + " 00" + hourUnit + " 01" + minuteUnit + " 01" + secondUnit},
        {formatToDay, 61, "01" + minuteUnit + " 01" + secondUnit},
        {formatToSecond, kDay + 61, "1" + dayUnit + " 00" + hourUnit + " "},
        {formatToSecond, kHour + 61, "01" + hourUnit + " 01" + minuteUnit + " "},
    };
    for (const auto& [format, seconds, expected] : kCases) EXPECT_EQ(format(seconds), expected) << seconds;
}

TEST(Conversions, NumbersAreClamped) {
    EXPECT_EQ(Conversions::Clamp(7, 5, -5), 5);
    EXPECT_EQ(Conversions::Clamp(-0.5f, 0.0f, 1.0f), 0);
    EXPECT_EQ(Conversions::Clamp(Vector3(10, 300, -5), Vector3(0, 0, 1), Vector3(5, 360, 9)),
              Vector3(5, -60, 1));
    EXPECT_EQ(Conversions::Spite(5, 0, 10), 10); // equally far from both
    EXPECT_EQ(Conversions::GetHorizontalDistance({0, 9, 0}, {3, 0, 4}), 5);
}

TEST(Conversions, QueryStringsAreParsed) {
    const QueryValues values = Conversions::GetQueryString("?a=1&B=2&a=3&c");
    EXPECT_EQ(values, (QueryValues{{"a", "1,3"}, {"B", "2"}, {"c", ""}}));
    EXPECT_EQ(values.at("b"), "2");
    EXPECT_TRUE(Conversions::GetQueryString("?").empty());
    EXPECT_EQ(Conversions::GetHttpArgs("https://host/path?id=7#top", "ID"), "7");
    EXPECT_EQ(Conversions::GetHttpArgs("https://host/id=7", "id"), std::nullopt);
}

TEST(Conversions, RecordsAreCopiedWhole) {
    PlayerTimeData row;
    row.timeID = "\"AdsRefill\"";
    row.time = DateTime(2025, 1, 31, 12);
    row.totalSeconds = 0.1;
    for (const PlayerTimeData& copy : {Copies::DeepCopy(row), Copies::DeepCopyByReflection(row)}) {
        EXPECT_EQ(copy.timeID, row.timeID);
        EXPECT_EQ(copy.time, row.time);
        EXPECT_EQ(copy.totalSeconds, row.totalSeconds);
    }
    EXPECT_FALSE(Copies::ToObject<PlayerTimeData>(""));
    EXPECT_THROW(Copies::ToObject<PlayerTimeData>(R"({"type": "GamePlay"})"), std::runtime_error);
}

} // namespace
