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
    bool isPlayer = false, isHighest = false, isLowest = false;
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

std::string PortraitPath(const std::string& portrait) {
    const bool isOurs = Table<PortraitData>().Where(
                            [&](const PortraitData& each) { return each.icon == portrait; }) != nullptr;
    return kPortraits.Of(isOurs ? portrait : "");
}

// ---- A leaderboard ----

void HunterRankSeasonEndCell::OnUpdateData(InfiniteListScrollRect&, const ListItem& item) {
    const HunterRankDataInfo& hunter = HunterIn(item);
    const bool isPlayer = hunter.PlayerId == ServerCall::PlayerId();
    item_ = item;
    OnDataRef();

    constexpr int kWidest = 2 * NameRules::kWidest; // simulated hunters may have longer names than players
    Name->plain = true;
    // The list may still contain the player's old name and portrait.
    Name->text = NameRules::Clean(isPlayer ? Player::player->nickName : hunter.Name, kWidest);
    ScoreNum->text = Grouped(std::max(0, hunter.Value));
    ShowPicture(Icon, PortraitPath(isPlayer ? Player::player->HeadImage : hunter.Avatar));
    CellImage->color = isPlayer ? PlayerColor : Color;
}

void HunterRankSeasonEndCell::OnDataRef() {
    const int place = HunterIn(item_).Rank;
    const size_t medal = place >= 1 && place <= 3 ? static_cast<size_t>(place) - 1 : 3;
    for (size_t i = 0; i < RankImage.size(); ++i) RankImage[i]->object->SetActive(i == medal);
    RankText->object->SetActive(medal == 3);
    RankText->text = std::to_string(place);
    const auto& tier = static_cast<const HunterRankSeasonEndCellInfiniteData&>(*item_).tier;
    auto chest = Row<HuntingChest>(tier ? SeasonRules::ChestFor(*tier, place) : 0);
    ShowPicture(ChestIcon, chest ? kChestPictures.Of(chest->icon) : "");
}

void HunterRankSeasonEndCell::Stamp() {
    for (const Ref<Image>& badge : RankImage) {
        badge->transform->SetLocalScale(Vector3(1.6f));
        TweenScale(badge->transform, 1, 0.25f).Eased(Ease::OutBack);
    }
}

void HunterDivisionCell::OnUpdateData(InfiniteListScrollRect& list, const ListItem& item) {
    HunterRankSeasonEndCell::OnUpdateData(list, item);
    const auto& data = static_cast<const HunterRankSeasonEndCellInfiniteData&>(*item);
    constexpr SeasonEndState kOrder[] = {SeasonEndState::Up, SeasonEndState::Mid, SeasonEndState::Down};
    for (size_t i = 0; i < Zone.size(); ++i) {
        Zone[i]->SetActive(data.zone == kOrder[i]);
        ZoneHead[i]->SetActive(data.zone == kOrder[i] && data.room > 0);
    }
}

Places ShowLeaderboard(InfiniteListScrollRect& list, Leaderboard hunters,
                       const std::shared_ptr<HunterRank>& tier, int headingHeight) {
    std::ranges::stable_sort(hunters, [](const auto& a, const auto& b) { return a.Rank < b.Rank; });
    const auto& tiers = Table<HunterRank>().tableList();
    const std::string playerId = ServerCall::PlayerId();
    std::vector<ListItem> rows;
    int player = 0;
    SeasonEndState zone{};
    for (HunterRankDataInfo& hunter : hunters) {
        auto row = std::make_shared<HunterRankSeasonEndCellInfiniteData>();
        const int place = static_cast<int>(rows.size());
        if (hunter.PlayerId == playerId) player = place;
        if (headingHeight > 0 && tier) {
            row->zone = SeasonRules::AtEnd(tiers, tier->ID, place + 1).state;
            if (std::exchange(zone, row->zone) != row->zone) row->room = headingHeight;
        }
        row->hunter = std::move(hunter);
        row->tier = tier;
        rows.push_back(std::move(row));
    }
    Tweens::Kill(Ref(&list)); // `Climb` may still be running
    list.ClearData();
    list.AddDatas(rows);
    list.Centre(player);
    return {std::move(rows), player};
}

void Climb(const Ref<InfiniteListScrollRect>& list, const Places& places, int before) {
    const int first = std::min(before, static_cast<int>(places.hunters.size())) - 1;
    if (first <= places.player) return;
    std::vector<int> numbers;
    for (const ListItem& each : places.hunters) numbers.push_back(HunterIn(each).Rank);
    auto move = [=](float place) {
        const auto next = static_cast<size_t>(std::lround(place)), last = static_cast<size_t>(places.player);
        // The player is at index `next` now. The hunters whom they still have to pass are one place better
        // than at the end.
        for (size_t i = last + 1; i <= static_cast<size_t>(first); ++i)
            HunterIn(places.hunters[i]).Rank = numbers[i <= next ? i - 1 : i];
        HunterIn(places.hunters[last]).Rank = numbers[next];
        list->MoveData(places.hunters[last], place);
        list->Centre(static_cast<int>(next));
        list->RefData();
    };
    const auto from = static_cast<float>(first), to = static_cast<float>(places.player);
    move(from);
    TweenBetween(list, from, to, std::min(0.5f + 0.25f * (from - to), 1.6f), move)
        .Delay(0.6f)
        .Eased(Ease::InOutSine)
        .OnComplete([=, climber = places.hunters[static_cast<size_t>(places.player)]] {
            if (auto row = list->ElementOf(climber).As<HunterRankSeasonEndCell>()) row->Stamp();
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

Ladder ShowLadder(InfiniteListScrollRect& list, int tier) {
    const auto& tiers = Table<HunterRank>().tableList();
    Ladder ladder;
    for (auto each = tiers.rbegin(); each != tiers.rend(); ++each) {
        auto step = std::make_shared<LadderStep>();
        step->tier = *each;
        step->isPlayer = (*each)->ID == tier;
        step->isHighest = ladder.tiers.empty();
        step->isLowest = ladder.tiers.size() + 1 == tiers.size();
        if (step->isPlayer) ladder.player = static_cast<int>(ladder.tiers.size());
        ladder.tiers.push_back(std::move(step));
    }
    list.ClearData();
    list.AddDatas(ladder.tiers);
    list.Centre(std::max(0, ladder.player));
    return ladder;
}

} // namespace game
