// The struck-through price in the store's own words.
#include <gtest/gtest.h>

#include "game/progression/shop/GoodsQueries.h"

using game::GoodsQueries::OriginalPrice;

TEST(GoodsQueries, TellAPriceWithoutItsDiscount) {
    const std::pair<const char*, const char*> prices[] = {
        {"$4.99", "$10"},     {"1,200 ¥", "2,400 ¥"},       {"US$10", "US$20"}, {"US$10 10%", "US$10 10%"},
        {"gratis", "gratis"}, {"1.234,56 €", "1.234,56 €"}, {"", ""},
    };
    for (const auto& [price, original] : prices) EXPECT_EQ(OriginalPrice(price, 2), original);
}
