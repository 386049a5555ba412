// Queries for lists and shops: prices without their discount, tasks by their ground, seasons, and items that
// aren't sold on their own.
#include "game/progression/shop/GoodsQueries.h"
#include "game/spare/progression/ChestInfo.h"
#include "game/spare/progression/SeasonInfo.h"
#include "game/spare/progression/TaskQueries.h"
#include "tests/player/PlayerTest.h"

using game::GoodsQueries::OriginalPrice;

TEST(GoodsQueries, FindThePriceWithoutItsDiscount) {
    const std::pair<const char*, const char*> prices[] = {
        {"$4.99", "$10"},     {"1,200 ¥", "2,400 ¥"},       {"US$10", "US$20"}, {"US$10 10%", "US$10 10%"},
        {"gratis", "gratis"}, {"1.234,56 €", "1.234,56 €"}, {"", ""},
    };
    for (const auto& [price, original] : prices) EXPECT_EQ(OriginalPrice(price, 2), original);
}

TEST_F(PlayerTest, TasksAreListedByTheirGroundAndKind) {
    using namespace game::TaskQueries;
    for (bool isDaily : {true, false}) {
        const auto tasks = GetHunterTasks(2, isDaily);
        EXPECT_FALSE(tasks.empty());
        for (const auto& task : tasks) EXPECT_EQ(task->ID / 100, isDaily ? 21 : 22);
    }
    EXPECT_FALSE(GetAllAchieVement().empty());
    EXPECT_FALSE(IsMax(1101, 1)); // this task's goal is two hunts
    EXPECT_TRUE(IsMax(1101, 2));
    EXPECT_FALSE(IsMax(7, 99));
}

TEST(SeasonInfo, KeepsOnlyValidDataOfTheServer) {
    const game::SeasonInfo season(
        nlohmann::json::parse(R"({"seasonID": 7, "startTime": "2025-01-31 12:00:00", "endTime": 5})"));
    EXPECT_EQ(season.id, 7);
    EXPECT_EQ(season.startTime, game::DateTime(2025, 1, 31, 12));
    EXPECT_EQ(season.endTime, game::DateTime());
    EXPECT_EQ(game::SeasonInfo(nlohmann::json()).id, 0);
}

TEST_F(PlayerTest, AChestInAPackIsOpenedAndNeverBought) {
    game::ChestInfo chest(120101, game::Row<game::HuntingChest>(120101), 1);
    EXPECT_EQ(chest.GoodName(), chest.HuntingChest->name);
    Hunter().UpdateHunterDiamond(1000);
    const int diamonds = Hunter().HunterDiamond;
    EXPECT_FALSE(chest.BuyGood(game::PurchaseType::Diamond, 1));
    EXPECT_EQ(Hunter().HunterDiamond, diamonds);
}

TEST_F(PlayerTest, SeveralChestsMakeOneList) {
    const game::HunterChestInfo gold{
        .AwardType = game::ChestAwardType::Currency, .CurrencyID = "gold", .CurrencyCount = 5};
    const game::HunterChestInfo bullets{
        .AwardType = game::ChestAwardType::Bullet, .BulletID = 3, .BulletCount = 2};
    const auto mergedRewards = game::MergeChestData({{gold}, {}, {bullets, gold}, {gold, bullets}});
    ASSERT_EQ(mergedRewards.size(), 2u);
    EXPECT_EQ(mergedRewards[0].CurrencyCount, 15);
    EXPECT_EQ(mergedRewards[1].BulletCount, 4);
}
