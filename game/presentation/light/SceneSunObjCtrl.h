// The suns of a scene: its own, and the one that a level can add.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"
#include "game/core/SceneName.h"
#include "game/data/levels/LevelEnums.h"

namespace game {

// The scene's own suns. Sits on the object of the same name. Each change of the light hides them.
class ChangingSunStateInScene : public Component {
  public:
    std::vector<Ref<SceneObject>> SunObj;
    void ChangingSunState(bool isShown);
    REFLECT(ChangingSunStateInScene, Component, SunObj)
};

// The sun that a level adds: one of four, for two cities by day and at dusk. All start hidden.
class SceneSunObjCtrl : public Component {
  public:
    Ref<SceneObject> NewYorkDay, NewYorkDusk, ChicagoDay, ChicagoDusk;

    // `sunPos` comes from the first node of a level: "x_y_z". Empty or "0_0_0" hides the sun; `kSunOfScene`
    // changes nothing.
    static void Show(SceneName scene, SceneAtmosphere atmosphere, const std::string& sunPos);

    void SetSunPos(SceneName scene, SceneAtmosphere atmosphere, Vector3 position);
    void CloseAll();

    void OnCreated() override { CloseAll(); }

    REFLECT(SceneSunObjCtrl, Component, NewYorkDay, NewYorkDusk, ChicagoDay, ChicagoDusk)
};

} // namespace game
