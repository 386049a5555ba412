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

constexpr int kStageLayer = 9;   // "3DUI", which no other camera draws
constexpr float kRayLength = 10; // metres; length of the rays that look for the animal's parts
// Metres behind, above and beside the bullet, for `KillCamera::Flight`.
constexpr float kShoulderDistance = 0.2f;
constexpr float kFullSizeDistance = 2; // metres; a bullet farther from the camera is drawn larger
// The camera changes sides if `HeadCoverDepth` is lower there by more than this share of `CameraOffset`.
constexpr float kSideChangeThreshold = 0.05f;
constexpr float kBehindAngle = 40;     // degrees around straight behind that count as a view from behind
constexpr float kMaxSecondsInside = 2; // longest flight from the skin to the organ, in seconds

void SetStageLayer(SceneObject& object) {
    object.layer = kStageLayer;
    for (SceneObject* child : object.Children()) SetStageLayer(*child);
}

float SignedAngle(Vector3 from, Vector3 to) {
    return glm::cross(from, to).y < 0 ? -Angle(from, to) : Angle(from, to);
}

// Returns the tint that gives a landscape painted in daylight the light of the current hunt.
Color CurrentLightTint() {
    const std::shared_ptr<Environment> environment = Environment::Current();
    // Compares the light of this hunt with that of a clear morning. The exponent darkens the result further,
    // because the painted sky is bright.
    auto channelTint = [&](float sky, float sun, float morningLight) {
        return std::pow((sky + sun * environment->sunStrength / 2) / morningLight, 1.6f);
    };
    return {channelTint(environment->sky.r, environment->sun.r, 1.08f),
            channelTint(environment->sky.g, environment->sun.g, 1.07f),
            channelTint(environment->sky.b, environment->sun.b, 1.02f), 1};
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

// `info` is the shot, `obj` the copied animal.
void HuntHitShow3D::InitShow(const HuntShootMath& info, Ref<SceneObject> obj, Ref<HuntBullet> bullet, float,
                             bool test) {
    Init(test);
    StopReplay();
    object->SetActive(true);
    _AnimalPoint->SetActive(true);
    DestroyAnimalCopy();
    ObjShow = obj;
    FireInfo = info;

    SetStageLayer(*obj);
    const Quaternion rotation = obj->transform->Rotation();
    obj->SetParent(TransAnimalPoint, false);
    obj->transform->SetLocalRotation(rotation);
    obj->transform->SetLocalPosition(Vector3(0));
    if (auto animal = obj->Get<HuntAITransform>()) {
        for (const Ref<SceneObject>& battleObject : animal->InBattlePurtenance)
            battleObject->SetActive(false);
        for (const Ref<SceneObject>& bone : animal->BattleEndPurtenance) {
            if (!bone) continue;
            bone->SetActive(true);
            if (auto boneRenderer = bone->Get<Renderer>()) boneRenderer->SetEnabled(true);
        }
    }
    for (const Ref<HuntAnimalPart>& part : obj->AllBelow<HuntAnimalPart>(true)) {
        if (auto skinRenderer = part->Get<SkinnedMeshRenderer>()) skinRenderer->SetEnabled(true);
        // Organs are opaque here. In the hunt they shine through the skin.
        if (test || part->IsVital()) part->ResetDissolve();
    }
    for (const Ref<EffectAbstract>& blood : obj->AllBelow<EffectAbstract>(true)) // left from the hunt
        if (blood) DestroyNow(blood->object);
    UseBulletCopy(bullet);
}

void HuntHitShow3D::UseBulletCopy(Ref<HuntBullet> bullet) {
    if (bullet) {
        Ref<HuntBullet>& bulletCopy = _HuntBullets[bullet->BulletInfo];
        if (!bulletCopy) {
            Ref<SceneObject> copyObject = Instantiate(bullet->object, BulletHungObj);
            copyObject->transform->SetLocalPosition(Vector3(0));
            copyObject->transform->SetLocalRotation(kIdentity);
            copyObject->transform->SetLocalScale(Vector3(1));
            SetStageLayer(*copyObject);
            copyObject->SetActive(false);
            bulletCopy = copyObject->Get<HuntBullet>();
        }
        _CurBullet = bulletCopy;
    }
    if (_CurBullet) return;
    Log::Error("There No Bullet");
    _CurBullet = TransAnimalPoint->FirstBelow<HuntBullet>(true);
}

void HuntHitShow3D::WarmUp(Ref<SceneObject> animal) {
    Init(false);
    object->SetActive(true);
    SetStageLayer(*animal);
    for (const Ref<HuntAnimalPart>& part : animal->AllBelow<HuntAnimalPart>()) {
        part->ResetDissolve();
        for (const Ref<Renderer>& renderer : part->RongjieArr)
            if (renderer) renderer->OwnMaterial()->SetFloat("_alpha_amount", 0.5f);
    }
    std::vector<Painter::Look> materials = Painter::LooksOf(*object); // includes the animal
    if (Around) materials.push_back({Around, false});
    for (EffectName name : {EffectName::PenXue05, EffectName::PenXue03_Loop}) {
        EffectController::Instance().PreLoad(name, BattleController::Instance().effectTransform());
        if (auto effect = EffectController::Instance().Original(name))
            for (const Painter::Look& material : Painter::LooksOf(*effect)) materials.push_back(material);
    }
    showCamera->transform->SetPosition(TransAnimalPoint->transform->Position() + Vector3(3, 1, 0));
    showCamera->transform->LookAt(TransAnimalPoint->transform->Position());
    Painter::Current().PrecompileShaders(*showCamera, materials);
    DestroyNow(animal);
}

// ---- Playing ----

void HuntHitShow3D::Show(bool test) {
    object->SetActive(true);
    flightRoutine_.Stop();
    flightRoutine_ = StartRoutine(this, IEFlay3(test));
}

Routine HuntHitShow3D::IEFlay3(bool test) {
    Time::scale = 1;
    if (ObjShow) co_await FlyBullet(test);
    if (_CurBullet) _CurBullet->object->SetActive(false);
    co_await NextFrame();
    if (test) co_return;
    ++Hunt().BattleRoundEndAnimPlayEndCount;
    GameDebug::Log("HuntHitShow3D BattleRoundEndAnimPlayEndCount: " +
                   ToText(Hunt().BattleRoundEndAnimPlayEndCount));
    EventCenter::Dispatch(ConstKey::Event_HunterBattleRoundShowEnd);
}

// Ends early if `ObjShow` is destroyed.
Routine HuntHitShow3D::FlyBullet(bool test) {
    const Param3 replaySettings = SettingsFor(*ObjShow);
    const Ref<HuntAITransform> animalView = ObjShow->Get<HuntAITransform>();
    const Vector3 direction = Normalized(FireInfo.FirDir);
    Vector3 endPoint = FireInfo.HitPoint + TransAnimalPoint->transform->Position() - FireInfo.AiPoint;
    Vector3 startPoint = endPoint - direction * replaySettings.BulletOffset;
    Transform& bulletCarrier = *BulletOperateObj->transform;
    bulletCarrier.SetForward(direction);
    bulletCarrier.SetPosition(startPoint);
    ObjShow->SetActive(true);
    co_await NextFrame();
    if (!ObjShow) co_return;

    // The copy already has the animal's last pose; this moves its colliders there, too.
    for (const Ref<HuntAnimalPart>& part : ObjShow->AllBelow<HuntAnimalPart>()) part->BackMeshCollider();
    const Vector3 offset = OffsetToHitPart(startPoint, direction);
    startPoint += offset;
    endPoint += offset;
    // If shot from behind, an organ may lie deeper than `BulletOffset`. The bullet must start outside the
    // skin, or the skin wouldn't open.
    if (const auto skinHit =
            Physics::Ray(endPoint - direction * kRayLength, direction, kRayLength, 1u << kStageLayer);
        skinHit && glm::dot(startPoint - skinHit->point, direction) > 0)
        startPoint = skinHit->point - direction * replaySettings.BulletOffset;
    bulletCarrier.SetPosition(startPoint);
    PlaceCamera(replaySettings, startPoint, endPoint);
    BulletOperateObj->SetActive(true);
    if (_CurBullet) {
        _CurBullet->object->SetActive(true);
        _CurBullet->transform->SetLocalScale(
            Vector3(std::max(1.0f, replaySettings.CameraOffset / kFullSizeDistance)));
        _CurBullet->ShowEffect();
    }
    const std::vector<PartOnLine> hitParts = RayCastAllParts(startPoint, direction, kRayLength);
    GameDebug::Log(FormatText("HuntHitShow3D Hit {0}", hitParts.size()));

    const std::vector<Ref<SceneObject>> wounds = HideWounds(hitParts);
    const float secondsToFirstHit =
        hitParts.empty() ? 2 : hitParts.front().distance / replaySettings.BulletSpeed;
    co_await RealSeconds(1);
    co_await Seconds(0.1f);
    if (!ObjShow) co_return;
    if (animalView && !hitParts.empty()) HideBonesBefore(*animalView, hitParts.back().part->PartType);

    const E_BodyPort hitPartType = HitPartType();
    auto targetPart =
        std::ranges::find(hitParts, hitPartType, [](const PartOnLine& each) { return each.part->PartType; });
    if (targetPart == hitParts.end() && targetPart != hitParts.begin()) --targetPart;
    float bulletSpeed = replaySettings.BulletSpeed, flightSeconds = 0;
    bool hasReachedHitPart = false;
    for (size_t partIndex = 0; !hasReachedHitPart && partIndex < hitParts.size();) {
        co_await NextFrame();
        if (!ObjShow) co_return;
        flightSeconds += Time::dt;
        const float flightProgress = Clamp01(flightSeconds / secondsToFirstHit);
        if (partIndex == 0)
            showCamera->fieldOfView = Lerp(replaySettings.FovStart, replaySettings.FovEnd, flightProgress);
        FollowBullet(replaySettings, flightProgress, endPoint);

        const Vector3 nextPosition = bulletCarrier.Position() + direction * (bulletSpeed * Time::dt);
        const auto& [part, point, distance] = hitParts[partIndex];
        if (distance > glm::distance(nextPosition, startPoint)) {
            bulletCarrier.SetPosition(nextPosition);
            continue;
        }
        bulletCarrier.SetPosition(point);
        bulletSpeed =
            std::max(SpeedInside, (targetPart->distance - hitParts.front().distance) / kMaxSecondsInside);
        ++partIndex;
        if (!test) {
            const float effectSize = 0.2f * replaySettings.CameraOffset / Param3().CameraOffset;
            PlayHitEffect(EffectName::PenXue05, point, effectSize);
            if (partIndex == hitParts.size()) PlayHitEffect(EffectName::PenXue03_Loop, point, effectSize);
        }
        for (const Ref<SceneObject>& wound : wounds)
            if (wound) wound->SetActive(hitParts.size() == 1);
        GameDebug::Log(FormatText("HuntHitShow3D Hit {0}", part->PartType));
        hasReachedHitPart = part->PartType == hitPartType;
        if (hasReachedHitPart) {
            LightUpOrgan(*part);
        } else {
            part->PlayDissolve();
            if (part->PartType == E_BodyPort::Body) OpenSkin(*part, point, *targetPart->part);
        }
        speedRestoreRoutine_.Stop();
        SetGameSpeed(0.01f);
        speedRestoreRoutine_ = StartRoutine(this, RestoreGameSpeed(1.2f));
    }
}

void HuntHitShow3D::SetGameSpeed(float speed) {
    Time::scale = speed;
    hasSlowedGame_ = speed < 1;
    GameDebug::Log("设置时间缩放：" + ToText(speed));
}

Routine HuntHitShow3D::RestoreGameSpeed(float realSeconds) {
    co_await RealSeconds(realSeconds);
    SetGameSpeed(1);
}

const AnimalParam3* HuntHitShow3D::ConfigOf(const std::string& animalName) const {
    const AnimalParam3* found = nullptr;
    size_t longestNameLength = 0; // prefer the longest match: a "WolfCub" isn't a "Wolf"
    for (const AnimalParam3& each : _AnimConfig) {
        const std::string configuredName = ToText(each.Animal);
        if (!animalName.starts_with(configuredName) || configuredName.size() < longestNameLength) continue;
        found = &each;
        longestNameLength = configuredName.size();
    }
    return found;
}

E_BodyPort HuntHitShow3D::HitPartType() const {
    return FireInfo.HitPart ? FireInfo.HitPart->PartType : E_BodyPort::None;
}

bool HuntHitShow3D::IsHeadKill() const {
    return HitPartType() == E_BodyPort::Head || HitPartType() == E_BodyPort::Brain;
}

Param3 HuntHitShow3D::SettingsFor(const SceneObject& animal) const {
    const AnimalParam3* config = ConfigOf(animal.name);
    if (!config) config = ConfigOf(ToText(EAnimTest::Bear));
    return !config ? Param3() : IsHeadKill() ? config->Head : config->Param;
}

// Returns how far the line of the shot must be moved to meet the part that was hit; zero if no line nearby
// meets it. Needed for the rival's recorded shots, because the animal may stand slightly differently now.
Vector3 HuntHitShow3D::OffsetToHitPart(Vector3 start, Vector3 direction) const {
    constexpr int kAttempts = 400; // the last one is 20 cm away from the line
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
        const Vector3 offset = OffsetNearLine(direction, attempt);
        for (const RayHit& hit : Physics::RayAll(start + offset, direction, kRayLength, 1u << kStageLayer))
            if (auto part = hit.collider->object->Get<HuntAnimalPart>();
                part && part->PartType == HitPartType())
                return offset;
    }
    return Vector3(0);
}

