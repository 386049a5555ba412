#include "game/campaign/arms/OlderScore.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/data/config/WorldTables.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "game/world/animals/HuntPreyAnim.h"

namespace game::older {

REGISTER_COMPONENT(ScoredPart)

float CalcRing(const HuntingPrey& prey, std::span<const RingCenter> centers, Vector3 point) {
    if (centers.empty()) return 0;
    const RingCenter& nearestCenter = *std::ranges::min_element(
        centers, {}, [point](const RingCenter& each) { return glm::distance(each.Position, point); });
    const bool isBrain = nearestCenter.PartType == E_BodyPort::Brain;
    const float centerRadius = isBrain ? prey.BrainFloor : prey.HeartFloor;
    const float ringWidth = isBrain ? prey.BrainScore : prey.HeartScore;
    if (ringWidth <= 0) return 0;
    return std::clamp(10 - (glm::distance(nearestCenter.Position, point) - centerRadius) / ringWidth, 0.f,
                      10.f);
}

float GetDamagePrecent(E_BodyPort part, const HuntingPrey& prey) {
    switch (part) {
    case E_BodyPort::None: return 0;
    case E_BodyPort::Head:
    case E_BodyPort::Heart: return prey.k3;
    case E_BodyPort::Lung: return prey.k2;
    default: return prey.k1;
    }
}

float ScorePrcent(E_BodyPort part) {
    switch (part) {
    case E_BodyPort::Brain:
    case E_BodyPort::Heart: return 1;
    case E_BodyPort::Lung: return 0.8f;
    default: return 0.6f;
    }
}

void ScoredPart::OnCreated() {
    if (const Ref<HuntAnimalPart> part = Get<HuntAnimalPart>()) OnPartChange(part->PartType);
}

bool ScoredPart::OnPartChange(E_BodyPort partType) {
    ScorePrcent = older::ScorePrcent(partType);
    return true;
}

float ScoredPart::CalcRing(Vector3 point) const {
    const Ref<HuntAnimalPart> part = Get<HuntAnimalPart>();
    if (!part || !part->HuntAiTransform || !part->HuntAiTransform->HuntingPrey) return 0;
    std::vector<RingCenter> centers;
    auto addCenter = [&centers](const HuntAnimalPart& each) {
        centers.push_back({each.PartType, each.transform->Position()});
    };
    if (ScoreCenter)
        addCenter(*ScoreCenter);
    else
        for (const Ref<HuntAnimalPart>& each : part->HuntAiTransform->AnimalParts)
            if (each && each->IsRed()) addCenter(*each);
    return older::CalcRing(*part->HuntAiTransform->HuntingPrey, centers, point);
}

Score CalcScore(const HuntingPrey& prey, int shotCount, float averageRing, const ShotPower& power) {
    const Score score{prey.KillScore * (1 - prey.KillScoreK * static_cast<float>(shotCount - 1)) *
                          (power.KillBonus + 1),
                      static_cast<float>(prey.UnitScore) * averageRing * (power.ScoreAdd + 1)};
    GameDebug::Log(
        FormatText("Calc Score fireCount={0} aveRing={1} weaponAdd={2} scoreUnit={3} scoreKill={4} "
                   "scorePrecision={5}",
                   shotCount, averageRing, power.ScoreAdd, prey.UnitScore, score.Kill, score.Precision));
    return score;
}

// ---- Animals without a route ----

std::shared_ptr<AnimationClip> RandIdleAnim(const HuntAITransform& animal) {
    const Ref<HuntPreyAnim> preyAnim = animal.Get<HuntPreyAnim>();
    static const std::vector<std::string> idleClipNames{"Stand_Idle", "Stand_Breathing", "Sitting_Idle",
                                                        "Lying_Idle"};
    return preyAnim ? preyAnim->GetAnimClip(Random::Pick(idleClipNames)) : nullptr;
}

void PlayDieAnim(HuntAITransform& animal) {
    constexpr float kFadeSeconds = 0.2f;
    const Ref<HuntPreyAnim> preyAnim = animal.Get<HuntPreyAnim>();
    if (preyAnim && animal.Anim) animal.Anim->Play(preyAnim->GetAnimClip("Death_Stand"), kFadeSeconds);
}

} // namespace game::older
