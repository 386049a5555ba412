#include "game/player/goods/SeasonGoods.h"

#include "game/core/GameDebug.h"
#include "game/data/Rows.h"
#include "game/data/player/ArsenalTables.h"
#include "game/data/player/TaskTables.h"

namespace game {

bool EventPoints::Spend(int64_t cost) {
    if (!JudgeEnough(cost)) return false;
    OnOwnCountChanged.Raise(count(), count() - cost);
    InTransaction([&] {
        AddCost(cost);
        Add(-cost);
    });
    return true;
}

// ---- The season pass ----

int64_t CheckPassScore::count() const {
    auto pass = Table<PlayerCheckPassActivity>().Where();
    return pass ? pass->CheckPassScore : 0;
}

void CheckPassScore::GetObjDirect(int64_t more) {
    const int64_t now = count() + more;
    OnOwnCountChanged.Raise(count(), now);
    Table<PlayerCheckPassActivity>().Update(nullptr, "CheckPassScore", now);
    GameDebug::Log("CheckPassScore = " + std::to_string(now));
}

// ---- Roles ----

static std::shared_ptr<RoleSuit> RowOf(int role) {
    return Table<RoleSuit>().Where([role](const RoleSuit& row) { return row.RoleID == role; });
}

int64_t RoleGold::OwnCount() const {
    auto row = RowOf(roleID);
    return row ? row->RoleGold : 0;
}

bool RoleGold::Spend(int64_t cost) {
    if (!JudgeEnough(cost)) return false;
    SetData(-cost);
    return true;
}

void RoleGold::SetData(int64_t count) {
    auto row = RowOf(roleID);
    if (!row) {
        row = std::make_shared<RoleSuit>();
        row->RoleID = roleID;
        row = Table<RoleSuit>().Insert(row);
    }
    row->RoleGold += count;
    Table<RoleSuit>().Update(row);
    OnOwnCountChanged.Raise(row->RoleGold, row->RoleGold - count);
}

} // namespace game
