// A list of record types, for code that does the same with every table of a database.
#pragma once

#include <cstddef>

namespace game {

template <class... T>
struct TableList {
    static constexpr size_t size = sizeof...(T);
    template <class F>
    static void ForEach(F&& visit) {
        (visit.template operator()<T>(), ...);
    }
};

} // namespace game
