// The root object. It boots the game, manager by manager, tells everybody of each frame, hears the back key,
// and ends the game in order. It stands in the scene "UIScene" and lives as long as the run.
#pragma once

#include <string>

#include "engine/audio/SoundSource.h"
#include "engine/frame/Tween.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Common.h"
#include "game/core/DateTime.h"
#include "game/core/GameCurve.h"
#include "game/core/SceneSingleton.h"

namespace game {

enum class GameStation : int32_t { UI, Loading, Battle };
enum class LoginType : int32_t { Default, googlepc, apple, facebook, tourist };

class GamePlay : public SceneSingleton<GamePlay> {
  public:
    // ---- The frame, for those who are no components ----
    Event<> OnGameUpdate, OnGameLateUpdate, OnGameFixUpdate;
    Event<> OnBack;
    Event<bool> OnGameApplicationFocus;
    Event<double> OnBackApplication; // with the seconds spent away

    // ---- The start ----
    Event<> OnAllInitComplete; // once, when all managers but scenes, cameras and server time are there
    Event<> OnGameInit;        // once, at the end of the start
    bool AllInitComplete = false;
    void Log(const std::string& text); // with the seconds since the line before
    void ShowMain(); // takes the loading screen away; the main screen calls it when it has come in

    // ---- Who is signed in (online/ writes it) ----
    bool ServerLoginSuccess = false;
    std::string ServerToken; // never to be logged
    DateTime ServerEndTime;  // local
    bool bindGoogle = false, bindFacebook = false, bindapple = false;
    std::string BindGoogleID, BindFacebookID, BindappleID;
    std::string faceSdkId, fackToken, googleSdkId, googleToken, appleSdkId, appleToken;
    bool CheckToken() const; // there is one, and it is still good
    bool IsBind() const;
    static void SetSignInType(LoginType type, bool signedIn);
    static bool GetSignInType(LoginType type); // also for kinds that aren't remembered
    void ResetLoginAllInfo();

    // ---- Set up with the scene, or by the server ----
    Ref<game::GameCurve> GameCurve;
    Ref<SoundSource> audioPlayer;    // none here: the main screen plays the menu's music itself
    std::string tagName, tag_params; // which ad experiment this player is in, and its numbers as JSON
    int levelid = 0, payLimit = 0;
    double addNumPercent = 1, addRewardPercent = 1;
    bool isOpenCommunityForum = true;
    bool IsEU = false;
    int barHeight = 0;

    void InitAdsTag();

    void StartBGM(); // the menu's music comes in, or goes
    void PauseBGM();
    void IsSleepTime(bool isSleep); // whether the screen may go dark
    void ExitGame();                // two frames later

    void OnAndroidKeyCodeDown(const std::string& key); // the phone calls it by name

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnPhysicsStep() override;
    void OnApplicationFocus(bool focus) override;
    void OnApplicationQuit() override;
    void OnDestroyed() override;

    REFLECT(GamePlay, Component, GameCurve, audioPlayer, tagName, tag_params, OnAndroidKeyCodeDown)

  private:
    void Back();
    void CloseData();
    engine::Tween& Fade(float from, float to, float seconds);

    DateTime lastLine_ = DateTime::Now();
    DateTime leaveDate_;
    bool exiting_ = false;
    engine::Tween fade_;
};

} // namespace game
