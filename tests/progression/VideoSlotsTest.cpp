// Slots for ads: their conditions, their pauses, and how often they can play.
#include <gtest/gtest.h>

#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/ads/UIAdsController.h"
#include "game/spare/core/PopupAction.h"
#include "game/world/ChapterController.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

TEST(VideoSlots, NeedAWonMissionForEachPlay) {
    using enum RewardAdsType;
    RealGame game;
    UIAdsController& ads = UIAdsController::Instance();
    const AdsItem &videoSlot = ads.GetAdsItem(DiamondWindow), &adSlot = ads.GetAdsItem(CompleteInterstitial);
    EventCenter::Dispatch(ConstKey::Event_BattleResult, false, 1);
    EXPECT_FALSE(videoSlot.CanPlay());
    EventCenter::Dispatch(ConstKey::Event_BattleResult, true, 1);
    EXPECT_TRUE(videoSlot.CanPlay());
    ads.GetAdsItem(DiamondWindow).AddPlayTime();
    EXPECT_FALSE(videoSlot.CanPlay());
    EXPECT_TRUE(adSlot.CanPlay()) << "each slot has its own condition";

    AdsItem& dailySlot = ads.GetAdsItem(PveEnergyNew);
    dailySlot.AddPlayTime();
    EXPECT_FALSE(dailySlot.CanPlay());
    dailySlot.Reset();
    EXPECT_TRUE(dailySlot.CanPlay());
}

TEST(VideoSlots, APauseStartsOverIfNoVideoWasPlayed) {
    RealGame game;
    AdsItem& videoSlot = UIAdsController::Instance().GetAdsItem(RewardAdsType::PVPMainWindow);
    EXPECT_FALSE(videoSlot.CanPlay());
    EventCenter::Dispatch(ConstKey::Event_PVP_CompletePVP, false);
    EXPECT_TRUE(videoSlot.CanPlay()) << "also after a lost match";
    videoSlot.ResetTimer();
    EXPECT_EQ(videoSlot.currentPlayTime(), 0);
    EventCenter::Dispatch(ConstKey::Event_PVP_CompletePVP, true);
    EXPECT_FALSE(videoSlot.CanPlay());
    game.program.runtime.Run(301);
    EXPECT_TRUE(videoSlot.CanPlay());
}

TEST(VideoSlots, AnExperimentGivesMorePlaysOrAFreePass) {
    using enum RewardAdsType;
    RealGame game;
    GamePlay& root = *GamePlay::Instance();
    root.addNumPercent = 1.25;
    for (const auto& [tag, isFixed, baseLimit, expectedLimit] :
         {std::tuple("Tag4", false, 10, 13),
          {"Tag4", true, 10, 10},
          {"Tag4", false, AdsItem::kEndless, AdsItem::kEndless},
          {"Tag3", false, 10, 10}}) {
        root.tagName = tag;
        EXPECT_EQ(
            AdsItem({.type = Shop, .limitTime = baseLimit, .totalTimer = 0, .isFixed = isFixed}).limitTime,
            expectedLimit);
    }

    AdsItem& adSlot = UIAdsController::Instance().GetAdsItem(CompleteInterstitial);
    adSlot.AddPlayTime();
    EventCenter::Dispatch(ConstKey::Event_BattleResult, true, 1);
    EXPECT_FALSE(adSlot.CanPlay()) << "its pause is still running";
    root.tagName = "Tag2";
    root.levelid = 10001;
    ChapterController::Instance().FindMission(root.levelid)->station = MissionStation::Complete;
    EXPECT_TRUE(adSlot.CanPlay());
    root.payLimit = 5; // only for players who have paid this much; this one has paid nothing
    EXPECT_FALSE(adSlot.CanPlay());
}

TEST(Conditions, AreOnlyEvaluatedAsFarAsNeeded) {
    std::string evaluated;
    auto makeCondition = [&](char name, bool isTrue) {
        return Condition([&evaluated, name, isTrue] { return evaluated += name, isTrue; });
    };
    const Predicate no = makeCondition('n', false), yes = makeCondition('y', true),
                    secondYes = makeCondition('o', true);
    PredicateList list;
    EXPECT_TRUE(list.IsReachAnd());
    EXPECT_FALSE(list.IsReachOr());
    for (const Predicate& each : {no, yes, secondYes, yes}) list.Add(each);
    EXPECT_TRUE(list.IsReachOr());
    EXPECT_FALSE(list.IsReachAnd());
    EXPECT_EQ(evaluated, "nyn");
    list.Replace(no, makeCondition('l', true)); // moves the new condition to the end
    EXPECT_TRUE(list.IsReachAnd());
    EXPECT_EQ(evaluated, "nynyol");
}

} // namespace
