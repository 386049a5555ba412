// A prop of a level: what a node says of it, and its view, which comes some frames later. It is told of the
// events that its level wants it to hear, and tells those that happen to it.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets/ObjectTree.h"
#include "game/campaign/scenery/ObjectView.h"
#include "game/spare/world/GameLevelInfo.h"

namespace game {

class PropsModel;

// What is seen of a prop. Kinds derive from this and say what happens to them.
class PropsView : public ObjectView {
  public:
    Ref<PropsModel> model;
    virtual void Init() {}
    // Calls back when the event has come to pass.
    virtual void JudgePredicate(const std::string& /*id*/,
                                const std::function<void(Older::PropsEvent&)>& /*onGetDisptchEvent*/,
                                Older::PropsEvent&, const std::string& /*arg1*/,
                                const std::string& /*arg2*/) {}
    virtual void OnEventGet(const std::string& /*id*/, Ref<PropsModel> /*from*/, const std::string& /*arg1*/,
                            const std::string& /*arg2*/) {}

    REFLECT(PropsView, ObjectView)
};

class PropsModel : public engine::Object {
  public:
    explicit PropsModel(int ID);
    const int ID;

    const Older::PropsInfoItem* info() const { return m_info.get(); }
    Ref<PropsView> view() const { return m_view; }
    void SetView(Ref<PropsView> view);
    bool isActive() const { return bool(m_view); }
    bool isVisiable() const { return m_view && m_view->object->ActiveInScene(); }

    // As a node wants it from now on: new, as it is, changed, or gone.
    void ChangeInfo(const Older::PropsInfoItem& info, Ref<SceneObject> parent);
    void CreatModel(Ref<SceneObject> parent, std::function<void()> loaded);
    void LoadView(Ref<SceneObject> parent);
    void UnloadView(); // also one that is still to come

    void DisptchEvent(); // asks the view which of its events have come to pass
    std::string Label() const override;

  private:
    void OnLoadView(const std::shared_ptr<engine::ObjectTree>& original, Ref<SceneObject> parent);
    void OnEventGet(const std::string& eventID, Ref<PropsModel> from);

    std::shared_ptr<Older::PropsInfoItem> m_info;
    Ref<PropsView> m_view;
    std::function<void()> loadViewCallback; // once, when the next view comes
    int wish_ = 0;                          // counts what was asked for: only the latest comes
};

} // namespace game
