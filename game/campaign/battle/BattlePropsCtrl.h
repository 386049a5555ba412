// Battle controller that owns the breakable objects of the nodes, and what was dropped there.
#pragma once

#include <map>
#include <string>

#include "game/campaign/levels/DroppedProps.h"
#include "game/spare/data/OtherRecords.h"

namespace game {

class PropsModel;

class BattlePropsCtrl : public DroppedProps {
  public:
    ~BattlePropsCtrl() override { DeleteProps(); }

    struct Prop {
        int ID = 0;
        int32_t name = 0; // kind of prop
        NodeHandle nextHandle{};
        Ref<SceneObject> view;
        std::string parameter1;
    };
    std::map<int, Prop> propsList;

    // Places a copy of `original` as `item` says, in its colour. Replaces the prop with the same ID.
    Prop& Add(const PropItem& item, Ref<SceneObject> original);
    void DeleteProps();
    void DeleteLastNodeProp(); // only those that belong to a single node
    void ShowIcon(bool /*show*/) {}
    static void PropsSendEvent(int ID, Ref<PropsModel> prop, const std::string& event);
    static void OnPropsCreat(int ID, Ref<PropsModel> prop);

    void OnRestart(const LevelInfo&) override { Clear(); }
    void OnNextEvent(const NodeInfo*, const NodeInfo&) override { DeleteLastNodeProp(); }
    void OnExit(OutGameStation) override { Clear(); }

  private:
    void Clear(); // also removes the icons over them
};

} // namespace game
