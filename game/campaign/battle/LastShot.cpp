#include "game/campaign/battle/LastShot.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "game/campaign/arms/LastBullet.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/scenery/CutScene.h"
#include "game/resources/ResMgr.h"
#include "game/world/animals/AIBase.h"

namespace game {

std::string GetKOTimelineName(int levelID) {
    constexpr const char* kDefaultScene = "BOSS_execute_timeline";
    if (!Assets::Exists("Assets/HotRes/KOTimelineConfig.json")) return kDefaultScene;
    auto file = AssetKit::ResMgr::Instance().LoadAssets<TextAsset>("KOTimelineConfig.json");
    std::string sceneName = kDefaultScene;
    if (file)
        Guarded("reading KOTimelineConfig", nullptr, [&] {
            sceneName = ParseJson(file->text).value(std::to_string(levelID), std::string(kDefaultScene));
        });
    return sceneName;
}

namespace {

// Puts the scene where the shot hits, facing the way the shot flies.
void PlaceAtHit(SceneObject& scene, const RayHit& hit, Vector3 shotDirection) {
    scene.transform->SetPosition(hit.point);
    scene.transform->SetForward(Normalized(Vector3(shotDirection.x, 0, shotDirection.z)));
}

size_t LastTargetHitIndex(const BulletInfo& shot) {
    size_t lastTargetIndex = 0;
    for (size_t i = 0; i < shot.raycastHits.size(); ++i)
        if (const Ref<AIBase> creature = CreatureOf(shot.raycastHits[i]); creature && creature->AiInfo.isKey)
            lastTargetIndex = i;
    return lastTargetIndex;
}

} // namespace

Routine ShowLastShot(std::string sceneName, std::vector<BulletInfo> shots) {
    constexpr float kMaxFlightSeconds = 1.2f, kMinSpeed = 40;
    const BulletInfo* mainShot = MainShot(shots);
    const RayHit* targetHit = mainShot ? &mainShot->raycastHits[LastTargetHitIndex(*mainShot)] : nullptr;
    if (const Ref<HumanBase> person = targetHit ? CreatureOf(*targetHit).As<HumanBase>() : nullptr)
        person->UnFreezeOnAfterLastArrow(); // so that the victim can fall
    float bulletSpeed = kMinSpeed;
    const std::vector<Ref<LastBullet>> bullets = World::Current().FindAll<LastBullet>();
    for (const Ref<LastBullet>& bullet : bullets) {
        if (targetHit)
            bulletSpeed =
                std::max(bulletSpeed,
                         glm::distance(bullet->transform->Position(), targetHit->point) / kMaxFlightSeconds);
        bullet->SetMove(bulletSpeed);
    }
    if (!mainShot) co_return;
    Ref<AnimatorObject> cutScene = CutScene::Play(sceneName);
    if (cutScene) PlaceAtHit(*cutScene->object, *targetHit, mainShot->bullet->velocity);
    // The cut scene shows a bullet of its own.
    if (cutScene && cutScene->object->Child("Bullet") && bullets.size() == 1)
        for (const Ref<Renderer>& renderer : bullets[0]->object->AllBelow<Renderer>())
            renderer->SetEnabled(false);
    co_await Seconds(kMaxFlightSeconds);
    co_await Until([cutScene] { return !cutScene || cutScene->isDone; });
    if (cutScene) cutScene->Stop();
}

} // namespace game
