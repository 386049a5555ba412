// One kill, seen again: the bullet flies the last metre to the animal, the body dissolves around it, and time
// nearly stops at each part that it reaches.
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

// The animals, by their models' names.
REFLECT_ENUM(EAnimTest, BaldEagle, Bear, Buffalo, Chamois_M, Deer, Mallard, Moose_M, Raccoon, WildBoar_M,
             WildBoar_Y, Wolf, Bighorn, Pronghorn, Puma)

// Where a kill is seen from. The hunt looks from beside.
REFLECT_ENUM(KillCamera, Beside, Flight, Orbit) // Flight: over the bullet's shoulder; Orbit: from all sides

// How the camera sees the kill of one kind of animal.
struct Param3 {
    float BulletOffset = 1; // metres before the wound where the bullet starts
    float CameraOffset = 3; // metres from the wound to the camera
    float FovStart = 60;    // degrees, closing in until the bullet reaches the animal
    float FovEnd = 30;
    float FocusK = 0.1f;          // metres behind the bullet where the camera looks at the start
    float BulletSpeed = 1;        // metres a second on the way there
    float CameraOffsetAngle = 90; // degrees to the side of the line of the shot
    REFLECT(Param3, void, BulletOffset, CameraOffset, FovStart, FovEnd, FocusK, BulletSpeed,
            CameraOffsetAngle)
};

struct AnimalParam3 {
    EAnimTest Animal{};
    Param3 Param, Head; // Head: of a kill by head or brain
    REFLECT(AnimalParam3, void, Animal, Param, Head)
};

class HuntHitShow3D : public Component {
  public:
    Ref<Camera> showCamera;
    Ref<SceneObject> TransAnimalPoint; // the animal stands here, unturned
    Ref<SceneObject> _AnimalPoint;
    Ref<SceneObject> BulletOperateObj, BulletHungObj; // what the flight moves; below it, the bullet's model
    MaybeRef<TrailRenderer> _TrailRenderer;
    float SpeedInside = 0.05f;             // metres a second within the animal
    std::vector<AnimalParam3> _AnimConfig; // an animal that isn't named is seen like a bear
    std::shared_ptr<Material> Around;      // the land far away, by day

    KillCamera view{};

    void Init(bool test);
    void InitShow(const HuntShootMath& info, Ref<SceneObject> obj, Ref<HuntBullet> bullet, float dis,
                  bool test);
    void Show(bool test); // with `test`, it neither bleeds nor tells its end
    void Close();         // the picture stays as it is
    void Clear();         // that goes, too

    const AnimalParam3* ConfigOf(const std::string& animal) const; // null: none is made for it

    void WarmUp(Ref<SceneObject> animal); // draws it half dissolved, which nobody sees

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
    void TakeBullet(Ref<HuntBullet> bullet);
    Routine IEFlay3(bool test); // tells its end, whatever happens
    Routine Fly(bool test);
    void SetSpeed(float scale); // of the whole game
    Routine RestoreTime(float realSeconds);
    E_BodyPort Scored() const; // what was hit
    bool KilledByHead() const;
    Param3 ParamOf(const SceneObject& animal) const;
    Vector3 ToHitPart(Vector3 start, Vector3 way) const;
    static float BeforeHead(Vector3 eye, const Transform& brain);
    void PlaceCamera(const Param3& param, Vector3 startPoint, Vector3 endPoint);
    void FollowBullet(const Param3& param, float way, Vector3 endPoint);
    std::vector<PartOnLine> RayCastAllParts(Vector3 start, Vector3 dir, float dis) const; // the nearest first
    static std::vector<Ref<SceneObject>> HideWounds(const std::vector<PartOnLine>& results);
    void OpenAround(const HuntAnimalPart& skin, Vector3 point, const HuntAnimalPart& organ);
    static void LightUp(const HuntAnimalPart& organ);
    static void ClearSightOf(const HuntAITransform& animal, E_BodyPort last);
    void PlayHitEffect(EffectName name, Vector3 pos, float size);
    void Stop();
    void DestroyCopy();

    HuntShootMath FireInfo;
    Ref<HuntBullet> _CurBullet;
    std::map<const HunterBulletInfo*, Ref<HuntBullet>> _HuntBullets; // made once, by their kind
    std::vector<std::shared_ptr<EffectPlay>> effects_;
    RoutineHandle flight_, restore_;
    bool slowed_ = false; // the game, by this show
};

} // namespace game
