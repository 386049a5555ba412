#include "game/ui/windows/UIModel.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"

namespace game {

UIModel::UIModel(WinName name, bool mustPreload) : m_winName(name) {
    if (mustPreload)
        UIController::AsyncLoadUI(
            name, [this](std::shared_ptr<ObjectTree> prefab) { OnLoadPrefab(std::move(prefab)); });
}

void UIModel::OnLoadPrefab(std::shared_ptr<ObjectTree> prefab) {
    UIController& controller = UIController::Instance();
    if (controller.IsPreload(m_winName)) controller.OnGetPrefab();
    m_Prefab = std::move(prefab);
}

bool UIModel::HasView() {
    if (_mViewBase) return true;
    if (!m_Prefab)
        UIController::SyncLoadUI(
            changedViewName.empty() ? ToText(m_winName) : changedViewName,
            [this](std::shared_ptr<ObjectTree> prefab) { OnLoadPrefab(std::move(prefab)); });
    Ref<SceneObject> original = m_Prefab ? m_Prefab->Original() : nullptr;
    if (original && original->Get<UIViewBase>()) return true;
    Log::Error(FormatText("Cant Load UI Prefab {0}", m_winName) +
               (original ? ": " + m_Prefab->location + " has no window view on its top node" : ""));
    return false;
}

Ref<SceneObject> UIModel::GetViewParent() const {
    UIController& controller = UIController::Instance();
    const UIModelConfigData* config = controller.Config(m_winName);
    if (!config) {
        Log::Error("没有配置当前的WinConfig  " + ToText(m_winName));
        return nullptr;
    }
    Ref<UICommpont> uiRoot = controller.commpont();
    return config->panelType == PanelType::Popup ? uiRoot->m_topParent : uiRoot->m_WinParent;
}

void UIModel::Load() {
    if (!_mViewBase) {
        if (!HasView()) return; // the template may have changed since the window was requested
        _mViewBase = Instantiate(m_Prefab, GetViewParent())->Get<UIViewBase>();
        _mViewBase->Init(m_winName);
    }
    _mViewBase->transform->SetLocalPosition(Vector3(0));
}

void UIModel::ChangeView(const std::string& viewName) {
    changedViewName = viewName;
    if (m_Prefab && m_Prefab->Original()->name != viewName) m_Prefab = nullptr;
}

void UIModel::Destroy() {
    if (!_mViewBase) return;
    _mViewBase->object->SetActive(false);
    engine::Destroy(_mViewBase->object);
    _mViewBase = nullptr;
    m_IsVisiable = false;
}

void UIModel::Show(bool isShown) {
    if (_mViewBase) _mViewBase->object->SetActive(isShown);
}

Routine UIModel::PreOpen(WinArgs args) {
    if (!m_IsVisiable) {
        Guarded(("the view of " + ToText(m_winName)).c_str(), nullptr, [this] { Load(); });
        if (!_mViewBase) co_return;
        Show(false);
        isRefreshedSinceOpen_ = false;
        Hook("OnOpenStart", &UIViewBase::OnOpenStart);
        Show(true);
        m_IsVisiable = true;
        UIController::Instance().SortUI(*this);
        Hook("OnHide", &UIViewBase::OnHide);
        co_await NextFrame();
    }
    Hook("Refresh", &UIViewBase::Refresh, args);
    isRefreshedSinceOpen_ = true;
    co_await NextFrame();
    if (_mViewBase) _mViewBase->OnDisplay();
}

Routine UIModel::Open() {
    Hook("OnShowStart", &UIViewBase::OnShowStart);
    UIController::SendOpenEvent(m_winName, "Start");
    co_await PlayAnimation(&UIViewBase::EnterAnimator);
    Hook("OnOpenComplete", &UIViewBase::OnOpenComplete);
    UIController::SendOpenEvent(m_winName, "Complete");
}

// Runs the animation as a routine of its own. If it fails, the window still opens or closes.
Routine UIModel::PlayAnimation(Routine (UIViewBase::*animation)()) {
    RoutineHandle routine;
    if (_mViewBase)
        Guarded("a window's animation", _mViewBase.Get(),
                [&] { routine = StartOnRoot((_mViewBase.Get()->*animation)()); });
    co_await routine;
}

void UIModel::PreClose() {
    m_IsVisiable = false;
    Hook("OnCloseStart", &UIViewBase::OnCloseStart);
}

Routine UIModel::PlayCloseAnimation() {
    co_await PlayAnimation(&UIViewBase::ExitAnimator);
}

void UIModel::UnLoad() {
    Show(false);
}

void UIModel::PlayerChanged() const {
    if (m_IsVisiable && isRefreshedSinceOpen_) Hook("OnPlayerChanged", &UIViewBase::OnPlayerChanged);
}

void UIModel::AfterCloseAnim() {
    UnLoad();
    Hook("OnCloseComplete", &UIViewBase::OnCloseComplete);
}

} // namespace game
