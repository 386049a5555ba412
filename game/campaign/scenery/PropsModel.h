// A prop of a level: its entry in the node, and its view, which is loaded some frames later. It receives the
// events that its entry names, and sends those that happen to it. The namespace `Older` contains the level
// format from before `LevelInfo`, which the entries of props still use.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets/ObjectTree.h"
#include "game/campaign/scenery/ObjectView.h"
#include "game/spare/world/GameLevelInfo.h"

namespace game {

class PropsModel;

// The view of a prop. Each kind derives from this class and says what events do to it.
class PropsView : public ObjectView {
  public:
    Ref<PropsModel> model;
    virtual void Init() {}
    // Calls back if the event has happened.
    virtual void JudgePredicate(const std::string& /*id*/,
                                const std::function<void(Older::PropsEvent&)>& /*onGetDisptchEvent*/,
                                Older::PropsEvent&, const std::string& /*arg1*/,
                                const std::string& /*arg2*/) {}
    virtual void OnEventGet(const std::string& /*id*/, Ref<PropsModel> /*from*/, const std::string& /*arg1*/,
                            const std::string& /*arg2*/) {}

    REFLECT(PropsView, ObjectView)
};

class PropsModel : public Object {
  public:
    explicit PropsModel(int ID);
    const int ID;

    const Older::PropsInfoItem* info() const { return m_info.get(); }
    Ref<PropsView> view() const { return m_view; }
    void SetView(Ref<PropsView> view);
    bool isActive() const { return bool(m_view); }
    bool isVisiable() const { return m_view && m_view->object->ActiveInScene(); }

    // Applies a node's entry for the prop: creates, keeps, changes or deletes it.
    void ChangeInfo(const Older::PropsInfoItem& newInfo, Ref<SceneObject> parent);
    void CreatModel(Ref<SceneObject> parent, std::function<void()> onLoaded);
    void LoadView(Ref<SceneObject> parent);
    void UnloadView(); // also cancels a view that is still loading

    void DisptchEvent(); // asks the view which of its events have happened
    std::string Label() const override;

  private:
    void OnLoadView(const std::shared_ptr<ObjectTree>& modelTree, Ref<SceneObject> parent);
    void OnEventGet(const std::string& eventID, Ref<PropsModel> sender);

    std::shared_ptr<Older::PropsInfoItem> m_info; // the prop's entry in the level
    Ref<PropsView> m_view;                        // null while it isn't loaded
    std::function<void()> loadViewCallback;       // called once, when the next view is loaded
    int latestViewLoadNumber_ = 0;                // of loading the view; results of older ones are dropped
};

} // namespace game
