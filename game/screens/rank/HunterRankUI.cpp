// The season's leaderboard, with the zones of hunters who will move up, stay or move down, and the ladder of
// all tiers.

#include "engine/frame/Routine.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/data/config/RankTables.h"
#include "game/player/CultivateSystem.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/screens/rank/RankCells.h"
#include "game/time/TimeUtil.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterRankUI : public UIViewBase {
  public:
    Ref<SceneObject> Division, Rank;                     // the two pages
    Ref<SceneObject> DivisionEnterImage, RankEnterImage; // marks of their tabs
    Ref<InfiniteListScrollRect> DivisionScrollRect, RankScrollRect;
    Ref<SceneObject> Loading, Empty;

    Ref<Image> RankImage; // the player's tier
    Ref<Text> RankName;
    Stars Star;
    Ref<SceneObject> TimeBanner;
    Ref<Text> TimeText;

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        EventCenter::GetEvent(ConstKey::Event_RankListDataGetEnd)->Register(this, &HunterRankUI::RefreshData);
    }

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        EventCenter::GetEvent(ConstKey::Event_HunterRankTimeEndRafresh)->Register(this, &HunterRankUI::Close);
        DivisionClick();
        ShowTier(*Ranks().CurPlayerRankdData, RankImage, Star, RankName);
        SetTime();
        RefreshData();
        FetchLeaderboard();
    }

    void OnUpdate() override {
        if (Ranks().IsSeasonKnown() != TimeBanner->ActiveSelf()) SetTime(); // the server has answered
    }

    void OnCloseStart() override {
        UIViewBase::OnCloseStart();
        EventCenter::GetEvent(ConstKey::Event_HunterRankTimeEndRafresh)
            ->Unregister(this, &HunterRankUI::Close);
        timeoutRoutine_.Stop();
    }

    void DivisionClick() { ShowPage(false); } // shows the leaderboard
    void RankClick() {                        // shows the ladder of tiers
        ShowPage(true);
        ShowLadder(*RankScrollRect, Ranks().CurPlayerRankdData->ID);
    }
    void TestJump(int row) { RankScrollRect->Centre(row); } // for developers: scrolls to that row
    void TipsShow() {
        BlackFlyTipSpawner::Show(Ranks().IsNewPlayeRank ? FormatText(Words("rank_newcomers_info"),
                                                                     Ranks().CurPlayerRankdData->areaA)
                                                        : Words("hunt_195"));
    }

    void Close() {
        if (!UIController::Instance().Get(winName)->isVisiable()) return; // already closing
        CloseSelf();
        UIController::Instance().OpenWin(WinName::HunterMainUI);
    }
    void OnPhysicalBack() override { Close(); }

    REFLECT(HunterRankUI, UIViewBase, Division, Rank, DivisionEnterImage, RankEnterImage, DivisionScrollRect,
            RankScrollRect, Loading, Empty, RankImage, RankName, Star, TimeBanner, TimeText, DivisionClick,
            RankClick, TipsShow, Close, TestJump)

  private:
    void ShowPage(bool isLadderShown) {
        Division->SetActive(!isLadderShown);
        DivisionEnterImage->SetActive(!isLadderShown);
        Rank->SetActive(isLadderShown);
        RankEnterImage->SetActive(isLadderShown);
    }

    void SetTime() { // shows the countdown to the end of the season
        TimeBanner->SetActive(Ranks().IsSeasonKnown());
        constexpr int64_t kNoHuntSeconds = 600; // seconds before the end in which no hunt can start
        Countdown::Show(TimeText, Deadline::Now() + Ranks().SecondsToSeasonEnd(), Deadline::By::Server,
                        [](int64_t secondsLeft) {
                            return TimeUtil::ToTimeFormat(static_cast<double>(secondsLeft),
                                                          secondsLeft > kNoHuntSeconds ? "hunt_187"
                                                                                       : "hunt_223");
                        });
    }

    // Shows the leaderboard. If it is empty, keeps the old rows: a new list is on its way.
    void RefreshData() {
        constexpr int kHeadingHeight = 68;
        if (!UIController::Instance().Get(winName)->isVisiable()) return;
        if (!Ranks().HunterRankDataInfos.empty())
            ShowLeaderboard(*DivisionScrollRect, Ranks().HunterRankDataInfos, Ranks().CurPlayerRankdData,
                            kHeadingHeight);
        Empty->SetActive(DivisionScrollRect->DataCount() == 0);
    }

    void FetchLeaderboard() {
        Loading->SetActive(true);
        Ranks().RefreshList([self = Ref<HunterRankUI>(this)] {
            if (self) self->Loading->SetActive(false);
        });
        timeoutRoutine_.Stop();
        if (Loading->ActiveSelf()) timeoutRoutine_ = StartRoutine(this, CloseAfterTimeout());
    }

    Routine CloseAfterTimeout() {
        co_await RealSeconds(10);
        if (!Loading->ActiveSelf()) co_return;
        BlackFlyTipSpawner::Show(Words("hunt_227"));
        Close();
    }

    RoutineHandle timeoutRoutine_;
};

REGISTER_COMPONENT(HunterRankUI)

} // namespace
} // namespace game