// Returns by how many metres the body is in front of the head, as seen from `cameraPosition`; 0 if it doesn't
// hide the head. Returns more for a view from behind, where ears and antlers hide the head, too.
float HuntHitShow3D::HeadCoverDepth(Vector3 cameraPosition, const Transform& brain) {
    const Vector3 toBrain = brain.Position() - cameraPosition;
    const float brainDistance = glm::length(toBrain);
    float headDistance = 0, bodyDistance = 0;
    for (const RayHit& hit : Physics::RayAll(cameraPosition, toBrain, brainDistance, 1u << kStageLayer)) {
        const Ref<HuntAnimalPart> part = hit.collider->object->Get<HuntAnimalPart>();
        if (part && part->PartType == E_BodyPort::Head) headDistance = hit.distance;
        if (part && part->PartType == E_BodyPort::Body) bodyDistance = hit.distance;
    }
    const float coverDepth = headDistance > 0 && bodyDistance > 0 ? headDistance - bodyDistance : 0;
    return Angle(toBrain, brain.Forward()) < kBehindAngle
               ? coverDepth + 2 * kSideChangeThreshold * brainDistance
               : coverDepth;
}

// Places the camera on the side of the shot's line that shows more of the animal, raised by the slope of the
// shot. Changes sides if the body would hide a hit head.
void HuntHitShow3D::PlaceCamera(const Param3& replaySettings, Vector3 startPoint, Vector3 endPoint) {
    const Vector3 direction = FireInfo.FirDir, flatDirection(direction.x, 0, direction.z);
    const Vector3 animalForward = ObjShow->transform->LocalRotation() * kForward;
    float animalAngle = SignedAngle(animalForward, -flatDirection);
    if (animalAngle < 0) animalAngle += 360;
    const bool isNegativeSideBetter = (animalAngle > 90 && animalAngle <= 180) || animalAngle > 270;
    float cameraAngle =
        isNegativeSideBetter ? -replaySettings.CameraOffsetAngle : replaySettings.CameraOffsetAngle;
    auto cameraPositionAt = [&](float angle) {
        const Vector3 cameraDirection = Normalized(AngleAxis(angle, kUp) * -flatDirection);
        const Quaternion slopeRotation =
            AngleAxis(Angle(direction, flatDirection), glm::cross(cameraDirection, kUp));
        return endPoint + slopeRotation * (cameraDirection * replaySettings.CameraOffset);
    };
    // Checks the brain, because the edge of the head, where a bullet may hit, is visible from both sides.
    for (const Ref<HuntAnimalPart>& part : ObjShow->AllBelow<HuntAnimalPart>())
        if (IsHeadKill() && part->PartType == E_BodyPort::Brain &&
            HeadCoverDepth(cameraPositionAt(cameraAngle), *part->transform) >
                HeadCoverDepth(cameraPositionAt(-cameraAngle), *part->transform) +
                    kSideChangeThreshold * replaySettings.CameraOffset)
            cameraAngle = -cameraAngle;
    GameDebug::Log(FormatText("angledir={0} angleCamera={1}", animalAngle, cameraAngle));

    Transform& cameraTransform = *showCamera->transform;
    showCamera->object->SetParent(TransAnimalPoint);
    cameraTransform.SetPosition(cameraPositionAt(cameraAngle));
    cameraTransform.LookAt(startPoint - Normalized(direction) * replaySettings.FocusK);
    // The light moves with the camera and comes from the bullet's side.
    if (auto environment = showCamera->environment) {
        environment = std::make_shared<Environment>(*environment);
        environment->heading = cameraTransform.EulerAngles().y;
        environment->sunAzimuth =
            std::copysign(environment->sunAzimuth, -glm::dot(direction, cameraTransform.Right()));
        if (Around) {
            environment->skyMaterial = std::make_shared<Material>(*Around);
            environment->skyMaterial->SetTint(CurrentLightTint());
        }
        showCamera->environment = environment;
    }
    showCamera->fieldOfView = replaySettings.FovStart;
    showCamera->SetEnabled(true);
    if (view != KillCamera::Flight) return;
    const Transform& bulletCarrier = *BulletOperateObj->transform;
    const Vector3 sideDirection =
        Angle(direction, animalForward) < 90 ? bulletCarrier.Right() : -bulletCarrier.Right();
    cameraTransform.SetPosition(bulletCarrier.Position() +
                                kShoulderDistance *
                                    (sideDirection + bulletCarrier.Up() - Normalized(direction)));
    cameraTransform.LookAt(endPoint);
    showCamera->object->SetParent(BulletOperateObj);
}

