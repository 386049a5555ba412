#include "game/ui/windows/UIGameData.h"

#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"

namespace game {

static int TalentPrice(SqlText Constant::* column) {
    constexpr int kTalentPriceRow = 9;
    auto row = Row<Constant>(kTalentPriceRow);
    return row ? Util::ToInt((*row).*column) : 0;
}

int UIGameData::TalentBuyBaseGold() {
    if (talentBuyBaseGold == 0) talentBuyBaseGold = TalentPrice(&Constant::value2);
    return talentBuyBaseGold;
}

int UIGameData::TalentBuyAddGold() {
    if (talentBuyAddGold == 0) talentBuyAddGold = TalentPrice(&Constant::value3);
    return talentBuyAddGold;
}

} // namespace game
