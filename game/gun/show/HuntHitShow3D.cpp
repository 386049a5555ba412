#include "game/gun/show/HuntHitShow3D.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "engine/render/Environment.h"
#include "engine/render/Painter.h"
#include "engine/render/models/SkinnedMeshRenderer.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/gun/HuntBullet.h"
#include "game/gun/hit/HitResolution.h"
#include "game/presentation/effects/EffectController.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"

namespace game {

REGISTER_COMPONENT(HuntHitShow3D)

namespace {

constexpr int kLayerShow = 9;     // "3DUI", which no other camera draws
constexpr float kRayLength = 10;  // metres; length of the rays that look for the animal's parts
constexpr float kShoulder = 0.2f; // metres behind, above and beside the bullet, for `KillCamera::Flight`
constexpr float kNear = 2;        // metres; a bullet farther from the camera is drawn larger
// The camera changes sides if `DistanceBeforeHead` is lower there by more than this share of `CameraOffset`.
constexpr float kHidden = 0.05f;
constexpr float kNape = 40;         // degrees around straight behind that count as a view from behind
constexpr float kLongestInside = 2; // longest flight from the skin to the organ, in seconds

void PutOnStage(SceneObject& object) {
    object.layer = kLayerShow;
    for (SceneObject* child : object.Children()) PutOnStage(*child);
}

float SignedAngle(Vector3 from, Vector3 to) {
    return glm::cross(from, to).y < 0 ? -Angle(from, to) : Angle(from, to);
}

// Returns the tint that gives a landscape painted in daylight the light of the current hunt.
Color CurrentLightTint() {
    const std::shared_ptr<Environment> now = Environment::Current();
    // Compares the light of this hunt with that of a clear morning. The exponent darkens the result further,
    // because the painted sky is bright.
    auto share = [&](float sky, float sun, float morning) {
        return std::pow((sky + sun * now->sunStrength / 2) / morning, 1.6f);
    };
    return {share(now->sky.r, now->sun.r, 1.08f), share(now->sky.g, now->sun.g, 1.07f),
            share(now->sky.b, now->sun.b, 1.02f), 1};
}

} // namespace

// ---- Preparing ----

void HuntHitShow3D::Init(bool test) {
    if (picture) return;
    picture = std::make_shared<RenderTexture>(512, 512, 2);
    if (!test) showCamera->target = picture;
    showCamera->SetEnabled(false);
    if (_TrailRenderer) {
        _TrailRenderer->Clear();
        _TrailRenderer->SetEnabled(false);
    }
}

void HuntHitShow3D::InitShow(const HuntShootMath& info, Ref<SceneObject> obj, Ref<HuntBullet> bullet, float,
                             bool test) {
    Init(test);
    Stop();
    object->SetActive(true);
    _AnimalPoint->SetActive(true);
    DestroyCopy();
    ObjShow = obj;
    FireInfo = info;

    PutOnStage(*obj);
    const Quaternion facing = obj->transform->Rotation();
    obj->SetParent(TransAnimalPoint, false);
    obj->transform->SetLocalRotation(facing);
    obj->transform->SetLocalPosition(Vector3(0));
    if (auto animal = obj->Get<HuntAITransform>()) {
        for (const Ref<SceneObject>& worn : animal->InBattlePurtenance) worn->SetActive(false);
        for (const Ref<SceneObject>& bone : animal->BattleEndPurtenance) {
            if (!bone) continue;
            bone->SetActive(true);
            if (auto shape = bone->Get<Renderer>()) shape->SetEnabled(true);
        }
    }
    for (const Ref<HuntAnimalPart>& part : obj->AllBelow<HuntAnimalPart>(true)) {
        if (auto skin = part->Get<SkinnedMeshRenderer>()) skin->SetEnabled(true);
        // Organs are opaque here. In the hunt they shine through the skin.
        if (test || part->IsVital()) part->ResetDissolve();
    }
    for (const Ref<EffectAbstract>& blood : obj->AllBelow<EffectAbstract>(true)) // left from the hunt
        if (blood) DestroyNow(blood->object);
    TakeBullet(bullet);
}

void HuntHitShow3D::TakeBullet(Ref<HuntBullet> bullet) {
    if (bullet) {
        Ref<HuntBullet>& mine = _HuntBullets[bullet->BulletInfo];
        if (!mine) {
            Ref<SceneObject> copy = Instantiate(bullet->object, BulletHungObj);
            copy->transform->SetLocalPosition(Vector3(0));
            copy->transform->SetLocalRotation(kIdentity);
            copy->transform->SetLocalScale(Vector3(1));
            PutOnStage(*copy);
            copy->SetActive(false);
            mine = copy->Get<HuntBullet>();
        }
        _CurBullet = mine;
    }
    if (_CurBullet) return;
    Log::Error("There No Bullet");
    _CurBullet = TransAnimalPoint->FirstBelow<HuntBullet>(true);
}

void HuntHitShow3D::WarmUp(Ref<SceneObject> animal) {
    Init(false);
    object->SetActive(true);
    PutOnStage(*animal);
    for (const Ref<HuntAnimalPart>& part : animal->AllBelow<HuntAnimalPart>()) {
        part->ResetDissolve();
        for (const Ref<Renderer>& shape : part->RongjieArr)
            if (shape) shape->OwnMaterial()->SetFloat("_alpha_amount", 0.5f);
    }
    std::vector<Painter::Look> looks = Painter::LooksOf(*object); // includes the animal
    if (Around) looks.push_back({Around, false});
    for (EffectName name : {EffectName::PenXue05, EffectName::PenXue03_Loop}) {
        EffectController::Instance().PreLoad(name, BattleController::Instance().effectTransform());
        if (auto effect = EffectController::Instance().Original(name))
            for (const Painter::Look& look : Painter::LooksOf(*effect)) looks.push_back(look);
    }
    showCamera->transform->SetPosition(TransAnimalPoint->transform->Position() + Vector3(3, 1, 0));
    showCamera->transform->LookAt(TransAnimalPoint->transform->Position());
    Painter::Current().PrecompileShaders(*showCamera, looks);
    DestroyNow(animal);
}

// ---- Playing ----

void HuntHitShow3D::Show(bool test) {
    object->SetActive(true);
    flight_.Stop();
    flight_ = StartRoutine(this, IEFlay3(test));
}

Routine HuntHitShow3D::IEFlay3(bool test) {
    Time::scale = 1;
    if (ObjShow) co_await Fly(test);
    if (_CurBullet) _CurBullet->object->SetActive(false);
    co_await NextFrame();
    if (test) co_return;
    ++Hunt().BattleRoundEndAnimPlayEndCount;
    GameDebug::Log("HuntHitShow3D BattleRoundEndAnimPlayEndCount: " +
                   ToText(Hunt().BattleRoundEndAnimPlayEndCount));
    EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundShowEnd);
}

