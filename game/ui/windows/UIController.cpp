#include "game/ui/windows/UIController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/data/DataEvents.h"
#include "game/http/NetWorkHttp.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/resources/ResMgr.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/notices/UILoading.h"
#include "game/ui/windows/PopWinCtrl.h"
#include "game/ui/windows/UICommpont.h"

namespace game {

REGISTER_DATA(UIConfigData)

namespace {

// Sends an event. If a listener fails, the windows still open and close.
template <class... T, class... A>
void SendEvent(EventName<T...> name, const A&... arguments) {
    Guarded(name.text, nullptr, [&] { EventCenter::Dispatch(name, arguments...); });
}

void RunCallback(const UIPlayCallBack::Call& callBack, UIModel& model) {
    if (callBack) Guarded("a window's callback", model.viewBase().Get(), [&] { callBack(model); });
}

const std::string kRequestFreezeKey = "a requested window"; // freezes the input until it opens

bool IsOneOf(WinName name, std::initializer_list<WinName> names) {
    return std::ranges::find(names, name) != names.end();
}

} // namespace

UIController::UIController() {
    EventCenter::GetEvent(ConstKey::Event_RowsChanged)->Register(this, &UIController::OnPlayerDataChanged);
}
UIController::~UIController() = default;

AsyncLoadProcess UIController::Init(AsyncLoadProcess process) {
    process.Reset();
    NetWorkHttp::Instance().onWaiting = [this](bool isWaiting) {
        isWaiting ? OpenLoading(false) : CloseLoading(0, {});
    };
    preLoad = {WinName::HunterMainUI, WinName::LevelSelectUI, WinName::GoogleCloudPopUI, WinName::HudUI};
    voter.OnComplete([this, process]() mutable {
        // Also called later: a hunt loads another template for `HudUI`, which counts as one more vote.
        if (process.IsDone()) return;
        OnUIMgrInitComplete.Raise();
        process.SetComplete();
    });
    for (const auto& [text, value] : DescribeEnum(WinName{}).Members()) {
        auto name = static_cast<WinName>(value);
        if (name != WinName::None) m_windows[name] = std::make_unique<UIModel>(name, IsPreload(name));
    }
    auto windowSettings = AssetKit::ResMgr::Instance().LoadAssets<UIConfigData>("UI/UIConfigData");
    GameDebug::Log("UIConfigData 加载完成！");
    if (windowSettings)
        for (const UIModelConfigData& config : windowSettings->configData) {
            uiModelConfigDataDic[config.winName] = config;
            if (UIModel* window = Get(config.winName); window && !config.view.empty())
                window->ChangeView(config.view);
        }
    else
        Log::Error("UI/UIConfigData is missing: no window can be shown");
    return process;
}

void UIController::AsyncLoadUI(WinName name, OnTemplate onTemplate) {
    AssetKit::ResMgr::Instance().PreloadPrefab<ObjectTree>(GetUIPrefabPath(ToText(name)),
                                                           std::move(onTemplate));
}

void UIController::SyncLoadUI(const std::string& name, const OnTemplate& onTemplate) {
    onTemplate(AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(GetUIPrefabPath(name)));
}

void UIController::UnLoadUI(WinName name) const {
    if (UIModel* window = Get(name)) window->Destroy();
}

bool UIController::IsPreload(WinName name) const {
    return std::ranges::find(preLoad, name) != preLoad.end();
}

UIModel* UIController::Get(WinName winName) const {
    auto found = m_windows.find(winName);
    return found == m_windows.end() ? nullptr : found->second.get();
}

const UIModelConfigData* UIController::Config(WinName winName) const {
    auto found = uiModelConfigDataDic.find(winName);
    return found == uiModelConfigDataDic.end() ? nullptr : &found->second;
}

PanelType UIController::GetPanelType(WinName winName) const {
    const UIModelConfigData* config = Config(winName);
    return config ? config->panelType : PanelType::BG;
}

Ref<UICommpont> UIController::commpont() const {
    return UICommpont::Instance();
}

void UIController::SendOpenEvent(WinName winName, const char* phase) {
    SendEvent(ConstKey::Envnt_UI_Open, winName, phase);
}

// ---- Opening ----

UIController::CallBack UIController::OpenWin(WinName winName, OpenFlag flag, WinArgs args) {
    GameDebug::Log("OpenWin", winName);
    auto callbacks = std::make_shared<UIPlayCallBack>();
    if (!IsOneOf(winName, {WinName::HudUI, WinName::HunterMainUI})) PlayUISound("tanchuangdakai");
    RequestWindow({winName, flag, callbacks, std::move(args)});
    return callbacks;
}

void UIController::RequestWindow(OpenWinParams request) {
    if (!HasViewOrTellPlayer(request.winName)) return;
    if (isOnOpenWin) {
        openWinParamsQueue.push_back(std::move(request));
        return;
    }
    currentOpenCoroutine.Stop();
    FreezeUI(kRequestFreezeKey); // at once, because a slow frame may contain a second tap
    currentOpenCoroutine = StartCoroutine(OpenAtEndOfFrame(std::move(request)));
}

Routine UIController::OpenAtEndOfFrame(OpenWinParams request) {
    UIModel* model = Get(request.winName);
    OpenSortStack(*model, request.flag);
    co_await EndOfFrame();
    currentOpenCoroutine = {}; // from here on, new requests are queued
    isOnOpenWin = true;
    // Closes the current window only if it fills the screen, whatever the new one does.
    UIModel* currentWindow = m_currentUI;
    WinName windowToClose = currentWindow && GetPanelType(currentWindow->winName()) == PanelType::BG
                                ? currentWindow->winName()
                                : WinName::None;
    if (currentWindow != model && IsOnStack(*model)) { // not if the new window was closed meanwhile
        m_currentUI = model;
        co_await SwitchWindow(windowToClose, request.winName, request.uiPlayCallBack, request.args);
    }
    isOnOpenWin = false;
    UnFreezeUI(kRequestFreezeKey);
    RequestQueuedWindows();
}

// Returns whether the window has a view. If not, shows a toast and leaves the stack as it is.
bool UIController::HasViewOrTellPlayer(WinName winName) {
    UIModel* model = Get(winName);
    if (!model) Log::Error("there is no window " + ToText(winName));
    if (model && model->HasView()) return true;
    ShowNotAvailable();
    StartCoroutine(ReopenLatestIfNoneOpen(winName));
    return false;
}

void UIController::ShowNotAvailable() {
    BlackFlyTipSpawner::Show(Words("way_later"));
}

void UIController::CancelOpen(UIModel& model) {
    CloseSortStack(model);
    PopWinCtrl::Instance().CheckPopUI(model.winName()); // opens the next popup in the queue
    StartCoroutine(ReopenLatestIfNoneOpen(model.winName()));
}

// If a window can't be shown, the previous one may be closed already. Then this reopens the latest window on
// the stack, so that the screen isn't empty.
Routine UIController::ReopenLatestIfNoneOpen(WinName refusedWindow) {
    co_await EndOfFrame();
    if (m_currentUI || isOnOpenWin || currentOpenCoroutine || m_winPool.empty()) co_return;
    WinName latestWindow = m_winPool.back()->winName();
    if (latestWindow != refusedWindow) OpenWin(latestWindow, OpenFlag::CheckRepeat);
}

// Applies all queued requests to the stack, in order. Only the last one is opened.
void UIController::RequestQueuedWindows() {
    while (!openWinParamsQueue.empty()) {
        OpenWinParams request = std::move(openWinParamsQueue.front());
        openWinParamsQueue.pop_front();
        RequestWindow(std::move(request));
    }
}

UIController::CallBack UIController::PopupWin(WinName winName, OpenFlag, WinArgs args) {
    auto callbacks = std::make_shared<UIPlayCallBack>();
    if (!HasViewOrTellPlayer(winName)) {
        PopWinCtrl::Instance().CheckPopUI(winName); // opens the next popup in the queue
        return callbacks;
    }
    UIModel* model = Get(winName);
    OpenSortStack(*model, OpenFlag::Popup);
    if (model == m_currentUI) return callbacks;
    m_currentUI = model;
    StartCoroutine(SwitchWindow(WinName::None, winName, callbacks, std::move(args)));
    if (winName != WinName::HuntUI_GameTipsPanel) PlayUISound("tanchuangdakai");
    return callbacks;
}

Routine UIController::SwitchWindow(WinName closedWindow, WinName openedWindow, CallBack callbacks,
                                   WinArgs args) {
    willSwitchPanel(closedWindow, openedWindow);
    UIModel *closedModel = Get(closedWindow), *openedModel = Get(openedWindow);
    if (closedModel) closedModel->Hook("WillSwitchTo", &UIViewBase::WillSwitchTo, openedWindow);
    co_await RunClosing(closedWindow, nullptr);
    if (closedModel) closedModel->Hook("AfterSwitchTo", &UIViewBase::AfterSwitchTo, openedWindow);
    if (openedModel->closeAnimationCount > 0) { // still closing: reopens it afterwards
        co_await Until([openedModel] { return openedModel->closeAnimationCount == 0; });
        if (!IsOnStack(*openedModel)) co_return; // closed again meanwhile
    }
    openedModel->Hook("WillSwitchToFrom", &UIViewBase::WillSwitchToFrom, closedWindow);
    co_await RunOpening(openedWindow, callbacks, std::move(args));
    openedModel->Hook("AfterSwitchToFrom", &UIViewBase::AfterSwitchToFrom, closedWindow);
}

Routine UIController::RunOpening(WinName winName, CallBack callbacks, WinArgs args) {
    UIModel* model = Get(winName);
    FreezeUI(model);
    if (GetPanelType(winName) == PanelType::Popup) PopWinCtrl::Instance().currentPopwin = winName;
    onOpenUIStart.Raise(winName);
    bool needsAnimation = !model->isVisiable();
    co_await model->PreOpen(std::move(args));
    if (!model->viewBase()) {
        UnFreezeUI(model);
        CancelOpen(*model);
        co_return;
    }
    RunCallback(callbacks->onStartCallBack, *model);
    if (needsAnimation) co_await model->Open();
    RunCallback(callbacks->onCompleteOpenCallBack, *model);
    UnFreezeUI(model);
}

// ---- Closing ----

UIController::CallBack UIController::CloseWin(WinName winName) {
    auto callbacks = std::make_shared<UIPlayCallBack>();
    if (UIModel* model = Get(winName)) CloseSortStack(*model);
    StartCoroutine(RunClosing(winName, callbacks));
    if (!IsOneOf(winName,
                 {WinName::HudUI_Hunt_GameStartPanel, WinName::HuntUI_GameTipsPanel, WinName::QTEUI}))
        PlayUISound("tanchuangguanbi");
    CheckSpeacialWinname();
    return callbacks;
}

Routine UIController::RunClosing(WinName winName, CallBack callbacks) {
    SendEvent(ConstKey::Envnt_UI_CloseStart, winName);
    if (UIModel* model = Get(winName)) {
        FreezeUI(model);
        ++model->closeAnimationCount;
        model->PreClose();
        if (callbacks) RunCallback(callbacks->onStartCallBack, *model);
        co_await model->PlayCloseAnimation();
        co_await NextFrame();
        model->AfterCloseAnim();
        --model->closeAnimationCount;
        if (callbacks) RunCallback(callbacks->onCompleteOpenCallBack, *model);
        UnFreezeUI(model);
    }
    onCloseUIComplete.Raise(winName);
    SendEvent(ConstKey::Event_CompleteCloseAnim, winName);
}

void UIController::CloseWinImmediately(WinName winName) {
    UIModel* model = Get(winName);
    if (model) CloseSortStack(*model);
    FreezeUI(winName);
    if (model) {
        model->PreClose();
        model->AfterCloseAnim();
    }
    SendEvent(ConstKey::Event_CompleteCloseAnim, winName);
    PlayUISound("tanchuangguanbi");
    UnFreezeUI(winName);
    onCloseUIComplete.Raise(winName);
    CheckSpeacialWinname();
}

UIController::CallBack UIController::CloseCurrentWin() {
    return m_currentUI ? CloseWin(m_currentUI->winName()) : nullptr;
}

void UIController::CloseAllShownWin(bool needAnim) {
    while (m_currentUI) {
        if (needAnim)
            CloseWin(m_currentUI->winName());
        else
            CloseWinImmediately(m_currentUI->winName());
    }
}

void UIController::Back() {
    if (m_winPool.size() < 2 || currentOpenCoroutine) return;
    WinName previousWindow = m_winPool[m_winPool.size() - 2]->winName();
    if (previousWindow == WinName::LevelSelectUI && m_currentUI &&
        m_currentUI->winName() == WinName::HunterMainUI) {
        AudioManager::Instance().StopChannel(EAudioChannel::Music);
        GamePlay::Instance()->StartBGM();
    }
    OpenWin(previousWindow, OpenFlag::CheckRepeat);
}

// ---- The stack ----

void UIController::OpenSortStack(UIModel& model, OpenFlag flag) {
    auto latestStackEntry = std::find(m_winPool.rbegin(), m_winPool.rend(), &model);
    bool isOnStack = latestStackEntry != m_winPool.rend();
    switch (flag) {
    case OpenFlag::Ignore:
        if (m_winPool.empty() || m_winPool.back() != &model) m_winPool.push_back(&model);
        return;
    case OpenFlag::CheckRepeat:
        if (isOnStack)
            m_winPool.erase(latestStackEntry.base(), m_winPool.end());
        else
            m_winPool.push_back(&model);
        return;
    case OpenFlag::MoveIndex:
        if (isOnStack) m_winPool.erase(std::next(latestStackEntry).base());
        m_winPool.push_back(&model);
        return;
    case OpenFlag::Popup:
        std::erase(m_winPool, &model);
        m_winPool.push_back(&model);
        return;
    }
}

void UIController::CloseSortStack(UIModel& model) {
    auto latestStackEntry = std::find(m_winPool.rbegin(), m_winPool.rend(), &model);
    if (latestStackEntry != m_winPool.rend()) m_winPool.erase(std::next(latestStackEntry).base());
    if (m_currentUI == &model) m_currentUI = nullptr;
    // If the closed window is on the stack twice, its other entry may be on top now. That one doesn't become
    // current: the window is closing, although it may still be visible.
    UIModel* topModel = m_winPool.empty() ? nullptr : m_winPool.back();
    if (!topModel || topModel == &model || !topModel->isVisiable()) return;
    m_currentUI = topModel;
    topModel->Hook("OnRefocus", &UIViewBase::OnRefocus);
    if (GetPanelType(topModel->winName()) == PanelType::BG &&
        PopWinCtrl::Instance().IsWinClear(topModel->winName())) {
        SendOpenEvent(topModel->winName(), "Start");
        SendOpenEvent(topModel->winName(), "Complete");
    }
}

void UIController::CheckSpeacialWinname() {
    if (m_currentUI && m_currentUI->winName() == WinName::LevelSelectUI) OnLevelsShown.Raise();
}

bool UIController::IsOnStack(const UIModel& model) const {
    return std::ranges::find(m_winPool, &model) != m_winPool.end();
}

void UIController::RemvoeAllWin(WinName winName) {
    std::erase(m_winPool, Get(winName));
}

void UIController::RemoveToWinName(WinName winName, bool fromBack) {
    UIModel* model = Get(winName);
    auto stackEntry = fromBack ? std::find(m_winPool.rbegin(), m_winPool.rend(), model).base()
                               : std::ranges::find(m_winPool, model);
    if (fromBack) {
        if (stackEntry != m_winPool.begin()) m_winPool.erase(stackEntry, m_winPool.end());
    } else if (stackEntry != m_winPool.end()) {
        m_winPool.erase(std::next(stackEntry), m_winPool.end());
    }
}

WinName UIController::GetCurrentBGWin() const {
    if (m_currentUI && GetPanelType(m_currentUI->winName()) == PanelType::BG) return m_currentUI->winName();
    for (auto stackEntry = m_winPool.rbegin(); stackEntry != m_winPool.rend(); ++stackEntry)
        if (GetPanelType((*stackEntry)->winName()) == PanelType::BG && (*stackEntry)->isVisiable())
            return (*stackEntry)->winName();
    return WinName::None;
}

bool UIController::IsHunting() const {
    constexpr WinName kRivalSearchWindow = WinName::HudUI_Hunt_GameStartPanel;
    return uiGameStation != GameStation::UI || GetLastWinName() == kRivalSearchWindow ||
           GetCurrentBGWin() == kRivalSearchWindow;
}

bool UIController::GetCurrentBGsNeedShow3DUI() const {
    return GetsNeedShow3DUI(GetCurrentBGWin());
}

bool UIController::GetsNeedShow3DUI(WinName winName) const {
    const UIModelConfigData* config = Config(winName);
    return config && config->needShow3DUI;
}

bool UIController::IsContainPopUI() const {
    return std::ranges::any_of(
        m_winPool, [this](UIModel* model) { return GetPanelType(model->winName()) == PanelType::Popup; });
}

WinName UIController::GetLastWinName() const {
    return m_winPool.empty() ? WinName::None : m_winPool.back()->winName();
}

bool UIController::IsInFront(WinName winName) const {
    return !IsFreezeUI() && m_currentUI && m_currentUI->winName() == winName && GetLastWinName() == winName;
}

WinName UIController::GetLastOpenWinName() const {
    return m_winPool.size() < 2 ? WinName::None : m_winPool[m_winPool.size() - 2]->winName();
}

void UIController::SortUI() {
    if (m_currentUI) SortUI(*m_currentUI);
}

void UIController::SortUI(const UIModel& model) {
    if (model.viewBase()) model.viewBase()->object->SetAsLastSibling();
    if (Ref<UICommpont> uiRoot = commpont(); uiRoot && uiRoot->m_Mask)
        uiRoot->m_Mask->object->SetAsLastSibling();
}

// ---- Changes of the player's data ----

void UIController::OnPlayerDataChanged() {
    if (!playerChangeRoutine_) playerChangeRoutine_ = StartCoroutine(NotifyOfPlayerChange());
}

// Waits until a requested window starts to open, because the window that it replaces needn't be refreshed.
Routine UIController::NotifyOfPlayerChange() {
    co_await EndOfFrame();
    co_await Until([this] { return !currentOpenCoroutine; });
    for (const auto& [name, window] : m_windows) window->PlayerChanged();
}

// ---- Input freeze ----

void UIController::FreezeUI(FreezeKey key) {
    if (std::ranges::find(m_freezeList, key) != m_freezeList.end()) return;
    if (auto* owner = std::get_if<Ref<const Object>>(&key)) StartCoroutine(UnFreezeWhenDestroyed(*owner));
    m_freezeList.push_back(std::move(key));
    if (Ref<UICommpont> uiRoot = commpont()) uiRoot->m_Mask->object->SetActive(true);
}

// Ends the freeze of an object that is destroyed before it calls `UnFreezeUI`.
Routine UIController::UnFreezeWhenDestroyed(Ref<const Object> owner) {
    co_await Until(
        [this, owner] { return !owner || std::ranges::count(m_freezeList, FreezeKey(owner)) == 0; });
    if (!owner) UnFreezeUI(owner); // `owner` is null by now, and so is its key in `m_freezeList`
}

Tween UIController::FreezeUI(FreezeKey key, Color startColor, Color endColor, float duation) {
    FreezeUI(std::move(key));
    Ref<Image> mask = commpont()->m_Mask;
    mask->color = startColor;
    return TweenColor(mask, endColor, duation);
}

void UIController::UnFreezeUI(FreezeKey key) {
    std::erase(m_freezeList, key);
    if (!m_freezeList.empty()) return;
    if (Ref<UICommpont> uiRoot = commpont()) {
        uiRoot->m_Mask->object->SetActive(false);
        uiRoot->m_Mask->color = {0, 0, 0, 0};
    }
}

// ---- Loading screen ----

void UIController::OpenLoading(bool showLoding) {
    commpont()->_mUiLoading->Open(showLoding);
}
void UIController::OpenLoadingWithoutAnim(bool showLoding) {
    commpont()->_mUiLoading->OpenWithoutAnim(showLoding);
}
void UIController::CloseLoading(float defaultTime, Action callback) {
    commpont()->_mUiLoading->Close(defaultTime, std::move(callback));
}
void UIController::OpenLoading(float stayTime, Action callBack) {
    OpenLoading(false);
    CloseLoading(stayTime, std::move(callBack));
}

} // namespace game
