#include "game/campaign/scenery/CutScene.h"

#include "engine/assets/ObjectTree.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "game/campaign/levels/ScenePlaces.h"
#include "game/campaign/scenery/UISkip.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UIController.h"

namespace game::CutScene {

Ref<AnimatorObject> Play(const std::string& name, std::function<void()> onOver) {
    constexpr float kCameraDepth = 98;
    const std::string path = "CutScene/" + name;
    Ref<SceneObject> sceneParent = ScenePlaces::animatorTransform();
    auto sceneTree = sceneParent ? AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(path) : nullptr;
    Ref<AnimatorObject> scene =
        sceneTree ? Instantiate(sceneTree, sceneParent)->Get<AnimatorObject>() : nullptr;
    if (!scene) {
        Log::Error("there is no cut scene " + path);
        if (onOver) onOver();
        return nullptr;
    }
    scene->animatorKey = name;
    scene->autoKill = false;
    if (Ref<Camera> camera = scene->object->FirstBelow<Camera>(true)) camera->depth = kCameraDepth;
    UISkip::OpenFor(scene);
    if (onOver) scene->OnComplete(std::move(onOver));
    scene->Play();
    return scene;
}

Routine Watch(std::string name) {
    Ref<AnimatorObject> scene = Play(name);
    while (scene && !scene->isDone) co_await NextFrame();
    if (scene) scene->Stop();
}

} // namespace game::CutScene