// Ends early if `ObjShow` is destroyed.
Routine HuntHitShow3D::Fly(bool test) {
    const Param3 param = ParamOf(*ObjShow);
    const Ref<HuntAITransform> animal = ObjShow->Get<HuntAITransform>();
    const Vector3 direction = Normalized(FireInfo.FirDir);
    Vector3 endPoint = FireInfo.HitPoint + TransAnimalPoint->transform->Position() - FireInfo.AiPoint;
    Vector3 startPoint = endPoint - direction * param.BulletOffset;
    Transform& carrier = *BulletOperateObj->transform;
    carrier.SetForward(direction);
    carrier.SetPosition(startPoint);
    ObjShow->SetActive(true);
    co_await NextFrame();
    if (!ObjShow) co_return;

    // The copy already has the animal's last pose; this moves its colliders there, too.
    for (const Ref<HuntAnimalPart>& part : ObjShow->AllBelow<HuntAnimalPart>()) part->BackMeshCollider();
    const Vector3 aside = OffsetToHitPart(startPoint, direction);
    startPoint += aside;
    endPoint += aside;
    // If shot from behind, an organ may lie deeper than `BulletOffset`. The bullet must start outside the
    // skin, or the skin wouldn't open.
    if (const auto entry =
            Physics::Ray(endPoint - direction * kRayLength, direction, kRayLength, 1u << kLayerShow);
        entry && glm::dot(startPoint - entry->point, direction) > 0)
        startPoint = entry->point - direction * param.BulletOffset;
    carrier.SetPosition(startPoint);
    PlaceCamera(param, startPoint, endPoint);
    BulletOperateObj->SetActive(true);
    if (_CurBullet) {
        _CurBullet->object->SetActive(true);
        _CurBullet->transform->SetLocalScale(Vector3(std::max(1.0f, param.CameraOffset / kNear)));
        _CurBullet->ShowEffect();
    }
    const std::vector<PartOnLine> results = RayCastAllParts(startPoint, direction, kRayLength);
    GameDebug::Log(FormatText("HuntHitShow3D Hit {0}", results.size()));

    const std::vector<Ref<SceneObject>> wounds = HideWounds(results);
    const float timeFirstHit = results.empty() ? 2 : results.front().distance / param.BulletSpeed;
    co_await RealSeconds(1);
    co_await Seconds(0.1f);
    if (!ObjShow) co_return;
    if (animal && !results.empty()) HideBonesBefore(*animal, results.back().part->PartType);

    const E_BodyPort scored = Scored();
    auto last =
        std::ranges::find(results, scored, [](const PartOnLine& each) { return each.part->PartType; });
    if (last == results.end() && last != results.begin()) --last;
    float speed = param.BulletSpeed, time = 0;
    bool isEnd = false;
    for (size_t index = 0; !isEnd && index < results.size();) {
        co_await NextFrame();
        if (!ObjShow) co_return;
        time += Time::dt;
        const float progress = Clamp01(time / timeFirstHit);
        if (index == 0) showCamera->fieldOfView = Lerp(param.FovStart, param.FovEnd, progress);
        FollowBullet(param, progress, endPoint);

        const Vector3 next = carrier.Position() + direction * (speed * Time::dt);
        const auto& [part, point, distance] = results[index];
        if (distance > glm::distance(next, startPoint)) {
            carrier.SetPosition(next);
            continue;
        }
        carrier.SetPosition(point);
        speed = std::max(SpeedInside, (last->distance - results.front().distance) / kLongestInside);
        ++index;
        if (!test) {
            const float size = 0.2f * param.CameraOffset / Param3().CameraOffset;
            PlayHitEffect(EffectName::PenXue05, point, size);
            if (index == results.size()) PlayHitEffect(EffectName::PenXue03_Loop, point, size);
        }
        for (const Ref<SceneObject>& wound : wounds)
            if (wound) wound->SetActive(results.size() == 1);
        GameDebug::Log(FormatText("HuntHitShow3D Hit {0}", part->PartType));
        isEnd = part->PartType == scored;
        if (isEnd) {
            LightUp(*part);
        } else {
            part->PlayDissolve();
            if (part->PartType == E_BodyPort::Body) OpenAround(*part, point, *last->part);
        }
        restore_.Stop();
        SetSpeed(0.01f);
        restore_ = StartRoutine(this, RestoreTime(1.2f));
    }
}

