// Opens, stacks and closes all windows by their names.
//
//     UIController& windows = UIController::Instance();
//     windows.OpenWin(WinName::HunterRankUI, OpenFlag::Ignore, {season})->OnCompleteCallBack(Greet);
//     windows.PopupWin(WinName::ChangeNamePopUI);   // over the current window, which stays
//     windows.CloseWin(WinName::ChangeNamePopUI);
//     windows.Back();                               // to the window below on the stack
//
// `OpenWin` closes the current window if that fills the screen; a popup stays open. The stack is the history
// of windows, not a list of the visible ones.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <variant>
#include <vector>

#include "engine/base/Event.h"
#include "engine/frame/Tween.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/GamePlay.h"
#include "game/core/Singleton.h"
#include "game/core/WinName.h"
#include "game/ui/windows/UIConfigData.h"
#include "game/ui/windows/UIModel.h"
#include "game/ui/windows/Voter.h"

namespace game {

class UICommpont;

// What `OpenWin` does to the stack.
REFLECT_ENUM(OpenFlag,
             Ignore,      // adds the window, unless it is on top already
             CheckRepeat, // removes all windows above it; adds it if it isn't there
             MoveIndex,   // moves its latest entry to the top
             Popup)       // moves it to the top, and removes all its other entries

// Returned by `OpenWin` and similar functions. Attach callbacks to it right after the call. If another
// request replaces this one, they are never called.
class UIPlayCallBack {
  public:
    using Call = std::function<void(UIModel&)>;
    UIPlayCallBack& OnStartCallBack(Call callback) {
        onStartCallBack = std::move(callback);
        return *this;
    }
    UIPlayCallBack& OnCompleteCallBack(Call callback) {
        onCompleteOpenCallBack = std::move(callback);
        return *this;
    }
    Call onStartCallBack, onCompleteOpenCallBack;
};

class UIController : public Singleton<UIController> {
  public:
    using CallBack = std::shared_ptr<UIPlayCallBack>;
    // Identifies the code that freezes the input. The freeze of an object ends when the object is destroyed.
    using FreezeKey = std::variant<const UIModel*, Ref<const Object>, WinName, std::string>;

    UIController();
    ~UIController();
    AsyncLoadProcess Init(AsyncLoadProcess process);

    // ---- Windows ----
    CallBack OpenWin(WinName winName, OpenFlag flag = OpenFlag::Ignore, WinArgs args = {});
    // Opens a window at once, over the current one. Ignores `flag` and always uses `OpenFlag::Popup`.
    CallBack PopupWin(WinName winName, OpenFlag flag = OpenFlag::Popup, WinArgs args = {});
    CallBack CloseWin(WinName winName);
    void CloseWinImmediately(WinName winName);
    CallBack CloseCurrentWin();
    void CloseAllShownWin(bool needAnim);
    void Back(); // to the previous window; ignored if a window was requested in the same frame
    UIModel* Get(WinName winName) const; // null for None
    template <class T>
    Ref<T> GetView(WinName winName) const {
        UIModel* model = Get(winName);
        return model ? model->GetEntityBase<T>() : nullptr;
    }

    // ---- Input freeze: the mask catches all touches until every key is released ----
    void FreezeUI(FreezeKey key);
    // The same, with a visible mask that fades from one colour to the other.
    Tween FreezeUI(FreezeKey key, Color startColor, Color endColor, float duation);
    void UnFreezeUI(FreezeKey key);
    bool isFreezed() const { return !m_freezeList.empty(); }
    bool IsFreezeUI() const { return isFreezed() || physicalReturn; } // if true, the back key does nothing
    void SetPhysicalReturn(bool isBlocked) { physicalReturn = isBlocked; }

    // ---- State ----
    // Whether a window has been requested, but isn't open yet. The current one should ignore clicks then.
    bool IsSwitching() const { return currentOpenCoroutine || isOnOpenWin; }
    bool IsInFront(WinName winName) const; // open, with nothing in front of it or about to open
    UIModel* currentUI() const { return m_currentUI; }
    const std::vector<UIModel*>& winList() const { return m_winPool; }
    int WinCount() const { return static_cast<int>(m_winPool.size()); }
    Ref<UICommpont> commpont() const;
    PanelType GetPanelType(WinName winName) const;
    WinName GetCurrentBGWin() const;
    bool GetCurrentBGsNeedShow3DUI() const;
    bool GetsNeedShow3DUI(WinName winName) const;
    bool IsContainPopUI() const;
    WinName GetLastWinName() const;
    WinName GetLastOpenWinName() const;
    void RemvoeAllWin(WinName winName);
    void RemoveToWinName(WinName winName, bool fromBack);
    const UIModelConfigData* Config(WinName winName) const;

