#include "game/campaign/scenery/PropsModel.h"

#include <algorithm>

#include "engine/animation/Rig.h"
#include "engine/base/Log.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/scenery/MapMarkers.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/data/DataMgr.h"
#include "game/data/generated/Tables.h"
#include "game/resources/ResMgr.h"
#include "game/spare/core/GameUtil.h"

namespace game {

REGISTER_COMPONENT(PropsView)

Ref<SceneObject> ObjectView::FindPart(const std::string& name) const {
    auto found = std::ranges::find(views, name, &NamedPart::name);
    return found == views.end() ? FindNode(*object, name) : Ref(found->part->object);
}

std::string ObjectView::Value(const std::string& name) const {
    auto found = std::ranges::find(values, name, &NamedText::name);
    return found == values.end() ? "" : found->text;
}

PropsModel::PropsModel(int ID) : ID(ID) {
    EventCenter::GetEvent(ConstKey::Event_PropsEvent)->Register(this, &PropsModel::OnEventGet);
}

std::string PropsModel::Label() const {
    return FormatText("prop {0} {1}", ID, m_info ? m_info->name : "");
}

void PropsModel::SetView(Ref<PropsView> view) {
    m_view = view;
    if (!view) return;
    view->model = this;
    view->Init();
}

// ---- The view ----

void PropsModel::CreatModel(Ref<SceneObject> parent, std::function<void()> onLoaded) {
    LoadView(parent);
    loadViewCallback = std::move(onLoaded);
}

void PropsModel::LoadView(Ref<SceneObject> parent) {
    const int viewLoadNumber = ++latestViewLoadNumber_;
    std::shared_ptr<const Config::ChapterGoodsData> goodsRow;
    for (const auto& row : DataMgr::Instance().LevelTables->TbChapterGoodsData.DataList())
        if (m_info && row->PropModel == m_info->name) goodsRow = row; // the last match counts
    if (!goodsRow) return;
    AssetKit::ResMgr::Instance().PreloadPrefab<ObjectTree>(
        goodsRow->PropModelRoute + "/" + m_info->name,
        [self = Ref(this), parent, viewLoadNumber](auto modelTree) {
            if (self && self->latestViewLoadNumber_ == viewLoadNumber && modelTree)
                self->OnLoadView(modelTree, parent);
        });
}

void PropsModel::OnLoadView(const std::shared_ptr<ObjectTree>& modelTree, Ref<SceneObject> parent) {
    if (m_view) Destroy(m_view->object); // replaces the previous view
    Ref<PropsView> view = Instantiate(modelTree, parent)->Get<PropsView>();
    if (!view) return Log::Error(Label() + ": its template shows no prop");
    SetView(view);
    if (m_info && m_info->isHide) view->object->SetActive(false);
    if (auto onLoaded = std::exchange(loadViewCallback, nullptr)) onLoaded();
}

void PropsModel::UnloadView() {
    ++latestViewLoadNumber_;
    loadViewCallback = nullptr;
    if (m_view) Destroy(m_view->object);
    m_view = nullptr;
}

// ---- A node's entry ----

void PropsModel::ChangeInfo(const Older::PropsInfoItem& newInfo, Ref<SceneObject> parent) {
    using Older::InHeritState, Older::PropsCreatState;
    const bool isPartOfScene = newInfo.creatState == PropsCreatState::CurrentExit;
    if (!m_info || newInfo.inHeristate != InHeritState::Stay)
        m_info = std::make_shared<Older::PropsInfoItem>(newInfo);
    if (isPartOfScene && !m_view) {
        if (Ref<MapSceneProps> marker = MapSceneProps::Find(ID))
            marker->Init(*this);
        else
            Log::Error(FormatText("挂在的脚本没有ID为{0}的物品,请仔细查阅", ID));
    }
    auto placeView = [this, pos = newInfo.pos, dir = newInfo.dir] {
        m_view->transform->SetPosition(pos);
        m_view->transform->SetEulerAngles(dir);
    };
    switch (newInfo.inHeristate) {
    case InHeritState::New:
        if (newInfo.creatState == PropsCreatState::CreatWorld) CreatModel(parent, placeView);
        if (newInfo.creatState == PropsCreatState::CreatLocal) {
            Ref<MapParent> parentMarker = MapParent::Find(newInfo.creatParentID);
            if (!parentMarker) return Log::Error(FormatText("{0}:找不到父节点", newInfo.creatParentID));
            CreatModel(parentMarker->object, [this] { Util::SetPosZero(m_view->object); });
        }
        break;
    case InHeritState::Stay: break;
    case InHeritState::Modify:
        if (!m_view && !loadViewCallback) break; // neither loaded nor loading
        if (isPartOfScene) {
            if (m_view) m_view->Init();
            break;
        }
        UnloadView();
        CreatModel(parent, placeView);
        break;
    case InHeritState::Delete: UnloadView(); break;
    }
}

// ---- Events ----

// An event may replace `m_info`. `currentInfo` keeps the old one alive until the loop is over.
void PropsModel::OnEventGet(const std::string& eventID, Ref<PropsModel> sender) {
    const auto currentInfo = m_info;
    if (!m_view || !currentInfo) return;
    for (const Older::PropsEvent& event : currentInfo->registerEvent) {
        if (event.ID != eventID) continue;
        for (const Older::PropsEventArgs& action : event.eventArgs) {
            if (!m_view) return;
            if (!Tools::RandomValue(action.rate)) continue;
            GameDebug::Log(m_view->object->name, eventID, action.ID);
            m_view->OnEventGet(action.ID, sender, action.arg1, action.arg2);
        }
    }
}

void PropsModel::DisptchEvent() {
    const auto currentInfo = m_info;
    if (!currentInfo) return;
    const auto decreaseCount = [](Older::PropsEvent& event) {
        if (event.count != -1) --event.count;
    };
    for (Older::PropsEvent& event : currentInfo->disptchEvent)
        if (m_view && (event.count > 0 || event.count == -1))
            m_view->JudgePredicate(event.ID, decreaseCount, event, event.arg1, event.arg2);
}

} // namespace game
