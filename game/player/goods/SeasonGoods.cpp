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
    auto passRow = Table<PlayerCheckPassActivity>().Where();
    return passRow ? passRow->CheckPassScore : 0;
}

void CheckPassScore::GetObjDirect(int64_t points) {
    const int64_t newCount = count() + points;
    OnOwnCountChanged.Raise(count(), newCount);
    Table<PlayerCheckPassActivity>().Update(nullptr, "CheckPassScore", newCount);
    GameDebug::Log("CheckPassScore = " + std::to_string(newCount));
}

// ---- Roles ----

static std::shared_ptr<RoleSuit> FindRoleRow(int roleID) {
    return Table<RoleSuit>().Where([roleID](const RoleSuit& row) { return row.RoleID == roleID; });
}

int64_t RoleGold::OwnCount() const {
    auto row = FindRoleRow(roleID);
    return row ? row->RoleGold : 0;
}

bool RoleGold::Spend(int64_t cost) {
    if (!JudgeEnough(cost)) return false;
    SetData(-cost);
    return true;
}

void RoleGold::SetData(int64_t countChange) {
    auto row = FindRoleRow(roleID);
    if (!row) {
        row = std::make_shared<RoleSuit>();
        row->RoleID = roleID;
        row = Table<RoleSuit>().Insert(row);
    }
    row->RoleGold += countChange;
    Table<RoleSuit>().Update(row);
    OnOwnCountChanged.Raise(row->RoleGold, row->RoleGold - countChange);
}

} // namespace game
