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
    const AdsItem &video = ads.GetAdsItem(DiamondWindow), &advert = ads.GetAdsItem(CompleteInterstitial);
    EventCenter::Dispatch(ConstKey::Event_BattleResult, false, 1);
    EXPECT_FALSE(video.CanPlay());
    EventCenter::Dispatch(ConstKey::Event_BattleResult, true, 1);
    EXPECT_TRUE(video.CanPlay());
    ads.GetAdsItem(DiamondWindow).AddPlayTime();
    EXPECT_FALSE(video.CanPlay());
    EXPECT_TRUE(advert.CanPlay()) << "each slot has its own condition";

    AdsItem& once = ads.GetAdsItem(PveEnergyNew);
    once.AddPlayTime();
    EXPECT_FALSE(once.CanPlay());
    once.Reset();
    EXPECT_TRUE(once.CanPlay());
}

TEST(VideoSlots, APauseStartsOverIfNoVideoWasPlayed) {
    RealGame game;
    AdsItem& video = UIAdsController::Instance().GetAdsItem(RewardAdsType::PVPMainWindow);
    EXPECT_FALSE(video.CanPlay());
    EventCenter::Dispatch(ConstKey::Event_PVP_CompletePVP, false);
    EXPECT_TRUE(video.CanPlay()) << "also after a lost match";
    video.ResetTimer();
    EXPECT_EQ(video.currentPlayTime(), 0);
    EventCenter::Dispatch(ConstKey::Event_PVP_CompletePVP, true);
    EXPECT_FALSE(video.CanPlay());
    game.program.runtime.Run(301);
    EXPECT_TRUE(video.CanPlay());
}

TEST(VideoSlots, AnExperimentGivesMorePlaysOrAFreePass) {
    using enum RewardAdsType;
    RealGame game;
    GamePlay& root = *GamePlay::Instance();
    root.addNumPercent = 1.25;
    for (const auto& [tag, isFixed, plays, all] : {std::tuple("Tag4", false, 10, 13),
                                                   {"Tag4", true, 10, 10},
                                                   {"Tag4", false, AdsItem::kEndless, AdsItem::kEndless},
                                                   {"Tag3", false, 10, 10}}) {
        root.tagName = tag;
        EXPECT_EQ(AdsItem({.type = Shop, .limitTime = plays, .totalTimer = 0, .isFixed = isFixed}).limitTime,
                  all);
    }

    AdsItem& advert = UIAdsController::Instance().GetAdsItem(CompleteInterstitial);
    advert.AddPlayTime();
    EventCenter::Dispatch(ConstKey::Event_BattleResult, true, 1);
    EXPECT_FALSE(advert.CanPlay()) << "its pause is still running";
    root.tagName = "Tag2";
    root.levelid = 10001;
    ChapterController::Instance().FindMission(root.levelid)->station = MissionStation::Complete;
    EXPECT_TRUE(advert.CanPlay());
    root.payLimit = 5; // only for players who have paid this much; this one has paid nothing
    EXPECT_FALSE(advert.CanPlay());
}

TEST(Conditions, AreOnlyEvaluatedAsFarAsNeeded) {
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
    list.Replace(no, answer('l', true)); // moves the new condition to the end
    EXPECT_TRUE(list.IsReachAnd());
    EXPECT_EQ(asked, "nynyol");
}

} // namespace
