#include "game/duel/robot/RobotAim.h"

#include <algorithm>
#include <numbers>
#include <vector>

#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/HuntHud.h"
#include "game/core/EventCenter.h"
#include "game/core/Singleton.h"
#include "game/core/WinName.h"
#include "game/gun/Role.h"
#include "game/gun/SniperGunHunt.h"
#include "game/player/Player.h"
#include "game/ui/windows/UIController.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"
#include "game/world/animals/PlayPreyAnim.h"

namespace game {

namespace {

// The same figure is used by both hunters, in turn.
const Ref<Role>& RivalsRole() {
    return Player::player->role;
}

void ZoomTo(float zoomFraction, float seconds) {
    if (const Ref<PlayPreyAnim>& route = Hunt().CurPlayPreyAnim)
        RivalsRole()->gun->OpenScope(Lerp(route->AimValueMax, route->AimValueMin, zoomFraction), seconds);
}

// Returns the point to aim at: `aimPoint`, or if that is null, a point beside the heart. `offsetInRings` is
// the offset from the heart, in rings. Moves the point ahead of the animal, farther for a distant one.
Vector3 TargetPoint(const HuntAITransform& animal, const Ref<Transform>& aimPoint, Vector3 offsetInRings,
                    Vector3 eyePosition) {
    if (aimPoint) {
        const Vector3 aimPosition = aimPoint->Position();
        const float leadPerMetre = animal.HuntingPrey ? animal.HuntingPrey->AiOffset : 0;
        return aimPosition +
               leadPerMetre * glm::distance(eyePosition, aimPosition) * animal.transform->Forward();
    }
    for (const Ref<HuntAnimalPart>& part : animal.AnimalParts)
        if (part && part->PartType == E_BodyPort::Heart && animal.HuntingPrey) {
            const Vector3 heartPosition = part->transform->Position();
            const float leadDistance =
                animal.HuntingPrey->AiOffset * glm::distance(eyePosition, heartPosition);
            return heartPosition + offsetInRings * animal.HuntingPrey->HeartScore +
                   leadDistance * animal.transform->Forward();
        }
    return animal.transform->Position();
}

bool IsLineClear(Vector3 from, Vector3 to) {
    return !Physics::Ray(from, to - from, glm::distance(from, to), Layers::Mask({"Default"}));
}

} // namespace

int RobotAim::calcRings(const HuntingAiLevel& aiLevel) {
    const int weights[] = {aiLevel.Weight1, aiLevel.Weight2, aiLevel.Weight3, aiLevel.Weight4,
                           aiLevel.Weight5, aiLevel.Weight6, aiLevel.Weight7, aiLevel.Weight8,
                           aiLevel.Weight9, aiLevel.Weight10};
    int totalWeight = 0;
    for (int weight : weights) totalWeight += weight;
    int roll = Random::Int(1, totalWeight);
    for (int ring = 1; ring <= 10; ++ring)
        if ((roll -= weights[ring - 1]) < 1 && totalWeight > 0) return ring;
    return 1;
}

Ref<Transform> RobotAim::GetAimPoint(const HuntAITransform& animal, int ring) {
    const auto& aimPoints = ring > 8   ? animal.AimPoint910
                            : ring > 6 ? animal.AimPoint78
                            : ring > 4 ? animal.AimPoint56
                                       : animal.AimPoint34;
    return aimPoints.empty() ? nullptr : Random::Pick(aimPoints);
}

void RobotAim::StartShot(Ref<AIBase> animal) {
    ShootComplate();
    aimRoutine_ = StartOnRoot(AimAndFire(animal, calcRings(aiLevel_), aimSettings_));
}

void RobotAim::ShootComplate() {
    aimRoutine_.Stop();
}

namespace {

// Makes the view follow `targetObj`, instead of the animal that the HUD locks on. The closer the zoom,
// the better the view keeps up.
class ViewLock {
  public:
    explicit ViewLock(const AIRobotData& aimSettings)
        : aimSettings_(aimSettings), targetObj(Create("TargetObj")) {
        EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, false, true);
        const auto rifle = RivalsRole()->HuntRifle();
        rifle->_AngleSpeed = 0;
        rifle->LockTarget(targetObj->transform);
        rifle_ = rifle;
        if (auto input = Input()) input->OnDragCb(Vector2(0), true);
    }
    ~ViewLock() {
        if (auto rifle = rifle_.lock()) rifle->LockTarget(nullptr);
        EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, true, true);
        Destroy(targetObj);
    }
    ViewLock(const ViewLock&) = delete;

