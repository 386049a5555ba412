#include "game/player/goods/Balances.h"

#include "game/data/Rows.h"

namespace game {

std::shared_ptr<Balance> StoredBalance::Row() const {
    return Table<Balance>().Where([this](const Balance& row) { return row.name == name_; });
}

template <class F>
void StoredBalance::Change(F&& change) {
    if (auto row = Row()) {
        change(*row);
        return Table<Balance>().Update(row);
    }
    Balance first;
    first.name = name_;
    change(first);
    Table<Balance>().Insert(first);
}

int64_t StoredBalance::Count() const {
    auto row = Row();
    return row ? row->count : 0;
}

void StoredBalance::SetCount(int64_t count) {
    Change([count](Balance& row) { row.count = count; });
}

DateTime StoredBalance::Since() const {
    auto row = Row();
    return row && row->since != 0 ? DateTime::FromUnix(static_cast<double>(row->since)).UtcToLocal()
                                  : DateTime();
}

void StoredBalance::SetSince(DateTime local) {
    const int64_t since = local == DateTime() ? 0 : static_cast<int64_t>(local.LocalToUtc().ToUnix());
    Change([since](Balance& row) { row.since = since; });
}

} // namespace game
