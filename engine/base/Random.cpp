#include "engine/base/Random.h"

namespace engine {

namespace {
uint64_t generatorState = 0x9E3779B97F4A7C15u;
}

void Random::Seed(uint64_t seed) {
    generatorState = seed;
}

// splitmix64: small, fast, and works with any seed.
uint64_t Random::NextNumber() {
    uint64_t bits = (generatorState += 0x9E3779B97F4A7C15u);
    bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9u;
    bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EBu;
    return bits ^ (bits >> 31);
}

int Random::Int(int from, int to) {
    return to <= from ? from : IntInclusive(from, to - 1);
}

int Random::IntInclusive(int from, int to) {
    if (to <= from) return from;
    uint64_t valueCount = static_cast<uint64_t>(static_cast<int64_t>(to) - from) + 1;
    return static_cast<int>(from + static_cast<int64_t>(NextNumber() % valueCount));
}

double Random::Double(double from, double to) {
    return from +
           (to - from) * (static_cast<double>(NextNumber() >> 11) / static_cast<double>((1ull << 53) - 1));
}

float Random::Float(float from, float to) {
    return static_cast<float>(Double(from, to));
}

} // namespace engine
