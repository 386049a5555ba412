// Suns that a scene shows: its own, and the one that a level asks for.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"
#include "game/core/SceneName.h"
#include "game/data/levels/LevelEnums.h"

namespace game {

// On the object of that name: the scene's own, for which each change of the light hides them.
class ChangingSunStateInScene : public engine::Component {
  public:
    std::vector<Ref<SceneObject>> SunObj;
    void ChangingSunState(bool isOpen);
    REFLECT(ChangingSunStateInScene, engine::Component, SunObj)
};

// The level's: one for each of two places and hours, all hidden at first.
class SceneSunObjCtrl : public engine::Component {
  public:
    Ref<SceneObject> NewYorkDay, NewYorkDusk, ChicagoDay, ChicagoDusk;

    // As the first node of a level has it: "x_y_z"; empty or "0_0_0": none. What no level said stays.
    static void Show(SceneName scene, SceneAtmosphere atmosphere, const std::string& sunPos);

    void SetSunPos(SceneName scene, SceneAtmosphere atmosphere, Vector3 position);
    void CloseAll();

    void OnCreated() override { CloseAll(); }

    REFLECT(SceneSunObjCtrl, engine::Component, NewYorkDay, NewYorkDusk, ChicagoDay, ChicagoDusk)
};

} // namespace game
