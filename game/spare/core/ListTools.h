// List functions that the standard library lacks.
#pragma once

#include <algorithm>
#include <any>
#include <array>
#include <deque>
#include <list>
#include <optional>
#include <queue>
#include <stdexcept>

#include "game/core/Util.h"

namespace game {

namespace Util {

template <class T, class F>
T Find(const std::vector<T>& list, F&& isMatch) { // T{} if none matches
    auto found = std::find_if(list.begin(), list.end(), isMatch);
    return found == list.end() ? T{} : *found;
}
template <class T>
bool IsNullOrEmpty(const std::vector<T>& list) { // also true if all its elements are null
    if constexpr (std::is_constructible_v<bool, T> && !std::is_arithmetic_v<T>)
        return std::none_of(list.begin(), list.end(), [](const T& each) { return bool(each); });
    else
        return list.empty();
}
template <class T>
void Clear(std::vector<T>& list) { // resets all elements but keeps the length
    std::fill(list.begin(), list.end(), T{});
}
template <class Map>
void Add(Map& map, const typename Map::value_type& pair) {
    if (!map.insert(pair).second) throw std::invalid_argument("a key is added twice");
}
template <class T>
void Move(std::vector<T>& list, const T& value, size_t targetIndex) {
    auto from = std::find(list.begin(), list.end(), value),
         to = list.begin() + static_cast<long>(targetIndex);
    if (from == list.end() || targetIndex >= list.size()) return;
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}
template <class T>
void RemoveBack(std::vector<T>& list, const T& value) {
    auto lastMatch = std::find(list.rbegin(), list.rend(), value);
    if (lastMatch != list.rend()) list.erase(std::next(lastMatch).base());
}

} // namespace Util

namespace ListTools {

template <class T, class F>
std::vector<T> FindAll(const std::vector<T>& list, F&& isMatch) {
    std::vector<T> matches;
    std::copy_if(list.begin(), list.end(), std::back_inserter(matches), isMatch);
    return matches;
}

template <class T>
bool IsAllNull(const std::vector<T>& list) {
    return Util::IsNullOrEmpty(list);
}

// Returns the element after the first `value`. With `loop`, the first element follows the last. Returns
// nothing if there is no such element, or if `value` isn't in the list.
template <class T>
std::optional<T> GetNext(const std::vector<T>& list, const T& value, bool loop) {
    auto found = std::find(list.begin(), list.end(), value);
    if (found == list.end()) return {};
    if (++found != list.end()) return *found;
    return loop ? std::optional(list.front()) : std::nullopt;
}
template <class T>
std::optional<T> GetPrevious(const std::vector<T>& list, const T& value, bool loop) {
    auto found = std::find(list.begin(), list.end(), value);
    if (found == list.end()) return {};
    if (found != list.begin()) return *--found;
    return loop ? std::optional(list.back()) : std::nullopt;
}

// Returns the elements, sorted. An element that doesn't hold a `T` becomes `T{}`.
template <class T>
std::vector<T> SortArr(const std::vector<std::any>& list) {
    std::vector<T> sortedValues;
    for (const std::any& each : list) {
        const T* value = std::any_cast<T>(&each);
        sortedValues.push_back(value ? *value : T{});
    }
    std::sort(sortedValues.begin(), sortedValues.end());
    return sortedValues;
}

// These two never pick the last of several elements. `Util::Random` picks any of them.
template <class T>
std::optional<T> Random(const std::list<T>& list) {
    if (list.empty()) return {};
    const int lastIndex = static_cast<int>(list.size()) - 1;
    return *std::next(list.begin(), Random::Int(0, lastIndex));
}
template <class T, class F>
std::optional<T> Random(const std::vector<T>& list, F&& isMatch) {
    const std::vector<T> matches = FindAll(list, isMatch);
    return Random(std::list<T>(matches.begin(), matches.end()));
}

} // namespace ListTools

namespace GameUtil {

template <class T>
bool IsNullOrEmpty(const std::vector<T>& list) {
    return Util::IsNullOrEmpty(list);
}

template <class E>
std::vector<std::string> GetItem() { // the names of all members of E
    std::vector<std::string> names;
    for (const auto& member : DescribeEnum(E{}).Members()) names.push_back(member.first);
    return names;
}

template <class T, class F>
void RemoveItem(std::vector<T>& list, F&& isMatch) { // removes only the first match
    if (auto found = std::find_if(list.begin(), list.end(), isMatch); found != list.end()) list.erase(found);
}

template <class T>
std::queue<T> ToQueue(const std::vector<T>& list) {
    return std::queue<T>(std::deque<T>(list.begin(), list.end()));
}

} // namespace GameUtil

namespace ListTools {

// Returns three lists: elements that were added, that stayed, and that were removed. Equal elements are
// matched one by one: from {1, 1} to {1}, one stays and one is removed.
template <class T>
std::array<std::vector<T>, 3> CompareList(const std::vector<T>& current, std::vector<T> next) {
    std::array<std::vector<T>, 3> changes;
    for (const T& each : current) {
        auto found = std::find(next.begin(), next.end(), each);
        changes[found == next.end() ? 2 : 1].push_back(each);
        if (found != next.end()) next.erase(found);
    }
    changes[0] = std::move(next);
    return changes;
}

// Rotates the list to the right, or to the left if `offect` is negative.
template <class T>
std::vector<T> OffectArray(std::vector<T> list, int offect) {
    if (list.empty()) return list;
    const int length = static_cast<int>(list.size());
    std::rotate(list.begin(), list.end() - (offect % length + length) % length, list.end());
    return list;
}

} // namespace ListTools

} // namespace game
