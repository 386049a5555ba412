// A way to kill that earns a bonus, such as "through the head". Each one derives from `KillWayBase` and
// registers itself by its `KillWay`. The game registers none; the tools that try out campaign battles do:
//
//     [[maybe_unused]] const bool isRegistered = KillWays::Add<ThroughHead>("ThroughHead");
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/core/Registry.h"
#include "game/data/config/GeneralTables.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class AIBase;

REFLECT_ENUM(KillWay, Remotekill = 1, AccidentalDeath, HiddenKill, Environmentalkiller, ThroughHead,
             FastShotKill, ThroughBody, LimbsKill, EagleKill)

class KillWayBase {
  public:
    virtual ~KillWayBase() = default;
    void InitData(KillWay way);

    Ref<AIBase> AI; // the victim, the part that was hit, and what hit it
    Ref<IHitObject> hitObject;
    Ref<IAttackObject> attackObject;
    KillWay killWay{};
    std::shared_ptr<KillWayData> data; // null: not in the table; such kills earn nothing
    virtual bool IsTrue() = 0;         // whether the kill happened this way
};
using KillWays = Registry<KillWayBase>;

// What a kill earns. Results of arithmetic on bonuses have a value, but no name.
struct Bonus {
    std::string name;
    float value = 0;
    std::string discription;
    int order = 0;

    Bonus() = default;
    explicit Bonus(float amount) : value(amount) {}
    explicit Bonus(const KillWayInfo& killWay)
        : name(killWay.name), value(static_cast<float>(killWay.bonus)), order(killWay.order) {}

    friend Bonus operator+(const Bonus& a, const Bonus& b) { return Bonus(a.value + b.value); }
    friend Bonus operator-(const Bonus& a, const Bonus& b) { return Bonus(a.value - b.value); }
    friend Bonus operator*(const Bonus& a, int factor) { return Bonus(a.value * static_cast<float>(factor)); }
    friend Bonus operator*(int factor, const Bonus& a) { return a * factor; }
    friend Bonus operator/(const Bonus& a, int divisor) {
        return Bonus(a.value / static_cast<float>(divisor));
    }
    int CompareTo(const Bonus& other) const { return (order > other.order) - (order < other.order); }
};

} // namespace game
