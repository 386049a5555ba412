// The way to a table's rows, short enough to be read in the middle of a line.
#pragma once

#include "game/data/DataMgr.h"

namespace game {

template <class T>
SqlService<T>& Table() {
    return DataMgr::Instance().GetSqlService<T>();
}

} // namespace game
