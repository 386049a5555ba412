// Battle controller that owns the things that people have dropped. It can own props, too, but no
// battle calls `Add`: `Props` creates the props of a level.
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

    // Adds a copy of `original`, placed and coloured as in `propEntry`. Replaces the prop with the same ID.
    Prop& Add(const PropItem& propEntry, Ref<SceneObject> original);
    void DeleteProps();
    void DeleteLastNodeProp(); // only those that the level deletes after their node
    void ShowIcon(bool /*show*/) {}
    static void PropsSendEvent(int ID, Ref<PropsModel> prop, const std::string& event);
    static void OnPropsCreat(int ID, Ref<PropsModel> prop);

    void OnRestart(const LevelInfo&) override { DeletePropsAndIcons(); }
    void OnNextEvent(const NodeInfo*, const NodeInfo&) override { DeleteLastNodeProp(); }
    void OnExit(OutGameStation) override { DeletePropsAndIcons(); }

  private:
    void DeletePropsAndIcons();
};

} // namespace game
