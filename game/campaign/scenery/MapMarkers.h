// Markers in the scene of a ground: `MapParent` is a place to attach props to, and `MapSceneProps` is a prop
// that is already part of the scene.
#pragma once

#include <vector>

#include "game/campaign/scenery/PropsModel.h"
#include "game/campaign/scenery/PropsName.h"

namespace game {

class MapParent : public Component {
  public:
    static inline std::vector<Ref<MapParent>> mapParentList;
    int32_t ID = 0;

    static Ref<MapParent> Find(int ID);
    static void CreatModel(int ID, Ref<SceneObject> prop); // attaches the prop to the marker `ID`

    void OnCreated() override { mapParentList.push_back(this); }
    void OnDestroyed() override { std::erase(mapParentList, this); }
    REFLECT(MapParent, Component, ID)
};

class MapSceneProps : public Component {
  public:
    static inline std::vector<Ref<MapSceneProps>> propsList;
    PropsName name{};
    int32_t ID = 0, nodeID = 0;
    MaybeRef<PropsView> view; // by default the one on its own object

    static Ref<MapSceneProps> Find(int ID);
    void Init(PropsModel& model); // gives its view to the model, then removes itself

    void OnCreated() override;
    void OnDestroyed() override { std::erase(propsList, this); }
    REFLECT(MapSceneProps, Component, name, ID, nodeID, view)
};

} // namespace game
