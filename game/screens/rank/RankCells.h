// What the windows about ranks have in common: a tier with its stars, the hunters of a leaderboard, and the
// ladder of all tiers.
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

// A portrait of our own: others may send any name for theirs.
std::string PortraitPath(const std::string& portrait);

// ---- A leaderboard ----

class HunterRankSeasonEndCellInfiniteData : public InfiniteListData {
  public:
    HunterRankDataInfo hunter;
    std::shared_ptr<HunterRank> tier; // its chests belong to the best places
    SeasonEndState zone{};            // what the season's end brings a hunter at that place
};

class HunterRankSeasonEndCell : public InfiniteListElement {
  public:
    Ref<Image> Icon, ChestIcon, CellImage;
    std::vector<Ref<Image>> RankImage; // gold, silver and bronze, then the badge with the number
    Ref<Text> RankText, Name, ScoreNum;
    engine::Color PlayerColor, Color;

    void OnUpdateData(InfiniteListScrollRect& list, const ListItem& item) override;
    void OnDataRef() override; // another place
    void Stamp();              // the place is the player's now

    REFLECT(HunterRankSeasonEndCell, InfiniteListElement, Icon, ChestIcon, CellImage, RankImage, RankText,
            Name, ScoreNum, PlayerColor, Color)

  private:
    ListItem item_;
};

// The same between the lines that tell who moves up, stays and moves down.
class HunterDivisionCell : public HunterRankSeasonEndCell {
  public:
    std::vector<Ref<SceneObject>> Zone, ZoneHead; // in the order up, stays, down

    void OnUpdateData(InfiniteListScrollRect& list, const ListItem& item) override;

    REFLECT(HunterDivisionCell, HunterRankSeasonEndCell, Zone, ZoneHead)
};

// Fills a list and brings the player into its middle. `headRoom`: of the line above each zone; 0: no zones.
struct Places {
    std::vector<ListItem> hunters;
    int player = 0;
};
Places ShowLeaderboard(InfiniteListScrollRect& list, Leaderboard hunters,
                       const std::shared_ptr<HunterRank>& tier, int headRoom = 0);
// The player climbs past the others, from the place that he had before.
void Climb(const Ref<InfiniteListScrollRect>& list, const Places& places, int before);

// ---- The ladder ----

class HunterRankCell : public InfiniteListElement {
  public:
    Ref<Image> Head, Rank, Logo; // the player's portrait; the tier's badge on its plate
    Ref<Text> RankName, RankAddNum;
    Ref<SceneObject> ArrowUp, Arrow; // the rail to the tiers above and below
    Stars Star;
    Ref<SceneObject> RankUpEffect, RankDownEffect;

    void OnUpdateData(InfiniteListScrollRect& list, const ListItem& item) override;

    REFLECT(HunterRankCell, InfiniteListElement, Head, Rank, Logo, RankName, RankAddNum, ArrowUp, Arrow, Star,
            RankUpEffect, RankDownEffect)
};

// All tiers, the highest first, with the player's portrait on that one, in the middle. Returns the ladder and
// the place of that tier on it; -1 when there is no such tier.
struct Ladder {
    std::vector<ListItem> tiers;
    int player = -1;
};
Ladder ShowLadder(InfiniteListScrollRect& list, int tier);

} // namespace game
