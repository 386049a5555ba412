// Shared by the windows about ranks: a tier with its stars, the rows of a leaderboard, and the ladder of all
// tiers.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"
#include "game/progression/rank/Leaderboard.h"
#include "game/ui/widgets/InfiniteListScrollRect.h"

namespace game {

struct HunterRank;

// ---- A tier ----

using Stars = std::vector<Ref<SceneObject>>;
void ShowStars(const Stars& stars, int count); // one in the middle, two at the sides, or all three
void ShowTier(const HunterRank& tier, const Ref<Image>& picture, const Stars& stars,
              const Ref<Text>& name = {});

// Returns the path of a portrait's picture, or of the default one if the tables don't contain the name: the
// server may send any text.
std::string PortraitPath(const std::string& portraitName);

// ---- A leaderboard ----

class HunterRankSeasonEndCellInfiniteData : public InfiniteListData {
  public:
    HunterRankDataInfo hunter;
    std::shared_ptr<HunterRank> tier; // has the chests for the best places
    SeasonEndState zone{};            // what happens to this place at the season's end
};

class HunterRankSeasonEndCell : public InfiniteListElement {
  public:
    Ref<Image> Icon, ChestIcon, CellImage;
    std::vector<Ref<Image>> RankImage; // gold, silver and bronze, then the badge with the number
    Ref<Text> RankText, Name, ScoreNum;
    Color PlayerColor, Color;

    void OnUpdateData(InfiniteListScrollRect& list, const ListItem& item) override;
    void OnDataRef() override; // shows the place, which `PlayClimb` changes
    void StampBadge();         // animates the badge when the player has reached the place

    REFLECT(HunterRankSeasonEndCell, InfiniteListElement, Icon, ChestIcon, CellImage, RankImage, RankText,
            Name, ScoreNum, PlayerColor, Color)

  private:
    ListItem item_; // the row that this cell shows
};

// A leaderboard row with the headings and colours of the zones: hunters who move up, stay or move down.
class HunterDivisionCell : public HunterRankSeasonEndCell {
  public:
    std::vector<Ref<SceneObject>> Zone, ZoneHead; // in the order up, stays, down

    void OnUpdateData(InfiniteListScrollRect& list, const ListItem& item) override;

    REFLECT(HunterDivisionCell, HunterRankSeasonEndCell, Zone, ZoneHead)
};

struct LeaderboardRows {
    std::vector<ListItem> rows;
    int playerIndex = 0;
};
// Fills the list and scrolls to the player. `headingHeight`: height of the heading above each zone, 0 = no
// zones.
LeaderboardRows ShowLeaderboard(InfiniteListScrollRect& list, Leaderboard hunters,
                                const std::shared_ptr<HunterRank>& tier, int headingHeight = 0);
// Animates the player's climb to their new place. `oldPlace`: 1 = the top.
void PlayClimb(const Ref<InfiniteListScrollRect>& list, const LeaderboardRows& leaderboard, int oldPlace);

// ---- The ladder ----

class HunterRankCell : public InfiniteListElement {
  public:
    Ref<Image> Head, Rank, Logo; // the player's portrait; the tier's badge; the plate behind the badge
    Ref<Text> RankName, RankAddNum;
    Ref<SceneObject> ArrowUp, Arrow; // the lines to the tiers above and below
    Stars Star;
    Ref<SceneObject> RankUpEffect, RankDownEffect;

    void OnUpdateData(InfiniteListScrollRect& list, const ListItem& item) override;

    REFLECT(HunterRankCell, InfiniteListElement, Head, Rank, Logo, RankName, RankAddNum, ArrowUp, Arrow, Star,
            RankUpEffect, RankDownEffect)
};

struct Ladder {
    std::vector<ListItem> rows;
    int playerIndex = -1; // index of the player's tier, -1 = not found
};
// Lists all tiers, the highest first, puts the player's portrait on their tier and scrolls there.
Ladder ShowLadder(InfiniteListScrollRect& list, int playerTierId);

} // namespace game
