#include "game/player/goods/Balances.h"

#include "game/data/Rows.h"

namespace game {

std::shared_ptr<Balance> StoredBalance::FindRow() const {
    return Table<Balance>().Where([this](const Balance& row) { return row.name == name_; });
}

template <class F>
void StoredBalance::UpdateRow(F&& applyChange) {
    if (auto row = FindRow()) {
        applyChange(*row);
        return Table<Balance>().Update(row);
    }
    Balance newRow;
    newRow.name = name_;
    applyChange(newRow);
    Table<Balance>().Insert(newRow);
}

int64_t StoredBalance::Count() const {
    auto row = FindRow();
    return row ? row->count : 0;
}

void StoredBalance::SetCount(int64_t count) {
    UpdateRow([count](Balance& row) { row.count = count; });
}

DateTime StoredBalance::BelowMaxSince() const {
    auto row = FindRow();
    return row && row->since != 0 ? DateTime::FromUnix(static_cast<double>(row->since)).UtcToLocal()
                                  : DateTime();
}

void StoredBalance::SetBelowMaxSince(DateTime localTime) {
    const int64_t unixSeconds =
        localTime == DateTime() ? 0 : static_cast<int64_t>(localTime.LocalToUtc().ToUnix());
    UpdateRow([unixSeconds](Balance& row) { row.since = unixSeconds; });
}

} // namespace game