void HuntHitShow3D::SetSpeed(float scale) {
    Time::scale = scale;
    slowed_ = scale < 1;
    GameDebug::Log("设置时间缩放：" + ToText(scale));
}

Routine HuntHitShow3D::RestoreTime(float realSeconds) {
    co_await RealSeconds(realSeconds);
    SetSpeed(1);
}

const AnimalParam3* HuntHitShow3D::ConfigOf(const std::string& animal) const {
    const AnimalParam3* found = nullptr;
    size_t longest = 0; // prefer the longest match: a "WolfCub" isn't a "Wolf"
    for (const AnimalParam3& each : _AnimConfig) {
        const std::string name = ToText(each.Animal);
        if (!animal.starts_with(name) || name.size() < longest) continue;
        found = &each;
        longest = name.size();
    }
    return found;
}

E_BodyPort HuntHitShow3D::Scored() const {
    return FireInfo.HitPart ? FireInfo.HitPart->PartType : E_BodyPort::None;
}

bool HuntHitShow3D::KilledByHead() const {
    return Scored() == E_BodyPort::Head || Scored() == E_BodyPort::Brain;
}

Param3 HuntHitShow3D::ParamOf(const SceneObject& animal) const {
    const AnimalParam3* config = ConfigOf(animal.name);
    if (!config) config = ConfigOf(ToText(EAnimTest::Bear));
    return !config ? Param3() : KilledByHead() ? config->Head : config->Param;
}

