#include "game/screens/rank/RankCells.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Tween.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/data/config/RankTables.h"
#include "game/data/config/WorldTables.h"
#include "game/http/ServerCall.h"
#include "game/player/NameRules.h"
#include "game/player/Player.h"
#include "game/progression/rank/SeasonRules.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

REGISTER_COMPONENT(HunterRankSeasonEndCell)
REGISTER_COMPONENT(HunterDivisionCell)
REGISTER_COMPONENT(HunterRankCell)

namespace {

HunterRankDataInfo& HunterIn(const ListItem& item) {
    return static_cast<HunterRankSeasonEndCellInfiniteData&>(*item).hunter;
}

class LadderStep : public InfiniteListData {
  public:
    std::shared_ptr<HunterRank> tier;
    bool isPlayer = false, isHighest = false, isLowest = false; // `isPlayer`: it is the player's tier
};

} // namespace

// ---- A tier ----

void ShowStars(const Stars& stars, int count) {
    for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(count == 3 || count == (i == 0 ? 1 : 2));
}

void ShowTier(const HunterRank& tier, const Ref<Image>& picture, const Stars& stars, const Ref<Text>& name) {
    ShowPicture(picture, kTierPictures.Of(tier.icon));
    ShowStars(stars, tier.star);
    if (name) name->text = Words(tier.name);
}

std::string PortraitPath(const std::string& portraitName) {
    const bool isInTables = Table<PortraitData>().Where([&](const PortraitData& each) {
        return each.icon == portraitName;
    }) != nullptr;
    return kPortraits.Of(isInTables ? portraitName : "");
}

// ---- A leaderboard ----

void HunterRankSeasonEndCell::OnUpdateData(InfiniteListScrollRect&, const ListItem& item) {
    const HunterRankDataInfo& hunter = HunterIn(item);
    const bool isPlayer = hunter.PlayerId == ServerCall::PlayerId();
    item_ = item;
    OnDataRef();

    // Simulated hunters may have longer names than players.
    constexpr int kMaxNameWidth = 2 * NameRules::kMaxWidth;
    Name->plain = true;
    // The list may still contain the player's old name and portrait.
    Name->text = NameRules::Clean(isPlayer ? Player::player->nickName : hunter.Name, kMaxNameWidth);
    ScoreNum->text = Grouped(std::max(0, hunter.Value));
    ShowPicture(Icon, PortraitPath(isPlayer ? Player::player->HeadImage : hunter.Avatar));
    CellImage->color = isPlayer ? PlayerColor : Color;
}

void HunterRankSeasonEndCell::OnDataRef() {
    const int place = HunterIn(item_).Rank;
    const size_t badgeIndex = place >= 1 && place <= 3 ? static_cast<size_t>(place) - 1 : 3;
    for (size_t i = 0; i < RankImage.size(); ++i) RankImage[i]->object->SetActive(i == badgeIndex);
    RankText->object->SetActive(badgeIndex == 3);
    RankText->text = std::to_string(place);
    const auto& tier = static_cast<const HunterRankSeasonEndCellInfiniteData&>(*item_).tier;
    auto chest = Row<HuntingChest>(tier ? SeasonRules::ChestFor(*tier, place) : 0);
    ShowPicture(ChestIcon, chest ? kChestPictures.Of(chest->icon) : "");
}

void HunterRankSeasonEndCell::StampBadge() {
    for (const Ref<Image>& badge : RankImage) {
        badge->transform->SetLocalScale(Vector3(1.6f));
        TweenScale(badge->transform, 1, 0.25f).Eased(Ease::OutBack);
    }
}

void HunterDivisionCell::OnUpdateData(InfiniteListScrollRect& list, const ListItem& item) {
    HunterRankSeasonEndCell::OnUpdateData(list, item);
    const auto& rowData = static_cast<const HunterRankSeasonEndCellInfiniteData&>(*item);
    constexpr SeasonEndState kZoneOrder[] = {SeasonEndState::Up, SeasonEndState::Mid, SeasonEndState::Down};
    for (size_t i = 0; i < Zone.size(); ++i) {
        Zone[i]->SetActive(rowData.zone == kZoneOrder[i]);
        ZoneHead[i]->SetActive(rowData.zone == kZoneOrder[i] && rowData.room > 0);
    }
}

