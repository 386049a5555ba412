// The root of the whole UI. Has the parents of all windows, the input mask, the loading screen, and the
// notices that all screens share, such as the one about a lost network.
#pragma once

#include <string>

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/SceneSingleton.h"
#include "game/ui/notices/CloseGamePopup.h"
#include "game/ui/notices/HunterNetworkError.h"
#include "game/ui/notices/HunterTaskPopup.h"
#include "game/ui/notices/UILoading.h"

namespace game {

class UICommpont : public SceneSingleton<UICommpont> {
  public:
    Ref<SceneObject> m_UIRoot;
    Ref<Canvas> m_UICanvas;
    Ref<SceneObject> m_WinParent; // windows that fill the screen
    Ref<SceneObject> m_topParent; // popups, above them
    Ref<Image> m_Mask;            // the input mask: catches all touches while windows open and close
    Ref<UILoading> _mUiLoading;
    Ref<Camera> _2DCamera;
    Ref<SceneObject> _left, _right, _up, _down; // nodes at the edges of the canvas
    Ref<SceneObject> _TopMenue;                 // a bar at the upper edge

    Ref<SceneObject> StartLoading_; // the start-up screen; destroyed when the first window opens
    Ref<Text> StartLoading_LOGO, VersionText;

    Ref<HunterNetworkError> HunterNetworkErrorPopup;
    Ref<game::CloseGamePopup> CloseGamePopup;
    Ref<game::HunterTaskPopup> HunterTaskPopup;

    Ref<SceneObject> HunterNetworkOfflineUI;        // a small sign at the lower edge
    Ref<SceneObject> HunterNetworkOfflineCountDown; // the sign's text after a minute without a network
    Ref<SceneObject> BackAgain; // the sign's text when the player returns after an absence
    Ref<Text> HunterNetworkOfflineUICountDwonText;

    const Ref<SceneObject>& Left() const { return _left; }
    const Ref<SceneObject>& Right() const { return _right; }
    const Ref<SceneObject>& Up() const { return _up; }
    const Ref<SceneObject>& Down() const { return _down; }
    const Ref<SceneObject>& TopMenu() const { return _TopMenue; }

    // Shortens a number of at least six digits: "123456" gives "123.4K".
    static std::string Numdispose(const std::string& num);

    void ShowHunterTaskPopup(const TaskProgress& progress) { HunterTaskPopup->Show(progress); }
    void OpenCantDown() { SetCantDownCloud(); }
    void SetCantDownCloud();
    void JumpGoogleShop(); // opens the game's page in the store
    void OnweaponTipsBtn();
    void QuitClick();

    void OnUpdate() override;
    void OnApplicationFocus(bool hasFocus) override;

    REFLECT(UICommpont, Component, m_UIRoot, m_UICanvas, m_WinParent, m_topParent, _left, _right, _up, _down,
            _TopMenue, m_Mask, _mUiLoading, _2DCamera, StartLoading_, StartLoading_LOGO, VersionText,
            HunterNetworkErrorPopup, CloseGamePopup, HunterTaskPopup, HunterNetworkOfflineUI,
            HunterNetworkOfflineCountDown, HunterNetworkOfflineUICountDwonText, BackAgain, JumpGoogleShop,
            OnweaponTipsBtn, QuitClick)

  private:
    void SetOfflineCountdown(int seconds);
    void UpdateNetworkSign();
    void UpdateOfflineCountdown();
    void UpdateReturnGreeting();

    // The network is checked every five seconds. If it is lost, a countdown of one minute starts.
    float time = 0;        // seconds since the last network check
    float uiCountdwon = 0; // seconds since `countdwon` was last reduced
    int countdwon = 60;    // seconds left of the countdown without a network
    bool isNetworkOffline = false;
    // Players who return after more than ten seconds see a greeting for a moment.
    bool isApplicationPause = false; // whether the greeting is shown
    bool isfristPlay = true;         // until the first call of `OnApplicationFocus`
    float pauseTime = 0;             // seconds since `pauseCountDwon` was last reduced
    int pauseCountDwon = 5;          // seconds until the greeting is hidden
    int64_t departureTime = 0;       // when the player left, in Unix seconds
};

} // namespace game
