// The short way to a table's rows, to be read in the middle of a line, and to changes that belong together.
#pragma once

#include "game/data/DataMgr.h"

namespace game {

template <class T>
SqlService<T>& Table() {
    return DataMgr::Instance().GetSqlService<T>();
}

// A deal, such as a rifle for gold: the file keeps all that `work` writes or, when the game is killed in the
// middle, none of it. Look first whether the deal can be made: rows in memory don't go back, and are written
// with the next change when the disk was full. Uploads, windows and reports come after it.
inline void Together(const std::function<void()>& work) {
    DataMgr::Instance().Together(work);
}

// The row with this key, or none.
template <class T>
std::shared_ptr<T> Row(int ID) {
    return Table<T>().Where([ID](const T& row) { return row.ID == ID; });
}

} // namespace game
