// Shows the player's better place on the leaderboard after a hunt. Newcomers who reach the first place move
// up a tier at once; the window with the ladder of tiers then follows.

#include "game/core/EventCenter.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/RankTables.h"
#include "game/player/CultivateSystem.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/screens/ScreenEvents.h"
#include "game/screens/rank/RankCells.h"
#include "game/time/TimeUtil.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterRankBattleEndUI : public UIViewBase {
  public:
    Ref<InfiniteListScrollRect> InfiniteList;
    Ref<Image> RankImage;
    Ref<Text> RankText;
    Stars Star;
    Ref<SceneObject> TimeBanner;
    Ref<Text> TimeText;
    Ref<SceneObject> NewPlayerRankUpObj; // covers the close button after a newcomer has moved up

    void OnOpenStart() override {
        UIViewBase::OnOpenStart();
        NewPlayerRankUpObj->SetActive(false);
    }

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        if (std::exchange(Ranks().NewPlayerRankIsRankUP, false)) NewPlayerRankUpObj->SetActive(true);
        // If a newcomer has just moved up, shows the tier that they have left, because the list is from
        // there.
        auto tier =
            NewPlayerRankUpObj->ActiveSelf() ? Row<HunterRank>(Ranks().LastSeasonEndPlayerRank) : nullptr;
        if (!tier) tier = Ranks().CurPlayerRankdData;
        ShowTier(*tier, RankImage, Star, RankText);
        const auto* placeWon = args.Get<PlaceWon>();
        const LeaderboardRows leaderboard =
            ShowLeaderboard(*InfiniteList, placeWon ? placeWon->list : Ranks().HunterRankDataInfos, tier);
        if (placeWon) PlayClimb(InfiniteList, leaderboard, placeWon->oldPlace);

        TimeBanner->SetActive(Ranks().IsSeasonKnown());
        Countdown::Show(TimeText, Deadline::Now() + Ranks().SecondsToSeasonEnd(), Deadline::By::Server,
                        [](int64_t secondsLeft) {
                            return TimeUtil::ToTimeFormat(static_cast<double>(secondsLeft), "hunt_187");
                        });
    }

    void OnCloseComplete() override {
        UIViewBase::OnCloseComplete();
        InfiniteList->ClearAndDestoryData();
    }

    void Test(int row) { InfiniteList->Centre(row); } // for developers: scrolls to that row

    void NewPlayerRankUpClick() {
        if (!UIController::Instance().Get(winName)->isVisiable()) return; // already closing
        CloseSelf();
        UIController::Instance().OpenWin(WinName::HunterRankSeasonEndPopup, OpenFlag::Ignore,
                                         {Ranks().IsNewPlayeRank});
    }

    void Close() {
        if (!UIController::Instance().Get(winName)->isVisiable()) return;
        CloseSelf();
        UIController::Instance().OpenWin(WinName::HunterMainUI);
        EventCenter::Dispatch(ConstKey::Event_CloseHunterRankBattleEndUIShowUnLockGroundEffect);
    }

    // Does the same as the visible button, so that the player doesn't miss the chest of the tier.
    void OnPhysicalBack() override { NewPlayerRankUpObj->ActiveSelf() ? NewPlayerRankUpClick() : Close(); }

    REFLECT(HunterRankBattleEndUI, UIViewBase, InfiniteList, RankImage, RankText, Star, TimeBanner, TimeText,
            NewPlayerRankUpObj, NewPlayerRankUpClick, Close, Test)
};

REGISTER_COMPONENT(HunterRankBattleEndUI)

} // namespace
} // namespace game
