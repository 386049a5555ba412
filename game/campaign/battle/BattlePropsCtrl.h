// The side of a battle that owns what stands in its nodes to be broken, and what was dropped there.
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
        int32_t name = 0; // its kind
        NodeHandle nextHandle{};
        Ref<SceneObject> view;
        std::string parameter1;
    };
    std::map<int, Prop> propsList;

    // Puts a copy of the template where the record wants it, in its colour. One of the same ID goes.
    Prop& Add(const PropItem& item, Ref<SceneObject> original);
    void DeleteProps();
    void DeleteLastNodeProp(); // those that only belong to their node
    void ShowIcon(bool /*show*/) {}
    static void PropsSendEvent(int ID, Ref<PropsModel> prop, const std::string& event);
    static void OnPropsCreat(int ID, Ref<PropsModel> prop);

    void OnRestart(const LevelInfo&) override { Clear(); }
    void OnNextEvent(const NodeInfo*, const NodeInfo&) override { DeleteLastNodeProp(); }
    void OnExit(OutGameStation) override { Clear(); }

  private:
    void Clear(); // the marks over them go, too
};

} // namespace game
