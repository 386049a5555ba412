// The random numbers of the game, except for IDs and keys. The same seed gives the same numbers, so that a
// hunt can be repeated.
#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace engine {

class Random {
  public:
    static void Seed(uint64_t seed);

    static int Int(int from, int to);                 // excludes `to`; returns `from` if the range is empty
    static int IntInclusive(int from, int to);        // includes both ends
    static float Float(float from = 0, float to = 1); // includes both ends
    static double Double(double from = 0, double to = 1);

    // `list` must not be empty.
    template <class T>
    static const T& Pick(const std::vector<T>& list) {
        return list[static_cast<std::size_t>(Int(0, static_cast<int>(list.size())))];
    }

  private:
    static uint64_t NextNumber();
};

} // namespace engine
