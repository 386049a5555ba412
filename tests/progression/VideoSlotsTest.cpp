// What must have happened before a video is offered, and how often it is.
#include <gtest/gtest.h>

#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/spare/core/PopupAction.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

TEST(VideoSlots, WantAWonMissionForEachPlay) {
    using enum RewardAdsType;
    RealGame game;
    UIAdsController& ads = UIAdsController::Instance();
    const AdsItem &video = ads.GetAdsItem(DiamondWindow), &advert = ads.GetAdsItem(CompleteInterstitial);
    EventCenter::Dispatch(ConstKey::Event_BattleResult, false, 1);
    EXPECT_FALSE(video.CanPlay());
    EventCenter::Dispatch(ConstKey::Event_BattleResult, true, 1);
    EXPECT_TRUE(video.CanPlay());
    ads.GetAdsItem(DiamondWindow).AddPlayTime();
    EXPECT_FALSE(video.CanPlay());
    EXPECT_TRUE(advert.CanPlay()) << "each has a win of its own";

    AdsItem& once = ads.GetAdsItem(PveEnergyNew);
    once.AddPlayTime();
    EXPECT_FALSE(once.CanPlay());
    once.Reset();
    EXPECT_TRUE(once.CanPlay());
}

TEST(Conditions, AreAskedNoFurtherThanNeeded) {
    std::string asked;
    auto answer = [&](char name, bool holds) {
        return Condition([&asked, name, holds] { return asked += name, holds; });
    };
    const Predicate no = answer('n', false), yes = answer('y', true), other = answer('o', true);
    PredicateList list;
    EXPECT_TRUE(list.IsReachAnd());
    EXPECT_FALSE(list.IsReachOr());
    for (const Predicate& each : {no, yes, other, yes}) list.Add(each);
    EXPECT_TRUE(list.IsReachOr());
    EXPECT_FALSE(list.IsReachAnd());
    EXPECT_EQ(asked, "nyn");
    list.Replace(no, answer('l', true)); // and comes last
    EXPECT_TRUE(list.IsReachAnd());
    EXPECT_EQ(asked, "nynyol");
}

} // namespace