// `flightProgress`: how far the bullet has flown to the animal, from 0 to 1.
void HuntHitShow3D::FollowBullet(const Param3& replaySettings, float flightProgress, Vector3 endPoint) {
    constexpr float kOrbitSpeed = 10; // degrees per second
    Transform& cameraTransform = *showCamera->transform;
    if (view == KillCamera::Orbit)
        cameraTransform.SetPosition(endPoint + AngleAxis(kOrbitSpeed * Time::realDt, kUp) *
                                                   (cameraTransform.Position() - endPoint));
    cameraTransform.LookAt(view == KillCamera::Beside ? BulletOperateObj->transform->Position() -
                                                            Normalized(FireInfo.FirDir) *
                                                                (replaySettings.FocusK * (1 - flightProgress))
                                                      : endPoint);
}

std::vector<HuntHitShow3D::PartOnLine> HuntHitShow3D::RayCastAllParts(Vector3 start, Vector3 dir,
                                                                      float dis) const {
    std::vector<PartOnLine> hitParts;
    for (const RayHit& hit : Physics::RayAll(start, dir, dis, 1u << kStageLayer)) {
        Ref<HuntAnimalPart> part = hit.collider->object->Get<HuntAnimalPart>();
        if (part) hitParts.push_back({part, hit.point, glm::distance(start, hit.point)});
    }
    std::ranges::sort(hitParts, {}, &PartOnLine::distance);
    for (const PartOnLine& each : hitParts)
        GameDebug::Log(FormatText("HuntHitShow3D Hit All {0} {1}", each.part->PartType, each.distance));
    return hitParts;
}

