// The badges on buttons.
#include "engine/services/Preferences.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/progression/RedDots.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/ui/windows/UICommpont.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

struct RedDotTest : PlayerTest {
    static std::string BadgeText(std::vector<RedDotType> types) {
        auto badge = Create("Button")->Add<RedDotItem>();
        badge->types = std::move(types);
        badge->redPoint = Create("Dot");
        badge->RedDotNum = Create("Number")->Add<Text>();
        badge->RedDotNum->text = "as it was";
        badge->RefreshRedDotNum();
        return badge->RedDotNum->text + (badge->redPoint->ActiveSelf() ? ", with a dot" : "");
    }
};

TEST_F(RedDotTest, CountsWhatThePlayerCanCollect) {
    EXPECT_EQ(BadgeText({RedDotType::Task}), "0");
    for (int i = 0; i < 3; ++i) Tasks().BattleRecord(false);
    EXPECT_EQ(BadgeText({RedDotType::Task}), "1, with a dot");
    EXPECT_EQ(BadgeText({RedDotType::Task, RedDotType::NewWeapons}), "0, with a dot") << "a task still waits";
    EXPECT_EQ(BadgeText({RedDotType::Talent}), "as it was");

    for (int rifle : {629901, 639901})
        Table<HunterPlayerWeaponData>().Insert(HunterPlayerWeaponData{{}, rifle, 1});
    Rifles().UpdateHunterWeaponDebris(619901, 10'000);
    EXPECT_EQ(BadgeText({RedDotType::NewWeapons}), "1, with a dot");
    EXPECT_EQ(BadgeText({RedDotType::LevelupWeapons}), "0");
    Rifles().UpdateHunterWeaponDebris(629901, 10'000);
    EXPECT_EQ(BadgeText({RedDotType::LevelupWeapons}), "1, with a dot");
}

TEST_F(RedDotTest, OnlyUpgradesThatThePlayerCanPayCount) {
    Rifles().UpdateHunterWeaponDebris(629901, 10'000);
    Rifles().HunterUnlockWeapon(629901);
    EXPECT_EQ(BadgeText({RedDotType::BetterWeapons}), "1, with a dot");
    Hunter().UpdateHunterCurrency(-static_cast<int>(Hunter().HunterGold.ownCount));
    EXPECT_EQ(BadgeText({RedDotType::BetterWeapons}), "0");
}

TEST_F(RedDotTest, ANumberReachesAllButtonsOfItsKind) {
    const Ref<UICommpont> root = Create("UI")->Add<UICommpont>();
    std::vector<Ref<RedDotItem>> badges;
    for (RedDotType type : {RedDotType::Shop, RedDotType::Shop, RedDotType::NewWeapons}) {
        badges.push_back(Create("Button", root->object)->Add<RedDotItem>());
        badges.back()->types = {type};
        badges.back()->redPoint = Create("Dot", root->object);
        badges.back()->SetData(false);
    }
    for (bool isWaiting : {true, false}) {
        RedPointManager::NotifyAll(RedDotType::Shop, isWaiting);
        for (size_t i : {0, 1, 2}) EXPECT_EQ(badges[i]->redPoint->ActiveSelf(), isWaiting && i < 2) << i;
    }
}

} // namespace
