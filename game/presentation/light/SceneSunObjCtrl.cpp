#include "game/presentation/light/SceneSunObjCtrl.h"

#include "engine/assets/ObjectTree.h"
#include "engine/scene/World.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/data/levels/LevelInfo.h"
#include "game/resources/ResMgr.h"

namespace game {

REGISTER_COMPONENT(ChangingSunStateInScene)
REGISTER_COMPONENT(SceneSunObjCtrl)

void ChangingSunStateInScene::ChangingSunState(bool isShown) {
    for (const Ref<SceneObject>& sun : SunObj)
        if (sun) sun->SetActive(isShown);
}

void SceneSunObjCtrl::Show(SceneName scene, SceneAtmosphere atmosphere, const std::string& sunPos) {
    if (sunPos == NodeInfo::kSunOfScene) return;
    Ref<SceneSunObjCtrl> sunCtrl = FindFirst<SceneSunObjCtrl>(true);
    if (sunPos.empty() || sunPos == "0_0_0") {
        if (sunCtrl) sunCtrl->CloseAll();
        return;
    }
    if (!sunCtrl) {
        const auto tree = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("OtherPrefab/SceneSunObjCtrl");
        if (!tree) return;
        sunCtrl = Instantiate(tree, Find("BattleController"))->Get<SceneSunObjCtrl>();
        if (!sunCtrl) return;
    }
    sunCtrl->SetSunPos(scene, atmosphere, Vector3(Util::ToVector(sunPos, '_')));
    sunCtrl->object->SetActive(true);
}

void SceneSunObjCtrl::SetSunPos(SceneName scene, SceneAtmosphere atmosphere, Vector3 position) {
    GameDebug::Log(FormatText("设置太阳坐标  场景{0}   氛围{1}   坐标({2}, {3}, {4})", scene, atmosphere,
                              position.x, position.y, position.z));
    const bool isDay = BasicAtmosphere(atmosphere) == SceneAtmosphere::Morn,
               isDusk = atmosphere == SceneAtmosphere::Dusk;
    Ref<SceneObject> sun;
    if (scene == SceneName::Chicago) sun = isDusk ? ChicagoDusk : isDay ? ChicagoDay : nullptr;
    if (scene == SceneName::NewYork) sun = isDusk ? NewYorkDusk : isDay ? NewYorkDay : nullptr;
    if (sun) sun->SetActive(true);
    transform->SetLocalPosition(position);
}

void SceneSunObjCtrl::CloseAll() {
    for (const Ref<SceneObject>& sun : {NewYorkDay, NewYorkDusk, ChicagoDay, ChicagoDusk})
        if (sun) sun->SetActive(false);
}

} // namespace game
