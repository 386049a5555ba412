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
    static std::string Shown(std::vector<RedDotType> types) {
        auto dot = Create("Button")->Add<RedDotItem>();
        dot->types = std::move(types);
        dot->redPoint = Create("Dot");
        dot->RedDotNum = Create("Number")->Add<Text>();
        dot->RedDotNum->text = "as it was";
        dot->RefreshRedDotNum();
        return dot->RedDotNum->text + (dot->redPoint->ActiveSelf() ? ", with a dot" : "");
    }
};

TEST_F(RedDotTest, CountsWhatThePlayerCanCollect) {
    EXPECT_EQ(Shown({RedDotType::Task}), "0");
    for (int i = 0; i < 3; ++i) Tasks().BattleRecord(false);
    EXPECT_EQ(Shown({RedDotType::Task}), "1, with a dot");
    EXPECT_EQ(Shown({RedDotType::Task, RedDotType::NewWeapons}), "0, with a dot") << "a task still waits";
    EXPECT_EQ(Shown({RedDotType::Talent}), "as it was");

    for (int rifle : {629901, 639901})
        Table<HunterPlayerWeaponData>().Insert(HunterPlayerWeaponData{{}, rifle, 1});
    Rifles().UpdateHunterWeaponDebris(619901, 10'000);
    EXPECT_EQ(Shown({RedDotType::NewWeapons}), "1, with a dot");
    EXPECT_EQ(Shown({RedDotType::LevelupWeapons}), "0");
    Rifles().UpdateHunterWeaponDebris(629901, 10'000);
    EXPECT_EQ(Shown({RedDotType::LevelupWeapons}), "1, with a dot");
}

TEST_F(RedDotTest, OnlyUpgradesThatThePlayerCanPayCount) {
    Rifles().UpdateHunterWeaponDebris(629901, 10'000);
    Rifles().HunterUnlockWeapon(629901);
    EXPECT_EQ(Shown({RedDotType::BetterWeapons}), "1, with a dot");
    Hunter().UpdateHunterCurrency(-static_cast<int>(Hunter().HunterGold.ownCount));
    EXPECT_EQ(Shown({RedDotType::BetterWeapons}), "0");
}

TEST_F(RedDotTest, ANumberReachesAllButtonsOfItsKind) {
    const Ref<UICommpont> root = Create("UI")->Add<UICommpont>();
    std::vector<Ref<RedDotItem>> dots;
    for (RedDotType type : {RedDotType::Shop, RedDotType::Shop, RedDotType::NewWeapons}) {
        dots.push_back(Create("Button", root->object)->Add<RedDotItem>());
        dots.back()->types = {type};
        dots.back()->redPoint = Create("Dot", root->object);
        dots.back()->SetData(false);
    }
    for (bool isWaiting : {true, false}) {
        RedPointManager::NotifyAll(RedDotType::Shop, isWaiting);
        for (size_t i : {0, 1, 2}) EXPECT_EQ(dots[i]->redPoint->ActiveSelf(), isWaiting && i < 2) << i;
    }
}

} // namespace
