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

const Ref<Role>& HuntersRole() {
    return Player::player->role;
}

void Zoom(float share, float seconds) {
    if (const Ref<PlayPreyAnim>& route = Hunt().CurPlayPreyAnim)
        HuntersRole()->gun->OpenScope(Lerp(route->AimValueMax, route->AimValueMin, share), seconds);
}

// Returns the point to aim at: `aimPoint`, or if that is null, a point beside the heart. `rings` is the
// offset from the heart, in rings. Moves the point ahead of the animal, farther for a distant one.
Vector3 Spot(const HuntAITransform& animal, const Ref<Transform>& aimPoint, Vector3 rings, Vector3 from) {
    if (aimPoint) {
        const Vector3 place = aimPoint->Position();
        const float ahead = animal.HuntingPrey ? animal.HuntingPrey->AiOffset : 0;
        return place + ahead * glm::distance(from, place) * animal.transform->Forward();
    }
    for (const Ref<HuntAnimalPart>& part : animal.AnimalParts)
        if (part && part->PartType == E_BodyPort::Heart && animal.HuntingPrey) {
            const Vector3 heart = part->transform->Position();
            const float ahead = animal.HuntingPrey->AiOffset * glm::distance(from, heart);
            return heart + rings * animal.HuntingPrey->HeartScore + ahead * animal.transform->Forward();
        }
    return animal.transform->Position();
}

bool IsClear(Vector3 from, Vector3 to) {
    return !Physics::Ray(from, to - from, glm::distance(from, to), Layers::Mask({"Default"}));
}

} // namespace

int RobotAim::calcRings(const HuntingAiLevel& level) {
    const int weights[] = {level.Weight1, level.Weight2, level.Weight3, level.Weight4, level.Weight5,
                           level.Weight6, level.Weight7, level.Weight8, level.Weight9, level.Weight10};
    int total = 0;
    for (int weight : weights) total += weight;
    int rolled = Random::Int(1, total);
    for (int ring = 1; ring <= 10; ++ring)
        if ((rolled -= weights[ring - 1]) < 1 && total > 0) return ring;
    return 1;
}

Ref<Transform> RobotAim::GetAimPoint(const HuntAITransform& animal, int ring) {
    const auto& places = ring > 8   ? animal.AimPoint910
                         : ring > 6 ? animal.AimPoint78
                         : ring > 4 ? animal.AimPoint56
                                    : animal.AimPoint34;
    return places.empty() ? nullptr : Random::Pick(places);
}

void RobotAim::StartShot(Ref<AIBase> animal) {
    ShootComplate();
    aiming_ = StartOnRoot(Aim(animal, calcRings(level_), data_));
}

void RobotAim::ShootComplate() {
    aiming_.Stop();
}

namespace {

// Makes the view follow `targetObj`, instead of the animal that the HUD locks on. The closer the zoom,
// the better the view keeps up.
class ViewLock {
  public:
    explicit ViewLock(const AIRobotData& data) : data_(data), targetObj(Create("TargetObj")) {
        EventCenter::Dispatch(ConstKey::Event_HunterRestLockSpeed, false, true);
        const auto rifle = HuntersRole()->HuntRifle();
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

    void Follow(Vector3 spot, float aimCurrentValue) {
        targetObj->transform->SetPosition(spot);
        if (auto rifle = rifle_.lock())
            rifle->addSpeed = Lerp(data_.MinSpeedAim, data_.MaxSpeedAim, aimCurrentValue);
        if (auto input = Input()) input->changSlider(aimCurrentValue);
    }

  private:
    static Ref<AimInput> Input() {
        auto hud = UIController::Instance().GetView<HuntHud>(WinName::HudUI);
        return hud ? hud->Input() : nullptr;
    }
    const AIRobotData& data_;
    const Ref<SceneObject> targetObj;
    std::weak_ptr<SniperGunHunt> rifle_;
};

struct ZoomStep {
    double at; // when the step begins, in real seconds
    float zoom, seconds;
};

// Returns the zoom at `time`, from 0 to 1.
float ZoomAt(double time, const std::vector<ZoomStep>& steps) {
    float zoom = 0.1f;
    for (const ZoomStep& step : steps)
        if (time > step.at)
            zoom = Lerp(zoom, step.zoom, Clamp01(static_cast<float>(time - step.at) / step.seconds));
    return zoom;
}

std::vector<ZoomStep> PlanZoom(const AIRobotData& data) {
    float zoom = Random::Float(data.MinAimValue1, data.MaxAimValue1);
    std::vector<ZoomStep> steps{{Time::realTime, zoom, Random::Float(data.MinAimTime1, data.MaxAimTime1)}};
    auto addStep = [&](float pause, float to, float seconds) {
        steps.push_back({steps.back().at + steps.back().seconds + pause, to, seconds});
    };
    zoom = std::min(1.0f, zoom + Random::Float(data.MinAimValue2, data.MaxAimValue2));
    addStep(Random::Float(data.MinPauseTime1, data.MaxPauseTime1), zoom,
            Random::Float(data.MinAimTime2, data.MaxAimTime2));
    if (zoom < 1 && Random::Float() > 0.4f)
        addStep(Random::Float(data.MinPauseTime3, data.MaxPauseTime3), 1,
                Random::Float(data.MinAimTime3, data.MaxAimTime3));
    return steps;
}

} // namespace

Routine RobotAim::Aim(Ref<AIBase> animal, int ring, AIRobotData data) {
    const float angle = Random::Float(0, 2 * std::numbers::pi_v<float>);
    const Vector3 rings = static_cast<float>(10 - ring) * Vector3(std::cos(angle), std::sin(angle), 0);
    auto isOver = [&] {
        return !HuntersRole() || !HuntersRole()->HuntRifle() || !animal || animal->isDead() ||
               !animal->aiView;
    };
    auto eye = [] { return HuntersRole()->camera->environCamera->transform; };
    Ref<Transform> aimPoint;
    auto spot = [&] { return Spot(*animal->aiView, aimPoint, rings, eye()->Position()); };
    auto sees = [&] { return IsClear(eye()->Position(), spot()); };

    co_await RealSeconds(Random::Float(data.MinDownSight, data.MaxDownSight));
    if (isOver()) co_return;
    aimPoint = GetAimPoint(*animal->aiView, ring);
    Zoom(0.1f, 0.1f);
    while (co_await RealSeconds(0.2f), !isOver() && !sees()) {
    }
    if (isOver()) co_return;

    ViewLock view(data);
    const std::vector<ZoomStep> steps = PlanZoom(data);
    const double fireTime = steps[0].at + Random::Float(data.MinShoot, data.MaxShoot);
    for (size_t next = 0; !isOver(); co_await NextFrame()) {
        if (next < steps.size() && Time::realTime >= steps[next].at) {
            Zoom(steps[next].zoom, steps[next].seconds);
            ++next;
        }
        view.Follow(spot(), ZoomAt(Time::realTime, steps));
        if (Time::realTime < fireTime || !HuntersRole()->ContainBuff(BuffID::GunAim) || !sees()) continue;
        Hunt().BulletStartPos = Vector2(HuntersRole()->camera->environCamera->camera->WorldToScreen(spot()));
        HuntersRole()->gun->Fire(Hunt().BulletStartPos);
        co_return;
    }
}

} // namespace game
