// The tasks and kill bonuses of the proving mission's node 4, in which the people on the roof have to be
// shot.
#include <algorithm>

#include "game/battle/BattleAICtrl.h"
#include "game/campaign/arms/BulletInfo.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/campaign/levels/GameTaskItem.h"
#include "game/campaign/levels/KillWay.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/world/animals/AITransform.h"

using namespace game;

namespace proving {

namespace {

// ---- Tasks ----

std::vector<Ref<AIBase>> KeyPeople(bool isDead) {
    std::vector<Ref<AIBase>> keyPeople;
    if (const auto* roster = MissionBattle::Instance().animals)
        std::ranges::copy_if(
            roster->CurrentNodeAIs, std::back_inserter(keyPeople),
            [&](const Ref<AIBase>& each) { return each && each->AiInfo.isKey && each->isDead() == isDead; });
    return keyPeople;
}

class KillKeyAI : public GameTaskItem { // to kill all key people
  public:
    explicit KillKeyAI(const TaskItem& task) : GameTaskItem(task) {
        OnBattleStart = [] { // they stand at an edge, so they fall off it
            for (const Ref<AIBase>& person : KeyPeople(false))
                if (const Ref<HumanView> view = person->view().As<HumanView>()) view->aiDieWay = "AIFallDie";
        };
    }
    bool IsSuccess() override { return KeyPeople(false).empty() && !KeyPeople(true).empty(); }
    bool JudgeLastArrow(const std::vector<BulletInfo>& shots) override {
        const std::vector<Ref<AIBase>> livingKeyPeople = KeyPeople(false);
        if (livingKeyPeople.size() != 1) return false;
        const Ref<HumanBase> remainingPerson = livingKeyPeople.front().As<HumanBase>();
        return remainingPerson && std::ranges::any_of(shots, [&](const BulletInfo& shot) {
                   for (size_t i = 0; i < shot.targets.size(); ++i)
                       if (CreatureOf(shot.raycastHits[i]) == livingKeyPeople.front())
                           return remainingPerson->GetHurtDamage(shot.targets[i]->hitMaterial) >=
                                  remainingPerson->hp;
                   return false;
               });
    }
};

class HeadKillSomeBody : public GameTaskItem {
  public:
    using GameTaskItem::GameTaskItem;
    bool IsSuccess() override { return hasHeadKill_; }

  private:
    void OnAiDead(Ref<AIBase>, Ref<IHitObject> part, const std::vector<KillWayInfo>&) override {
        hasHeadKill_ = hasHeadKill_ || (part && part->hitMaterial == HitMaterial::Head);
    }
    bool hasHeadKill_ = false;
};

// ---- Kill bonuses ----

// In these classes, `IsTrue` returns whether the kill happened in that way.

class ThroughHead : public KillWayBase {
  public:
    bool IsTrue() override { return hitObject && hitObject->hitMaterial == HitMaterial::Head; }
};

class Remotekill : public KillWayBase {
  public:
    bool IsTrue() override {
        constexpr float kMinDistance = 40;
        const Ref<Role> hunter = Player::player->role;
        return hunter && AI->view() &&
               glm::distance(hunter->transform->Position(), AI->view()->transform->Position()) > kMinDistance;
    }
};

[[maybe_unused]] const bool areKillRulesRegistered =
    TaskKinds::Add<KillKeyAI>("KillKeyAI") && TaskKinds::Add<HeadKillSomeBody>("HeadKillSomeBody") &&
    KillWays::Add<ThroughHead>("ThroughHead") && KillWays::Add<Remotekill>("Remotekill");

} // namespace

} // namespace proving