// Hides the mark that this shot has left on the skin, and returns the marks of all shots. `FlyBullet` shows
// them when the bullet arrives, or hides them if the skin dissolves.
std::vector<Ref<SceneObject>> HuntHitShow3D::HideWounds(const std::vector<PartOnLine>& hitParts) {
    std::vector<Ref<SceneObject>> wounds;
    for (const PartOnLine& each : hitParts) {
        const std::vector<SceneObject*>& partWounds = each.part->object->Children();
        if (each.part->PartType != E_BodyPort::Body || partWounds.empty()) continue;
        wounds.insert(wounds.end(), partWounds.begin(), partWounds.end());
        partWounds.back()->SetActive(false);
    }
    return wounds;
}

// Opens the skin from the point of entry to the organ, and wherever it hides the organ from the camera. The
// rest of the animal stays visible. If no organ was hit, opens a hole of the bullet's size.
void HuntHitShow3D::OpenSkin(const HuntAnimalPart& skin, Vector3 entryPoint, const HuntAnimalPart& organ) {
    const Vector3 cameraPosition = showCamera->transform->Position();
    Vector4 hole(entryPoint, 0.012f * glm::distance(cameraPosition, entryPoint));
    if (organ.Render && organ.IsVital()) {
        const Bounds organBounds = organ.Render->WorldBounds();
        const float organSize = glm::length(organBounds.Size());
        const Vector3 toCamera = Normalized(cameraPosition - organBounds.Centre());
        Vector3 toEntry = entryPoint - organBounds.Centre();
        toEntry -= toCamera * glm::dot(toEntry, toCamera); // the component perpendicular to the line of sight
        // If the point of entry is far from the organ, opens the skin only near the organ. The limit is lower
        // for brain and lungs, or heads and hips would float in the air.
        const float maxEntryDistance = (organ.PartType == E_BodyPort::Heart ? 1.3f : 0.6f) * organSize;
        toEntry *= std::min(1.0f, maxEntryDistance / std::max(glm::length(toEntry), 1e-6f));
        const float holeRadius = 0.38f * glm::length(toEntry) + 0.29f * organSize;
        Vector3 holeCentre = organBounds.Centre() + toEntry * 0.33f + toCamera * (holeRadius * 0.8f);
        // Keeps the skin above the brain, or the ears, horns and antlers on it would float in the air.
        if (organ.PartType == E_BodyPort::Brain) holeCentre -= organ.transform->Up() * (0.2f * organSize);
        hole = Vector4(holeCentre, holeRadius);
    }
    for (const Ref<Renderer>& renderer : skin.RongjieArr)
        for (const std::shared_ptr<Material>& material : renderer->OwnMaterials())
            material->SetVector("_Hole", hole);
    // Hides the organs at the other end of the animal. Its head may rest against its chest, and then the hole
    // would show the brain next to heart and lungs.
    for (const Ref<HuntAnimalPart>& otherPart : ObjShow->AllBelow<HuntAnimalPart>())
        if (otherPart->IsVital() && otherPart->Render &&
            otherPart->object->Parent() != organ.object->Parent())
            otherPart->Render->SetEnabled(false);
}