// Returns how far the line of the shot must be moved to meet the part that was hit; zero if no line nearby
// meets it. Needed for the rival's recorded shots, because the animal may stand slightly differently now.
Vector3 HuntHitShow3D::OffsetToHitPart(Vector3 start, Vector3 direction) const {
    constexpr int kSteps = 400; // the last one is 20 cm away from the line
    for (int step = 0; step < kSteps; ++step) {
        const Vector3 aside = OffsetNearLine(direction, step);
        for (const RayHit& hit : Physics::RayAll(start + aside, direction, kRayLength, 1u << kLayerShow))
            if (auto part = hit.collider->object->Get<HuntAnimalPart>(); part && part->PartType == Scored())
                return aside;
    }
    return Vector3(0);
}

// Returns by how many metres the body is in front of the head, as seen from `eye`; 0 if it doesn't hide the
// head. Returns more for a view from behind, where ears and antlers hide the head, too.
float HuntHitShow3D::DistanceBeforeHead(Vector3 eye, const Transform& brain) {
    const Vector3 sight = brain.Position() - eye;
    const float away = glm::length(sight);
    float head = 0, body = 0;
    for (const RayHit& hit : Physics::RayAll(eye, sight, away, 1u << kLayerShow)) {
        const Ref<HuntAnimalPart> part = hit.collider->object->Get<HuntAnimalPart>();
        if (part && part->PartType == E_BodyPort::Head) head = hit.distance;
        if (part && part->PartType == E_BodyPort::Body) body = hit.distance;
    }
    const float before = head > 0 && body > 0 ? head - body : 0;
    return Angle(sight, brain.Forward()) < kNape ? before + 2 * kHidden * away : before;
}

// Places the camera on the side of the shot's line that shows more of the animal, raised by the slope of the
// shot. Changes sides if the body would hide a hit head.
void HuntHitShow3D::PlaceCamera(const Param3& param, Vector3 startPoint, Vector3 endPoint) {
    const Vector3 direction = FireInfo.FirDir, flat(direction.x, 0, direction.z);
    const Vector3 facing = ObjShow->transform->LocalRotation() * kForward;
    float angleDir = SignedAngle(facing, -flat);
    if (angleDir < 0) angleDir += 360;
    const bool other = (angleDir > 90 && angleDir <= 180) || angleDir > 270;
    float angleCamera = other ? -param.CameraOffsetAngle : param.CameraOffsetAngle;
    auto place = [&](float angle) {
        const Vector3 side = Normalized(AngleAxis(angle, kUp) * -flat);
        const Quaternion raised = AngleAxis(Angle(direction, flat), glm::cross(side, kUp));
        return endPoint + raised * (side * param.CameraOffset);
    };
    // Checks the brain, because the edge of the head, where a bullet may hit, is visible from both sides.
    for (const Ref<HuntAnimalPart>& part : ObjShow->AllBelow<HuntAnimalPart>())
        if (KilledByHead() && part->PartType == E_BodyPort::Brain &&
            DistanceBeforeHead(place(angleCamera), *part->transform) >
                DistanceBeforeHead(place(-angleCamera), *part->transform) + kHidden * param.CameraOffset)
            angleCamera = -angleCamera;
    GameDebug::Log(FormatText("angledir={0} angleCamera={1}", angleDir, angleCamera));

    Transform& eye = *showCamera->transform;
    showCamera->object->SetParent(TransAnimalPoint);
    eye.SetPosition(place(angleCamera));
    eye.LookAt(startPoint - Normalized(direction) * param.FocusK);
    // The light moves with the camera and comes from the bullet's side.
    if (auto light = showCamera->environment) {
        light = std::make_shared<Environment>(*light);
        light->heading = eye.EulerAngles().y;
        light->sunAzimuth = std::copysign(light->sunAzimuth, -glm::dot(direction, eye.Right()));
        if (Around) {
            light->skyMaterial = std::make_shared<Material>(*Around);
            light->skyMaterial->SetTint(CurrentLightTint());
        }
        showCamera->environment = light;
    }
    showCamera->fieldOfView = param.FovStart;
    showCamera->SetEnabled(true);
    if (view != KillCamera::Flight) return;
    const Transform& bullet = *BulletOperateObj->transform;
    const Vector3 beside = Angle(direction, facing) < 90 ? bullet.Right() : -bullet.Right();
    eye.SetPosition(bullet.Position() + kShoulder * (beside + bullet.Up() - Normalized(direction)));
    eye.LookAt(endPoint);
    showCamera->object->SetParent(BulletOperateObj);
}