LeaderboardRows ShowLeaderboard(InfiniteListScrollRect& list, Leaderboard hunters,
                                const std::shared_ptr<HunterRank>& tier, int headingHeight) {
    std::ranges::stable_sort(hunters, [](const auto& a, const auto& b) { return a.Rank < b.Rank; });
    const auto& tiers = Table<HunterRank>().tableList();
    const std::string playerId = ServerCall::PlayerId();
    std::vector<ListItem> rows;
    int playerIndex = 0;
    SeasonEndState previousZone{};
    for (HunterRankDataInfo& hunter : hunters) {
        auto row = std::make_shared<HunterRankSeasonEndCellInfiniteData>();
        const int rowIndex = static_cast<int>(rows.size());
        if (hunter.PlayerId == playerId) playerIndex = rowIndex;
        if (headingHeight > 0 && tier) {
            row->zone = SeasonRules::MoveAtEnd(tiers, tier->ID, rowIndex + 1).state;
            if (std::exchange(previousZone, row->zone) != row->zone) row->room = headingHeight;
        }
        row->hunter = std::move(hunter);
        row->tier = tier;
        rows.push_back(std::move(row));
    }
    Tweens::Kill(Ref(&list)); // `PlayClimb` may still be running
    list.ClearData();
    list.AddDatas(rows);
    list.Centre(playerIndex);
    return {std::move(rows), playerIndex};
}

void PlayClimb(const Ref<InfiniteListScrollRect>& list, const LeaderboardRows& leaderboard, int oldPlace) {
    const int startIndex = std::min(oldPlace, static_cast<int>(leaderboard.rows.size())) - 1;
    if (startIndex <= leaderboard.playerIndex) return;
    std::vector<int> finalPlaces;
    for (const ListItem& row : leaderboard.rows) finalPlaces.push_back(HunterIn(row).Rank);
    auto movePlayerTo = [=](float position) {
        const auto currentIndex = static_cast<size_t>(std::lround(position)),
                   endIndex = static_cast<size_t>(leaderboard.playerIndex);
        // The player is at `currentIndex` now. The hunters whom they still have to pass are one place better
        // than at the end.
        for (size_t i = endIndex + 1; i <= static_cast<size_t>(startIndex); ++i)
            HunterIn(leaderboard.rows[i]).Rank = finalPlaces[i <= currentIndex ? i - 1 : i];
        HunterIn(leaderboard.rows[endIndex]).Rank = finalPlaces[currentIndex];
        list->MoveData(leaderboard.rows[endIndex], position);
        list->Centre(static_cast<int>(currentIndex));
        list->RefData();
    };
    const auto startPosition = static_cast<float>(startIndex),
               endPosition = static_cast<float>(leaderboard.playerIndex);
    movePlayerTo(startPosition);
    TweenBetween(list, startPosition, endPosition,
                 std::min(0.5f + 0.25f * (startPosition - endPosition), 1.6f), movePlayerTo)
        .Delay(0.6f)
        .Eased(Ease::InOutSine)
        .OnComplete([=, playerRow = leaderboard.rows[static_cast<size_t>(leaderboard.playerIndex)]] {
            if (auto cell = list->ElementOf(playerRow).As<HunterRankSeasonEndCell>()) cell->StampBadge();
        });
}

// ---- The ladder ----

void HunterRankCell::OnUpdateData(InfiniteListScrollRect&, const ListItem& item) {
    const auto& step = static_cast<const LadderStep&>(*item);
    ShowPicture(Head, step.isPlayer ? PortraitPath(Player::player->HeadImage) : "");
    ShowPicture(Logo, kTierPictures.Of(step.tier->logo));
    ShowTier(*step.tier, Rank, Star, RankName);
    // Rounds halves to the even number.
    RankAddNum->text = std::to_string(std::lrint(step.tier->buff * 100)) + "%";
    ArrowUp->SetActive(!step.isHighest);
    Arrow->SetActive(!step.isLowest);
    RankUpEffect->SetActive(false);
    RankDownEffect->SetActive(false);
}

Ladder ShowLadder(InfiniteListScrollRect& list, int playerTierId) {
    const auto& tiers = Table<HunterRank>().tableList();
    Ladder ladder;
    for (auto tier = tiers.rbegin(); tier != tiers.rend(); ++tier) {
        auto step = std::make_shared<LadderStep>();
        step->tier = *tier;
        step->isPlayer = (*tier)->ID == playerTierId;
        step->isHighest = ladder.rows.empty();
        step->isLowest = ladder.rows.size() + 1 == tiers.size();
        if (step->isPlayer) ladder.playerIndex = static_cast<int>(ladder.rows.size());
        ladder.rows.push_back(std::move(step));
    }
    list.ClearData();
    list.AddDatas(ladder.rows);
    list.Centre(std::max(0, ladder.playerIndex));
    return ladder;
}

} // namespace game
