// The one window controller: opens, stacks and closes every window by name.
//
//     UIController& windows = UIController::Instance();
//     windows.OpenWin(WinName::HunterRankUI, OpenFlag::Ignore, {season})->OnCompleteCallBack(Greet);
//     windows.PopupWin(WinName::ChangeNamePopUI);   // over the current window, which stays
//     windows.CloseWin(WinName::ChangeNamePopUI);
//     windows.Back();                               // to the window below on the stack
//
// An open closes the current window if that one is a background; a popup in front stays. The stack is the
// history of windows, not what is visible.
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

// What happens to the stack when a window is asked for.
REFLECT_ENUM(OpenFlag,
             Ignore,      // on top, unless it is there
             CheckRepeat, // back to where it stands: what lies above leaves
             MoveIndex,   // from where it stands to the top
             Popup)       // to the top, and nowhere else

// What `OpenWin` and its kin return: attach what shall happen right after the call. For a request that
// another one overtakes, neither is ever called.
class UIPlayCallBack {
  public:
    using Call = std::function<void(UIModel&)>;
    UIPlayCallBack& OnStartCallBack(Call call) {
        onStartCallBack = std::move(call);
        return *this;
    }
    UIPlayCallBack& OnCompleteCallBack(Call call) {
        onCompleteOpenCallBack = std::move(call);
        return *this;
    }
    Call onStartCallBack, onCompleteOpenCallBack;
};

class UIController : public Singleton<UIController> {
  public:
    using CallBack = std::shared_ptr<UIPlayCallBack>;
    // Who holds the input mask: an object by identity, until it is destroyed; a window or a word by value.
    using FreezeKey = std::variant<const UIModel*, Ref<const Object>, WinName, std::string>;

    UIController();
    ~UIController();
    AsyncLoadProcess Init(AsyncLoadProcess process);

    // ---- Windows ----
    CallBack OpenWin(WinName winName, OpenFlag flag = OpenFlag::Ignore, WinArgs args = {});
    // At once, over the current window. Whatever the flag says, the Popup rule holds.
    CallBack PopupWin(WinName winName, OpenFlag flag = OpenFlag::Popup, WinArgs args = {});
    CallBack CloseWin(WinName winName);
    void CloseWinImmediately(WinName winName);
    CallBack CloseCurrentWin();
    void CloseAllShownWin(bool needAnim);
    void Back();                     // once, however often it is touched until the other window comes
    UIModel* Get(WinName win) const; // null for None
    template <class T>
    Ref<T> GetView(WinName win) const {
        UIModel* model = Get(win);
        return model ? model->GetEntityBase<T>() : nullptr;
    }

    // ---- Input freeze: the mask is up while any key is held ----
    void FreezeUI(FreezeKey key);
    // The same, with a mask that is seen and fades from one colour to the other.
    Tween FreezeUI(FreezeKey key, Color startColor, Color endColor, float duation);
    void UnFreezeUI(FreezeKey key);
    bool isFreezed() const { return !m_freezeList.empty(); }
    bool IsFreezeUI() const { return isFreezed() || physicalReturn; } // then the back key does nothing
    void SetPhysicalReturn(bool value) { physicalReturn = value; }

    // ---- Questions ----
    // A window was asked for and hasn't come yet: what is touched in the present one comes too late.
    bool IsSwitching() const { return currentOpenCoroutine || isOnOpenWin; }
    bool IsInFront(WinName winName) const; // at rest, and nothing is before it or on its way there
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
    // Or a rival is looked for: a window that opens by itself would end the search.
    bool IsHunting() const;
    void SortUI(); // the current window is drawn last, and the input mask above it
    void SortUI(const UIModel& model);
    static void TellOpen(WinName winName, const char* moment); // "Start" or "Complete"
    static void TellLater();                                   // a toast for a way that isn't open yet

    // ---- Loading screen ----
    void OpenLoading(bool showLoding);
    void OpenLoadingWithoutAnim(bool showLoding);
    void OpenLoading(float stayTime, Action callBack);
    void CloseLoading(float defaultTime, Action callback);
    bool isLoading = false; // written by the loading screen

    // ---- Templates ----
    static std::string GetUIPrefabPath(const std::string& name) { return "UI/" + name; }
    using OnTemplate = std::function<void(std::shared_ptr<ObjectTree>)>; // none where there is none
    static void AsyncLoadUI(WinName name, OnTemplate then);
    static void SyncLoadUI(const std::string& name, const OnTemplate& then);
    void UnLoadUI(WinName name) const; // its view goes; the next open makes a new one
    bool IsPreload(WinName name) const;
    void OnGetPrefab() { voter.Add(); }

    void willSwitchPanel(WinName closeWin, WinName openWin) { onSwitchUI.Raise(closeWin, openWin); }
    Event<WinName, WinName> onSwitchUI;
    Event<WinName> onOpenUIStart, onCloseUIComplete;
    Event<> OnUIMgrInitComplete;
    Event<> OnLevelsShown; // the window of levels is on top again

  private:
    struct OpenWinParams {
        WinName winName;
        OpenFlag flag;
        CallBack uiPlayCallBack;
        WinArgs args;
    };

    void Request(OpenWinParams request);
    Routine OpenAtEndOfFrame(OpenWinParams request);
    void DrainQueue();
    bool CanShow(WinName winName);
    void GiveUp(UIModel& model);
    Routine KeepAWindow(WinName refused);
    Routine Switch(WinName from, WinName to, CallBack handle, WinArgs args);
    Routine OpenStep(WinName winName, CallBack handle, WinArgs args);
    Routine CloseStep(WinName winName, CallBack handle);
    Routine UnFreezeAfter(Ref<const Object> owner);

    void OpenSortStack(UIModel& model, OpenFlag flag);
    void CloseSortStack(UIModel& model);
    bool Stands(const UIModel& model) const;
    void CheckSpeacialWinname();
    void OnRowsChanged();
    Routine TellPlayerChanged();

    std::vector<WinName> preLoad;
    std::vector<UIModel*> m_winPool; // the top is last
    std::vector<FreezeKey> m_freezeList;
    std::map<WinName, std::unique_ptr<UIModel>> m_windows;
    std::map<WinName, UIModelConfigData> uiModelConfigDataDic;
    Voter voter{4};
    UIModel* m_currentUI = nullptr;
    bool physicalReturn = false;
    GameStation uiGameStation{};
    RoutineHandle currentOpenCoroutine; // waits for the end of the frame
    bool isOnOpenWin = false;           // from there until its switch has finished
    RoutineHandle tellsChange_;
    std::deque<OpenWinParams> openWinParamsQueue;
};

} // namespace game
