// Script steps that hunt:
//
//     shoot PART    one steady shot at the Head, Brain, Heart, Lung or Body of the animal in view
//     hunt SKILL    all of the player's turns, until the match has its result
//
// Skill 0 misses most of the time, 100 shoots like a master.
#include "engine/program/Script.h"
#include "game/duel/hunter/Hunter.h"

namespace game {

namespace {

constexpr int kMasterSkill = 100;

Routine ShootPart(Program&, const Script::Step& step) {
    long long bodyPart = 0;
    if (!DescribeEnum(E_BodyPort{}).Find(step.name, bodyPart) || bodyPart == 0)
        throw ScriptError(step.where + ": an animal has no such part");
    co_await Script::KeepTrying(step, Hunter::WhyItCantAim);
    Hunter hunter(HunterKind::Steady, kMasterSkill);
    co_await hunter.Shoot(static_cast<E_BodyPort>(bodyPart));
}

Routine HuntWithSkill(Program&, const Script::Step& step) {
    Hunter hunter(HunterKind::Steady, static_cast<int>(step.numbers[0]));
    co_await hunter.TakeTurns();
}

[[maybe_unused]] const bool kAreStepsRegistered =
    Script::Register("shoot", 0, ShootPart) && Script::Register("hunt", 1, HuntWithSkill);

} // namespace

} // namespace game
