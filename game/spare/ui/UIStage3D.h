// Shows 3D models among the windows, with light and a sky. Belongs on the root of the UI, beside
// `UICommpont`. No window of the game uses it.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/animation/ClipPlayer.h"
#include "engine/render/Camera.h"
#include "game/core/SceneSingleton.h"
#include "game/spare/presentation/LightMapType.h"

namespace game {

REFLECT_ENUM(UIplayerName, player_UI, player_UI_PVP, player_UI_GVE)
REFLECT_ENUM(LightMapMode, PVE, GVE)

// Belongs on the root of each model that `UIStage3D` shows.
class UI3DParent : public Component {
  public:
    MaybeRef<SceneObject> gunRoot, gunIdleRoot;
    MaybeRef<Camera> camera3d;
    bool isInitComplete = false; // the game has started
    void OnStarted() override;
    REFLECT(UI3DParent, Component, gunRoot, gunIdleRoot, camera3d)

  private:
    void OnGameInit() { isInitComplete = true; }
};

class UIStage3D : public SceneSingleton<UIStage3D> {
  public:
    MaybeRef<Camera> _3DCamera, _Weapon3DCamera;
    MaybeRef<SceneObject> UIPlayerParent, _Weapon3DShow, _Weapon3DParent, GVESceneModel;
    std::map<UIplayerName, Ref<SceneObject>> UIPlayerDir; // models that were loaded before
    // The model that is shown, and two of its components.
    Ref<SceneObject> gameObject3D;
    Ref<UI3DParent> uI3DParent;
    Ref<ClipPlayer> roleClipPlayer;
    bool isTurnWeapon = true; // whether the rifle spins
    std::optional<E_LightMapType> currentLightMap;

    void SwitchParent3DAndAnimitor(UIplayerName name);
    void SetWeaponTurn(bool isSpinning);
    void Active3dCamera(bool isShown);
    void SwitchLigmap(LightMapMode mode);
    void SetLightMap(E_LightMapType lightMap);  // only works while no ground is loaded
    void LoadSkyBox(const std::string& sbName); // empty = no sky

    REFLECT(UIStage3D, Component, _3DCamera, _Weapon3DCamera, UIPlayerParent, _Weapon3DShow, _Weapon3DParent,
            GVESceneModel)

  private:
    std::map<std::string, std::shared_ptr<Material>> skybox; // the loaded skies, by name
};

} // namespace game
