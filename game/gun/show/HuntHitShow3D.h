// The replay of one kill: the bullet flies the last metre to the animal, the skin dissolves around it, and
// time almost stops at each part that the bullet reaches.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/frame/Routine.h"
#include "engine/render/Camera.h"
#include "engine/render/effects/TrailRenderer.h"
#include "game/battle/HuntRecords.h"

namespace game {

class EffectPlay;
class HuntAITransform;
class HuntBullet;
class HunterBulletInfo;
enum class EffectName : int32_t;

// Names of the animals' models.
REFLECT_ENUM(EAnimTest, BaldEagle, Bear, Buffalo, Chamois_M, Deer, Mallard, Moose_M, Raccoon, WildBoar_M,
             WildBoar_Y, Wolf, Bighorn, Pronghorn, Puma)

// Camera positions for a kill. The hunt always uses `Beside`.
REFLECT_ENUM(KillCamera, Beside, Flight, Orbit) // Flight: behind the bullet; Orbit: circles around the wound

// Camera settings for the kills of one species.
struct Param3 {
    float BulletOffset = 1; // metres before the wound where the bullet starts
    float CameraOffset = 3; // metres from the wound to the camera
    float FovStart = 60;    // degrees; zooms to `FovEnd` until the bullet reaches the animal
    float FovEnd = 30;
    float FocusK = 0.1f;          // metres; at first, the camera is aimed this far behind the bullet
    float BulletSpeed = 1;        // metres per second until the bullet reaches the animal
    float CameraOffsetAngle = 90; // degrees to the side of the line of the shot
    REFLECT(Param3, void, BulletOffset, CameraOffset, FovStart, FovEnd, FocusK, BulletSpeed,
            CameraOffsetAngle)
};

struct AnimalParam3 {
    EAnimTest Animal{};
    Param3 Param, Head; // Head: for hits in head or brain
    REFLECT(AnimalParam3, void, Animal, Param, Head)
};

class HuntHitShow3D : public Component {
  public:
    Ref<Camera> showCamera;
    Ref<SceneObject> TransAnimalPoint; // parent of the animal; has no rotation
    Ref<SceneObject> _AnimalPoint;
    Ref<SceneObject> BulletOperateObj, BulletHungObj; // moves with the flight; its child, the bullet's parent
    MaybeRef<TrailRenderer> _TrailRenderer;
    float SpeedInside = 0.05f;             // lowest speed inside the animal, in metres per second
    std::vector<AnimalParam3> _AnimConfig; // animals without an entry use the bear's
    std::shared_ptr<Material> Around;      // the distant land, painted in daylight

    KillCamera view{};

    void Init(bool test);
    // `info` is the shot, `obj` a copy of the animal, which this replay now owns. `dis` has no effect.
    void InitShow(const HuntShootMath& info, Ref<SceneObject> obj, Ref<HuntBullet> bullet, float dis,
                  bool test);
    void Show(bool test); // `test`: without blood and without the event at the end
    void Close();         // keeps `picture`
    void Clear();         // releases `picture`, too

    const AnimalParam3* ConfigOf(const std::string& animalName) const; // null if it has no entry

    void WarmUp(Ref<SceneObject> animal); // compiles the shaders of a replay; destroys `animal`

    std::shared_ptr<RenderTexture> picture;
    Ref<SceneObject> ObjShow; // the animal, from `InitShow` to `Close`

    void OnDestroyed() override { Clear(); }
    REFLECT(HuntHitShow3D, Component, showCamera, TransAnimalPoint, _AnimalPoint, BulletOperateObj,
            BulletHungObj, _TrailRenderer, SpeedInside, _AnimConfig, Around)

  private:
    struct PartOnLine {
        Ref<HuntAnimalPart> part;
        Vector3 point;
        float distance;
    };
    void UseBulletCopy(Ref<HuntBullet> bullet);
    // Plays the whole replay. Raises `Event_HunterBattleRoundShowEnd` at the end, even if `FlyBullet` stops
    // early, but not for a `test`.
    Routine IEFlay3(bool test);
    Routine FlyBullet(bool test);
    void SetGameSpeed(float speed);
    Routine RestoreGameSpeed(float realSeconds);
    E_BodyPort HitPartType() const;
    bool IsHeadKill() const;
    Param3 SettingsFor(const SceneObject& animal) const;
    Vector3 OffsetToHitPart(Vector3 start, Vector3 direction) const;
    static float HeadCoverDepth(Vector3 cameraPosition, const Transform& brain);
    void PlaceCamera(const Param3& replaySettings, Vector3 startPoint, Vector3 endPoint);
    void FollowBullet(const Param3& replaySettings, float flightProgress, Vector3 endPoint);
    std::vector<PartOnLine> RayCastAllParts(Vector3 start, Vector3 dir, float dis) const; // nearest first
    static std::vector<Ref<SceneObject>> HideWounds(const std::vector<PartOnLine>& hitParts);
    void OpenSkin(const HuntAnimalPart& skin, Vector3 entryPoint, const HuntAnimalPart& organ);
    static void LightUpOrgan(const HuntAnimalPart& organ);
    static void HideBonesBefore(const HuntAITransform& animal, E_BodyPort reachedOrgan);
    void PlayHitEffect(EffectName name, Vector3 position, float size);
    void StopReplay();
    void DestroyAnimalCopy();

    HuntShootMath FireInfo;                                          // the shot that is replayed
    Ref<HuntBullet> _CurBullet;                                      // the copy that flies in this replay
    std::map<const HunterBulletInfo*, Ref<HuntBullet>> _HuntBullets; // one copy per kind of bullet
    std::vector<std::shared_ptr<EffectPlay>> hitEffects_;
    RoutineHandle flightRoutine_, speedRestoreRoutine_;
    bool hasSlowedGame_ = false; // this replay has slowed the game
};

} // namespace game