// `progress`: how far the bullet has flown to the animal, from 0 to 1.
void HuntHitShow3D::FollowBullet(const Param3& param, float progress, Vector3 endPoint) {
    constexpr float RoateSpeed = 10; // degrees per second
    Transform& eye = *showCamera->transform;
    if (view == KillCamera::Orbit)
        eye.SetPosition(endPoint + AngleAxis(RoateSpeed * Time::realDt, kUp) * (eye.Position() - endPoint));
    eye.LookAt(view == KillCamera::Beside ? BulletOperateObj->transform->Position() -
                                                Normalized(FireInfo.FirDir) * (param.FocusK * (1 - progress))
                                          : endPoint);
}

std::vector<HuntHitShow3D::PartOnLine> HuntHitShow3D::RayCastAllParts(Vector3 start, Vector3 dir,
                                                                      float dis) const {
    std::vector<PartOnLine> found;
    for (const RayHit& hit : Physics::RayAll(start, dir, dis, 1u << kLayerShow)) {
        Ref<HuntAnimalPart> part = hit.collider->object->Get<HuntAnimalPart>();
        if (part) found.push_back({part, hit.point, glm::distance(start, hit.point)});
    }
    std::ranges::sort(found, {}, &PartOnLine::distance);
    for (const PartOnLine& each : found)
        GameDebug::Log(FormatText("HuntHitShow3D Hit All {0} {1}", each.part->PartType, each.distance));
    return found;
}

// Hides the mark that this shot has left on the skin, and returns the marks of all shots. `Fly` shows them
// when the bullet arrives, or hides them if the skin dissolves.
std::vector<Ref<SceneObject>> HuntHitShow3D::HideWounds(const std::vector<PartOnLine>& results) {
    std::vector<Ref<SceneObject>> wounds;
    for (const PartOnLine& each : results) {
        const std::vector<SceneObject*>& marks = each.part->object->Children();
        if (each.part->PartType != E_BodyPort::Body || marks.empty()) continue;
        wounds.insert(wounds.end(), marks.begin(), marks.end());
        marks.back()->SetActive(false);
    }
    return wounds;
}

