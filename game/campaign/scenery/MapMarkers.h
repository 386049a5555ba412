// What a ground says of the props of its levels: where they hang, and which of them stand there already.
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
    static void CreatModel(int ID, Ref<SceneObject> prop); // hangs it there

    void OnCreated() override { mapParentList.push_back(this); }
    void OnDestroyed() override { std::erase(mapParentList, this); }
    REFLECT(MapParent, Component, ID)
};

class MapSceneProps : public Component {
  public:
    static inline std::vector<Ref<MapSceneProps>> propsList;
    PropsName name{};
    int32_t ID = 0, nodeID = 0;
    MaybeRef<PropsView> view; // its own object's when none is named

    static Ref<MapSceneProps> Find(int ID);
    void Init(PropsModel& model); // hands its view over, and is done

    void OnCreated() override;
    void OnDestroyed() override { std::erase(propsList, this); }
    REFLECT(MapSceneProps, Component, name, ID, nodeID, view)
};

} // namespace game