    void Follow(Vector3 targetPosition, float zoomFraction) {
        targetObj->transform->SetPosition(targetPosition);
        if (auto rifle = rifle_.lock())
            rifle->addSpeed = Lerp(aimSettings_.MinSpeedAim, aimSettings_.MaxSpeedAim, zoomFraction);
        if (auto input = Input()) input->changSlider(zoomFraction);
    }

  private:
    static Ref<AimInput> Input() {
        auto hud = UIController::Instance().GetView<HuntHud>(WinName::HudUI);
        return hud ? hud->Input() : nullptr;
    }
    const AIRobotData& aimSettings_;
    const Ref<SceneObject> targetObj;
    std::weak_ptr<SniperGunHunt> rifle_;
};

struct ZoomStep {
    double startTime; // when the step begins, in real seconds
    float zoom, seconds;
};

// Returns the zoom at `time`, from 0 to 1.
float ZoomAt(double time, const std::vector<ZoomStep>& steps) {
    float zoom = 0.1f;
    for (const ZoomStep& step : steps)
        if (time > step.startTime)
            zoom = Lerp(zoom, step.zoom, Clamp01(static_cast<float>(time - step.startTime) / step.seconds));
    return zoom;
}

std::vector<ZoomStep> PlanZoom(const AIRobotData& aimSettings) {
    float zoom = Random::Float(aimSettings.MinAimValue1, aimSettings.MaxAimValue1);
    std::vector<ZoomStep> steps{
        {Time::realTime, zoom, Random::Float(aimSettings.MinAimTime1, aimSettings.MaxAimTime1)}};
    auto addStep = [&](float pauseSeconds, float targetZoom, float seconds) {
        steps.push_back({steps.back().startTime + steps.back().seconds + pauseSeconds, targetZoom, seconds});
    };
    zoom = std::min(1.0f, zoom + Random::Float(aimSettings.MinAimValue2, aimSettings.MaxAimValue2));
    addStep(Random::Float(aimSettings.MinPauseTime1, aimSettings.MaxPauseTime1), zoom,
            Random::Float(aimSettings.MinAimTime2, aimSettings.MaxAimTime2));
    if (zoom < 1 && Random::Float() > 0.4f)
        addStep(Random::Float(aimSettings.MinPauseTime3, aimSettings.MaxPauseTime3), 1,
                Random::Float(aimSettings.MinAimTime3, aimSettings.MaxAimTime3));
    return steps;
}

} // namespace

Routine RobotAim::AimAndFire(Ref<AIBase> animal, int ring, AIRobotData aimSettings) {
    const float angle = Random::Float(0, 2 * std::numbers::pi_v<float>);
    const Vector3 offsetInRings =
        static_cast<float>(10 - ring) * Vector3(std::cos(angle), std::sin(angle), 0);
    auto isAimingOver = [&] {
        return !RivalsRole() || !RivalsRole()->HuntRifle() || !animal || animal->isDead() || !animal->aiView;
    };
    auto cameraTransform = [] { return RivalsRole()->camera->environCamera->transform; };
    Ref<Transform> aimPoint;
    auto targetPoint = [&] {
        return TargetPoint(*animal->aiView, aimPoint, offsetInRings, cameraTransform()->Position());
    };
    auto isTargetVisible = [&] { return IsLineClear(cameraTransform()->Position(), targetPoint()); };

    co_await RealSeconds(Random::Float(aimSettings.MinDownSight, aimSettings.MaxDownSight));
    if (isAimingOver()) co_return;
    aimPoint = GetAimPoint(*animal->aiView, ring);
    ZoomTo(0.1f, 0.1f);
    while (co_await RealSeconds(0.2f), !isAimingOver() && !isTargetVisible()) {
    }
    if (isAimingOver()) co_return;

    ViewLock viewLock(aimSettings);
    const std::vector<ZoomStep> steps = PlanZoom(aimSettings);
    const double fireTime = steps[0].startTime + Random::Float(aimSettings.MinShoot, aimSettings.MaxShoot);
    for (size_t nextStepIndex = 0; !isAimingOver(); co_await NextFrame()) {
        if (nextStepIndex < steps.size() && Time::realTime >= steps[nextStepIndex].startTime) {
            ZoomTo(steps[nextStepIndex].zoom, steps[nextStepIndex].seconds);
            ++nextStepIndex;
        }
        viewLock.Follow(targetPoint(), ZoomAt(Time::realTime, steps));
        if (Time::realTime < fireTime || !RivalsRole()->ContainBuff(BuffID::GunAim) || !isTargetVisible())
            continue;
        Hunt().BulletStartPos =
            Vector2(RivalsRole()->camera->environCamera->camera->WorldToScreen(targetPoint()));
        RivalsRole()->gun->Fire(Hunt().BulletStartPos);
        co_return;
    }
}

} // namespace game
