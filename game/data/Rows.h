// Shorthands for `DataMgr`: the rows of a table, and changes that belong together.
#pragma once

#include "game/data/DataMgr.h"

namespace game {

template <class T>
SqlService<T>& Table() {
    return DataMgr::Instance().GetSqlService<T>();
}

// Saves all changes that `work` makes in one transaction, such as a new rifle and the gold that it costs.
// Check first that everything can be done: rows in memory aren't rolled back and, if the disk is full, are
// written with the next change. Do uploads, windows and reports afterwards.
inline void InTransaction(const std::function<void()>& work) {
    DataMgr::Instance().InTransaction(work);
}

// Returns the row with this ID, or null.
template <class T>
std::shared_ptr<T> Row(int ID) {
    return Table<T>().Where([ID](const T& row) { return row.ID == ID; });
}

} // namespace game
