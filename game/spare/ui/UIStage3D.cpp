#include <algorithm>

#include "engine/assets/AssetBundle.h"
#include "engine/assets/ObjectTree.h"
#include "engine/base/FromOutside.h"
#include "engine/scene/World.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/resources/HUtils.h"
#include "game/resources/ResMgr.h"
#include "game/spare/ui/UIStage3D.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(UI3DParent)
REGISTER_COMPONENT(UIStage3D)

void UI3DParent::OnStarted() {
    if (const Ref<GamePlay> game = GamePlay::Instance()) game->OnGameInit.Add(this, &UI3DParent::OnGameInit);
}

void UIStage3D::SwitchParent3DAndAnimitor(UIplayerName name) {
    GameDebug::Log(name);
    if (gameObject3D) gameObject3D->SetActive(false);
    if (name == UIplayerName::player_UI_GVE) name = UIplayerName::player_UI_PVP;
    Ref<SceneObject>& model = UIPlayerDir[name];
    if (!model) {
        const auto tree =
            AssetKit::ResMgr::Instance().LoadAssetsIgnoreRelease<ObjectTree>("UI/UI3DPlayer/" + ToText(name));
        if (!tree) return;
        model = Instantiate(tree, UIPlayerParent);
    }
    gameObject3D = model;
    uI3DParent = model->Get<UI3DParent>();
    roleClipPlayer = model->FirstBelow<ClipPlayer>();
    if (_3DCamera) _3DCamera->object->SetActive(UIController::Instance().GetCurrentBGsNeedShow3DUI());
    model->SetActive(true);
}

void UIStage3D::SetWeaponTurn(bool isSpinning) {
    GameDebug::Log("设置武器转圈", isSpinning);
    isTurnWeapon = isSpinning;
    if (isSpinning || !_Weapon3DParent) return;
    if (const Ref<SceneObject> weapon = _Weapon3DParent->Child(0))
        weapon->transform->SetLocalRotation(kIdentity);
}

void UIStage3D::Active3dCamera(bool isShown) {
    if (_Weapon3DCamera) _Weapon3DCamera->object->SetActive(isShown);
}

void UIStage3D::SwitchLigmap(LightMapMode mode) {
    if (mode == LightMapMode::PVE) SetLightMap(E_LightMapType::Day);
    if (mode == LightMapMode::GVE && GVESceneModel) SetLightMap(E_LightMapType::Night);
}

void UIStage3D::SetLightMap(E_LightMapType lightMap) {
    if (World::Current().ActiveScene().name != "UIScene") return;
    currentLightMap = lightMap;
    LoadSkyBox(lightMap == E_LightMapType::Night ? "sky_hell" : "");
}

void UIStage3D::LoadSkyBox(const std::string& sbName) {
    std::shared_ptr<Material>& sky = skybox[sbName];
    if (!sbName.empty() && !sky && StaysInside(sbName)) {
        std::string fileName = sbName;
        std::ranges::transform(fileName, fileName.begin(), [](unsigned char c) { return std::tolower(c); });
        if (const auto bundle = AssetBundle::Open(HUtils::DataPathWithPlatform() + "skybox/" + fileName))
            sky = std::dynamic_pointer_cast<Material>(bundle->Load(sbName));
    }
    Environment::Current()->skyMaterial = sky;
}

} // namespace game