void HuntHitShow3D::LightUpOrgan(const HuntAnimalPart& organ) {
    if (!organ.IsVital() || !organ.Render) return;
    TweenBetween(organ.Render, 1.0f, 0.25f, 1.1f, [material = organ.Render->OwnMaterial()](float glow) {
        material->SetColor("_EmissionColor", {glow * 0.9f, glow * 0.42f, glow * 0.18f, 1});
    }).RealTime();
}

// Hides the bones in front of the organ where the bullet stops.
void HuntHitShow3D::HideBonesBefore(const HuntAITransform& animal, E_BodyPort reachedOrgan) {
    const std::vector<Ref<SceneObject>>& bones = animal.BattleEndPurtenance;
    auto hideBone = [&](size_t boneIndex) {
        if (boneIndex < bones.size() && bones[boneIndex]) bones[boneIndex]->SetActive(false);
    };
    if (reachedOrgan == E_BodyPort::Lung || reachedOrgan == E_BodyPort::Heart) hideBone(0);
    if (reachedOrgan == E_BodyPort::Brain) hideBone(1), hideBone(2);
}

void HuntHitShow3D::PlayHitEffect(EffectName name, Vector3 position, float size) {
    auto* effects = Battle().effects;
    std::shared_ptr<EffectPlay> effectPlay = effects ? effects->Play(name, position, Vector3(size)) : nullptr;
    if (!effectPlay || !effectPlay->effect) return;
    SetStageLayer(*effectPlay->effect->object);
    effectPlay->effect->transform->SetForward(-FireInfo.FirDir); // out of the wound
    hitEffects_.push_back(effectPlay);
}

// ---- Closing ----

// Also restores the game's speed, in case the replay is closed in slow motion.
void HuntHitShow3D::StopReplay() {
    for (const auto& effectPlay : std::exchange(hitEffects_, {})) effectPlay->Recover();
    flightRoutine_.Stop();
    speedRestoreRoutine_.Stop();
    if (hasSlowedGame_) SetGameSpeed(1);
}

void HuntHitShow3D::Close() {
    StopReplay();
    if (showCamera) showCamera->SetEnabled(false);
    object->SetActive(false);
    DestroyAnimalCopy();
}

void HuntHitShow3D::Clear() {
    StopReplay();
    if (BulletOperateObj) BulletOperateObj->SetActive(false);
    if (showCamera) {
        showCamera->SetEnabled(false);
        showCamera->target = nullptr;
    }
    if (picture) picture->Release(); // frees the memory, even if a panel still has the texture
    picture = nullptr;
    DestroyAnimalCopy();
}

void HuntHitShow3D::DestroyAnimalCopy() {
    Destroy(std::exchange(ObjShow, nullptr));
}

} // namespace game