// Opens the skin from the point of entry to the organ, and wherever it hides the organ from the camera. The
// rest of the animal stays visible. If no organ was hit, opens a hole of the bullet's size.
void HuntHitShow3D::OpenAround(const HuntAnimalPart& skin, Vector3 point, const HuntAnimalPart& organ) {
    const Vector3 eye = showCamera->transform->Position();
    Vector4 hole(point, 0.012f * glm::distance(eye, point));
    if (organ.Render && organ.IsVital()) {
        const Bounds seen = organ.Render->WorldBounds();
        const float size = glm::length(seen.Size());
        const Vector3 sight = Normalized(eye - seen.Centre());
        Vector3 toEntry = point - seen.Centre();
        toEntry -= sight * glm::dot(toEntry, sight); // the component perpendicular to the line of sight
        // If the point of entry is far from the organ, opens the skin only near the organ. The limit is lower
        // for brain and lungs, or heads and hips would float in the air.
        const float longest = (organ.PartType == E_BodyPort::Heart ? 1.3f : 0.6f) * size;
        toEntry *= std::min(1.0f, longest / std::max(glm::length(toEntry), 1e-6f));
        const float radius = 0.38f * glm::length(toEntry) + 0.29f * size;
        Vector3 middle = seen.Centre() + toEntry * 0.33f + sight * (radius * 0.8f);
        // Keeps the skin above the brain, or the ears, horns and antlers on it would float in the air.
        if (organ.PartType == E_BodyPort::Brain) middle -= organ.transform->Up() * (0.2f * size);
        hole = Vector4(middle, radius);
    }
    for (const Ref<Renderer>& shape : skin.RongjieArr)
        for (const std::shared_ptr<Material>& material : shape->OwnMaterials())
            material->SetVector("_Hole", hole);
    // Hides the organs at the other end of the animal. Its head may rest against its chest, and then the hole
    // would show the brain next to heart and lungs.
    for (const Ref<HuntAnimalPart>& other : ObjShow->AllBelow<HuntAnimalPart>())
        if (other->IsVital() && other->Render && other->object->Parent() != organ.object->Parent())
            other->Render->SetEnabled(false);
}

void HuntHitShow3D::LightUp(const HuntAnimalPart& organ) {
    if (!organ.IsVital() || !organ.Render) return;
    TweenBetween(organ.Render, 1.0f, 0.25f, 1.1f, [material = organ.Render->OwnMaterial()](float glow) {
        material->SetColor("_EmissionColor", {glow * 0.9f, glow * 0.42f, glow * 0.18f, 1});
    }).RealTime();
}

// Hides the bones in front of the organ where the bullet stops.
void HuntHitShow3D::HideBonesBefore(const HuntAITransform& animal, E_BodyPort last) {
    const std::vector<Ref<SceneObject>>& bones = animal.BattleEndPurtenance;
    auto hide = [&](size_t index) {
        if (index < bones.size() && bones[index]) bones[index]->SetActive(false);
    };
    if (last == E_BodyPort::Lung || last == E_BodyPort::Heart) hide(0);
    if (last == E_BodyPort::Brain) hide(1), hide(2);
}

void HuntHitShow3D::PlayHitEffect(EffectName name, Vector3 pos, float size) {
    auto* effects = Battle().effects;
    std::shared_ptr<EffectPlay> played = effects ? effects->Play(name, pos, Vector3(size)) : nullptr;
    if (!played || !played->effect) return;
    PutOnStage(*played->effect->object);
    played->effect->transform->SetForward(-FireInfo.FirDir); // out of the wound
    effects_.push_back(played);
}

// ---- Closing ----

// Also restores the game's speed, in case the replay is closed in slow motion.
void HuntHitShow3D::Stop() {
    for (const auto& effect : std::exchange(effects_, {})) effect->Recover();
    flight_.Stop();
    restore_.Stop();
    if (slowed_) SetSpeed(1);
}

void HuntHitShow3D::Close() {
    Stop();
    if (showCamera) showCamera->SetEnabled(false);
    object->SetActive(false);
    DestroyCopy();
}

void HuntHitShow3D::Clear() {
    Stop();
    if (BulletOperateObj) BulletOperateObj->SetActive(false);
    if (showCamera) {
        showCamera->SetEnabled(false);
        showCamera->target = nullptr;
    }
    if (picture) picture->Release(); // frees the memory, even if a panel still has the texture
    picture = nullptr;
    DestroyCopy();
}

void HuntHitShow3D::DestroyCopy() {
    Destroy(std::exchange(ObjShow, nullptr));
}

} // namespace game