    void SwichUIGameStation(GameStation gameStation) { uiGameStation = gameStation; }
    GameStation Station() const { return uiGameStation; }
    // Whether the player is hunting or searching for a rival. No window may open by itself then, because that
    // would end the search.
    bool IsHunting() const;
    void SortUI(); // puts the current window in front, and the input mask above it
    void SortUI(const UIModel& model);
    static void SendOpenEvent(WinName winName, const char* phase); // `phase`: "Start" or "Complete"
    static void ShowNotAvailable(); // shows a toast: this window isn't available yet

    // ---- Loading screen ----
    void OpenLoading(bool showLoding);
    void OpenLoadingWithoutAnim(bool showLoding);
    void OpenLoading(float stayTime, Action callBack);
    void CloseLoading(float defaultTime, Action callback);
    bool isLoading = false; // set by `UILoading`

    // ---- Templates ----
    static std::string GetUIPrefabPath(const std::string& name) { return "UI/" + name; }
    using OnTemplate = std::function<void(std::shared_ptr<ObjectTree>)>; // gets null if there is no template
    static void AsyncLoadUI(WinName name, OnTemplate onTemplate);
    static void SyncLoadUI(const std::string& name, const OnTemplate& onTemplate);
    void UnLoadUI(WinName name) const; // destroys its view; the next open creates a new one
    bool IsPreload(WinName name) const;
    void OnGetPrefab() { voter.Add(); }

    void willSwitchPanel(WinName closedWindow, WinName openedWindow) {
        onSwitchUI.Raise(closedWindow, openedWindow);
    }
    Event<WinName, WinName> onSwitchUI;
    Event<WinName> onOpenUIStart, onCloseUIComplete;
    Event<> OnUIMgrInitComplete;
    Event<> OnLevelsShown; // `LevelSelectUI` is on top again

  private:
    struct OpenWinParams {
        WinName winName;
        OpenFlag flag;
        CallBack uiPlayCallBack;
        WinArgs args;
    };

    void RequestWindow(OpenWinParams request);
    Routine OpenAtEndOfFrame(OpenWinParams request);
    void RequestQueuedWindows();
    bool HasViewOrTellPlayer(WinName winName);
    void CancelOpen(UIModel& model);
    Routine ReopenLatestIfNoneOpen(WinName refusedWindow);
    Routine SwitchWindow(WinName closedWindow, WinName openedWindow, CallBack callbacks, WinArgs args);
    Routine RunOpening(WinName winName, CallBack callbacks, WinArgs args);
    Routine RunClosing(WinName winName, CallBack callbacks);
    Routine UnFreezeWhenDestroyed(Ref<const Object> owner);

    void OpenSortStack(UIModel& model, OpenFlag flag); // adds a window to the stack
    void CloseSortStack(UIModel& model); // removes a window; the one below becomes the current one
    bool IsOnStack(const UIModel& model) const;
    void CheckSpeacialWinname(); // raises `OnLevelsShown` if that window is the current one
    void OnPlayerDataChanged();
    Routine NotifyOfPlayerChange();

    std::vector<WinName> preLoad;        // windows whose templates are loaded during the start-up
    std::vector<UIModel*> m_winPool;     // the stack; the top is last
    std::vector<FreezeKey> m_freezeList; // those that freeze the input; empty = not frozen
    std::map<WinName, std::unique_ptr<UIModel>> m_windows;
    std::map<WinName, UIModelConfigData> uiModelConfigDataDic;
    Voter voter{4}; // complete once all windows in `preLoad` have their templates
    UIModel* m_currentUI = nullptr;
    bool physicalReturn = false;        // whether the back key is blocked
    GameStation uiGameStation{};        // state: whether windows, the loading screen or a hunt are shown
    RoutineHandle currentOpenCoroutine; // waits for the end of the frame; a new request replaces it
    bool isOnOpenWin = false;           // a requested window is opening; new requests are queued
    RoutineHandle playerChangeRoutine_;
    std::deque<OpenWinParams> openWinParamsQueue;
};

} // namespace game
