// What Util lacks on lists.
#pragma once

#include <any>
#include <array>
#include <deque>
#include <list>
#include <optional>
#include <queue>

#include "game/core/Util.h"

namespace game {

namespace ListTools {

template <class T, class F>
std::vector<T> FindAll(const std::vector<T>& list, F&& fits) {
    std::vector<T> found;
    std::copy_if(list.begin(), list.end(), std::back_inserter(found), fits);
    return found;
}

template <class T>
bool IsAllNull(const std::vector<T>& list) {
    return Util::IsNullOrEmpty(list);
}

// The element behind the first `value`. `loop`: behind the last comes the first. None at an end, nor for a
// value that isn't there.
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

// Elements of other types become an empty T.
template <class T>
std::vector<T> SortArr(const std::vector<std::any>& list) {
    std::vector<T> sorted;
    for (const std::any& each : list) {
        const T* fitting = std::any_cast<T>(&each);
        sorted.push_back(fitting ? *fitting : T{});
    }
    std::sort(sorted.begin(), sorted.end());
    return sorted;
}

// These two never draw the last of several. Util.h draws evenly.
template <class T>
std::optional<T> Random(const std::list<T>& list) {
    if (list.empty()) return {};
    const int last = static_cast<int>(list.size()) - 1;
    return *std::next(list.begin(), engine::Random::Int(0, last));
}
template <class T, class F>
std::optional<T> Random(const std::vector<T>& list, F&& fits) {
    const std::vector<T> found = FindAll(list, fits);
    return Random(std::list<T>(found.begin(), found.end()));
}

} // namespace ListTools

namespace GameUtil {

template <class T>
bool IsNullOrEmpty(const std::vector<T>& list) {
    return Util::IsNullOrEmpty(list);
}

template <class E>
std::vector<std::string> GetItem() { // the names of an enumeration
    std::vector<std::string> names;
    for (const auto& member : DescribeEnum(E{}).Members()) names.push_back(member.first);
    return names;
}

template <class T, class F>
void RemoveItem(std::vector<T>& list, F&& fits) { // the first that fits
    if (auto found = std::find_if(list.begin(), list.end(), fits); found != list.end()) list.erase(found);
}

template <class T>
std::queue<T> ToQueue(const std::vector<T>& list) {
    return std::queue<T>(std::deque<T>(list.begin(), list.end()));
}

} // namespace GameUtil

namespace ListTools {

// What came, what stayed, what went. An element that is there twice stays once for each time.
template <class T>
std::array<std::vector<T>, 3> CompareList(const std::vector<T>& current, std::vector<T> next) {
    std::array<std::vector<T>, 3> parts;
    for (const T& each : current) {
        auto found = std::find(next.begin(), next.end(), each);
        parts[found == next.end() ? 2 : 1].push_back(each);
        if (found != next.end()) next.erase(found);
    }
    parts[0] = std::move(next);
    return parts;
}

template <class T>
std::vector<T> OffectArray(std::vector<T> list, int offect) { // turned to the right, below 0 to the left
    if (list.empty()) return list;
    const int length = static_cast<int>(list.size());
    std::rotate(list.begin(), list.end() - (offect % length + length) % length, list.end());
    return list;
}

} // namespace ListTools

} // namespace game
