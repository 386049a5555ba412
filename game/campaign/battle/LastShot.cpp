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
    constexpr const char* kUsual = "BOSS_execute_timeline";
    if (!Assets::Exists("Assets/HotRes/KOTimelineConfig.json")) return kUsual;
    auto file = AssetKit::ResMgr::Instance().LoadAssets<TextAsset>("KOTimelineConfig.json");
    std::string name = kUsual;
    if (file)
        Guarded("reading KOTimelineConfig", nullptr,
                [&] { name = ParseJson(file->text).value(std::to_string(levelID), std::string(kUsual)); });
    return name;
}

namespace {

// Puts the scene where the shot hits, facing the way the shot flies.
void PutAt(SceneObject& scene, const RayHit& hit, Vector3 direction) {
    scene.transform->SetPosition(hit.point);
    scene.transform->SetForward(Normalized(Vector3(direction.x, 0, direction.z)));
}

size_t LastTarget(const BulletInfo& shot) {
    size_t last = 0;
    for (size_t i = 0; i < shot.raycastHits.size(); ++i)
        if (const Ref<AIBase> met = CreatureOf(shot.raycastHits[i]); met && met->AiInfo.isKey) last = i;
    return last;
}

} // namespace

Routine ShowLastShot(std::string name, std::vector<BulletInfo> shots) {
    // Longest flight in seconds; lowest speed in metres per second.
    constexpr float kFlight = 1.2f, kSpeed = 40;
    const BulletInfo* main = MainShot(shots);
    const RayHit* hit = main ? &main->raycastHits[LastTarget(*main)] : nullptr;
    if (const Ref<HumanBase> person = hit ? CreatureOf(*hit).As<HumanBase>() : nullptr)
        person->UnFreezeOnAfterLastArrow(); // so that the victim can fall
    float speed = kSpeed;
    const std::vector<Ref<LastBullet>> flying = World::Current().FindAll<LastBullet>();
    for (const Ref<LastBullet>& bullet : flying) {
        if (hit) speed = std::max(speed, glm::distance(bullet->transform->Position(), hit->point) / kFlight);
        bullet->SetMove(speed);
    }
    if (!main) co_return;
    Ref<AnimatorObject> scene = CutScene::Play(name);
    if (scene) PutAt(*scene->object, *hit, main->bullet->velocity);
    // The scene shows a bullet of its own.
    if (scene && scene->object->Child("Bullet") && flying.size() == 1)
        for (const Ref<Renderer>& look : flying[0]->object->AllBelow<Renderer>()) look->SetEnabled(false);
    co_await Seconds(kFlight);
    co_await Until([scene] { return !scene || scene->isDone; });
    if (scene) scene->Stop();
}

} // namespace game
