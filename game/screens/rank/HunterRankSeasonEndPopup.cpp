// Shows the results of a season: the final leaderboard. For a newcomer who has moved up a tier, shows their
// portrait moving up the ladder of tiers instead. Closing the window settles the season and opens the chest
// for the player's place.

#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/frame/TweenComponent.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/RankTables.h"
#include "game/http/ServerCall.h"
#include "game/player/CultivateSystem.h"
#include "game/player/Player.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/rank/HunterRankSystem.h"
#include "game/progression/rank/SeasonRules.h"
#include "game/screens/ScreenEvents.h"
#include "game/screens/rank/RankCells.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterRankSeasonEndPopup : public UIViewBase {
  public:
    Ref<SceneObject> RankList; // the page with the leaderboard
    Ref<InfiniteListScrollRect> InfiniteList;
    Ref<Image> RankImage;
    Ref<Text> RankText;
    Stars Star;
    Ref<Text> NextTier; // text about the player's next tier

    Ref<SceneObject> Rank; // the page with the ladder
    Ref<InfiniteListScrollRect> scroll;
    Ref<Text> LastRankText;
    Ref<Image> PlayerIcon;           // moves between the tiers
    Ref<SceneObject> PlayEffectMask; // blocks touches while `PlayerIcon` moves
    Ref<SceneObject> Loading;

    // `args[0]`: a bool (of any value) shows the ladder, anything else the leaderboard
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        isLeaving_ = false;
        pageRoutine_.Stop();
        Loading->SetActive(false);
        PlayEffectMask->SetActive(false);
        PlayerIcon->object->SetActive(false);
        const bool isLadderShown = !args.empty() && args[0].As<bool>();
        RankList->SetActive(!isLadderShown);
        Rank->SetActive(isLadderShown);
        auto tier = Row<HunterRank>(Ranks().LastSeasonEndPlayerRank);
        if (!tier) tier = Ranks().CurPlayerRankdData;
        if (isLadderShown) return ShowRank(tier->ID);
        ShowTier(*tier, RankImage, Star, RankText);
        ShowNextTier();
        ShowLeaderboard(*InfiniteList, Ranks().GetLocalSeasonData(), tier);
        const bool isPlayerListed =
            SeasonRules::PlaceOf(ServerCall::PlayerId(), Ranks().GetLocalSeasonData()) > 0;
        if (!isPlayerListed && !Ranks().IsNewPlayeRank)
            pageRoutine_ = StartRoutine(this, WaitGetRankList(tier));
    }

    void OnCloseComplete() override {
        UIViewBase::OnCloseComplete();
        InfiniteList->ClearAndDestoryData();
    }

    // Ignores a second tap: settling the season may have to wait for the server.
    void Close() {
        if (std::exchange(isLeaving_, true)) return;
        Loading->SetActive(true);
        Ranks().FinishSeason([self = Ref<HunterRankSeasonEndPopup>(this)](int chestId, const auto& rewards) {
            if (self) self->OpenNextWindow(chestId, rewards);
        });
    }
    void OnPhysicalBack() override {} // only the button leads to the chest

    REFLECT(HunterRankSeasonEndPopup, UIViewBase, RankList, InfiniteList, RankImage, RankText, Star, NextTier,
            Rank, scroll, LastRankText, PlayerIcon, PlayEffectMask, Loading, Close)

  private:
    void OpenNextWindow(int chestId, const std::vector<HunterChestInfo>& rewards) {
        CloseSelf();
        UIController& windows = UIController::Instance();
        if (chestId != 0) {
            windows.OpenWin(
                WinName::HunterChestUI_OpenChest, OpenFlag::Ignore,
                ChestOpening{.chest = chestId, .rewards = rewards, .openedBy = "HunterRankSeasonEndPopup"});
            return;
        }
        windows.OpenWin(WinName::HunterMainUI);
        EventCenter::Dispatch(ConstKey::Event_closeHunterRankSeasonEndPopup);
    }

    void ShowNextTier() {
        const SeasonEndState state = Ranks().CurSeasonEndState;
        NextTier->object->SetActive(state != SeasonEndState::None);
        const char* const textKeys[] = {"season_next_stay", "season_next_up", "season_next_down",
                                        "season_next_stay"};
        NextTier->text =
            FormatText(Words(textKeys[static_cast<size_t>(state)]), Words(Ranks().CurPlayerRankdData->name));
    }

    // For a stored list without the player: asks the server for a new list, once. If the server doesn't
    // answer in time, shows the stored list.
    Routine WaitGetRankList(std::shared_ptr<HunterRank> tier) {
        constexpr double kTimeoutSeconds = 5;
        Loading->SetActive(true);
        RankList->SetActive(false);
        co_await RealSeconds(4);
        const auto hasListArrived = std::make_shared<bool>(false);
        Ranks().GetServiceRankList([hasListArrived] { *hasListArrived = true; });
        const double deadline = Time::realTime + kTimeoutSeconds;
        co_await Until([=] { return *hasListArrived || Time::realTime > deadline; });
        if (isLeaving_) co_return;
        Loading->SetActive(false);
        RankList->SetActive(true);
        ShowLeaderboard(*InfiniteList, Ranks().GetLocalSeasonData(), tier);
    }

    // Shows the ladder of tiers, and the player moving up or down from this tier.
    void ShowRank(int tierId) {
        const SeasonEndState state = Ranks().CurSeasonEndState;
        const char* const textKeys[] = {"hunt_200", "hunt_199", "hunt_201", "hunt_200"};
        LastRankText->text = Words(textKeys[static_cast<size_t>(state)]);
        const Ladder ladder = ShowLadder(*scroll, tierId);
        const int rowOffset = state == SeasonEndState::Up ? -1 : state == SeasonEndState::Down ? 1 : 0;
        const int nextIndex = ladder.playerIndex + rowOffset;
        if (rowOffset == 0 || ladder.playerIndex < 0 || nextIndex < 0 || nextIndex >= scroll->DataCount())
            return;
        pageRoutine_ =
            StartRoutine(this, MovePlayer(ladder.rows[static_cast<size_t>(ladder.playerIndex)],
                                          ladder.rows[static_cast<size_t>(nextIndex)], rowOffset < 0));
    }

    Routine MovePlayer(ListItem oldTierRow, ListItem newTierRow, bool isPromoted) {
        PlayEffectMask->SetActive(true);
        co_await Seconds(0.7f);
        auto oldCell = scroll->ElementOf(oldTierRow).As<HunterRankCell>(),
             newCell = scroll->ElementOf(newTierRow).As<HunterRankCell>();
        if (oldCell && newCell) {
            const std::string portraitPath = PortraitPath(Player::player->HeadImage);
            ShowPicture(PlayerIcon, portraitPath);
            PlayerIcon->transform->SetPosition(oldCell->Head->transform->Position());
            oldCell->Head->object->SetActive(false);
            (isPromoted ? newCell->RankUpEffect : newCell->RankDownEffect)->SetActive(true);
            co_await TweenPosition(Ref<Transform>(PlayerIcon->transform),
                                   newCell->Head->transform->Position(), 0.5f);
            ShowPicture(newCell->Head, portraitPath);
            newCell->Get<TweenComponent>()->Restart(); // animates the new tier's row
            if (isPromoted) PlayUISound("guanqshengli");
            PlayerIcon->object->SetActive(false);
        }
        PlayEffectMask->SetActive(false);
    }

    bool isLeaving_ = false;
    RoutineHandle pageRoutine_; // waits for a new list, or moves the player on the ladder
};

REGISTER_COMPONENT(HunterRankSeasonEndPopup)

} // namespace
} // namespace game
