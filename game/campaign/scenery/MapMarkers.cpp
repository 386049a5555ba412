#include "game/campaign/scenery/MapMarkers.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"
#include "game/spare/core/GameUtil.h"

namespace game {

REGISTER_COMPONENT(MapParent)
REGISTER_COMPONENT(MapSceneProps)

template <class T>
static Ref<T> FindByID(const std::vector<Ref<T>>& markers, int ID) {
    auto found = std::ranges::find_if(markers, [ID](const Ref<T>& each) { return each && each->ID == ID; });
    return found == markers.end() ? nullptr : *found;
}

Ref<MapParent> MapParent::Find(int ID) {
    return FindByID(mapParentList, ID);
}

void MapParent::CreatModel(int ID, Ref<SceneObject> prop) {
    if (Ref<MapParent> parent = Find(ID)) return Util::SetParentZero(prop, parent->object);
    Log::Error(FormatText("ID:{0}Scene Parent is null", ID));
}

Ref<MapSceneProps> MapSceneProps::Find(int ID) {
    return FindByID(propsList, ID);
}

void MapSceneProps::OnCreated() {
    propsList.push_back(this);
    if (!view) view = Get<PropsView>();
}

void MapSceneProps::Init(PropsModel& model) {
    if (!view) return Log::Error(FormatText("请检查这个是否为空  ID: {0}", ID));
    model.SetView(view);
    std::erase(propsList, this);
    Destroy(this);
}

} // namespace game
