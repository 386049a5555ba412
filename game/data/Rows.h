// The short way to a table's rows, to be read in the middle of a line.
#pragma once

#include "game/data/DataMgr.h"

namespace game {

template <class T>
SqlService<T>& Table() {
    return DataMgr::Instance().GetSqlService<T>();
}

// The row with this key, or none.
template <class T>
std::shared_ptr<T> Row(int ID) {
    return Table<T>().Where([ID](const T& row) { return row.ID == ID; });
}

} // namespace game
