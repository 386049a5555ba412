// The root object. It starts the game manager by manager, raises events in each frame, handles the back key,
// and closes the game in order. It is in the scene "UIScene" and exists as long as the game runs.
// `start/GamePlayStart.cpp` has the functions that use later modules.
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
    // ---- Events of each frame, for objects that aren't components ----
    Event<> OnGameUpdate, OnGameLateUpdate, OnGameFixUpdate;
    Event<> OnBack;
    Event<bool> OnGameApplicationFocus;
    Event<double> OnBackApplication; // with the seconds of absence

    // ---- The start-up ----
    // Raised once, when all managers except scenes, cameras and server time are ready.
    Event<> OnAllInitComplete;
    Event<> OnGameInit; // raised once, at the end of the start-up
    bool AllInitComplete = false;
    void Log(const std::string& text); // adds the seconds since the last call
    void ShowMain(); // removes the loading screen; called by the main screen once it is open

    // ---- Sign-in (set by account/) ----
    bool ServerLoginSuccess = false;
    std::string ServerToken; // never log it
    DateTime ServerEndTime;  // local time
    bool bindGoogle = false, bindFacebook = false, bindapple = false;
    std::string BindGoogleID, BindFacebookID, BindappleID;
    std::string faceSdkId, fackToken, googleSdkId, googleToken, appleSdkId, appleToken;
    bool CheckToken() const; // whether there is a token that hasn't expired
    bool IsBind() const;
    static void SetSignInType(LoginType type, bool isSignedIn);
    // Returns whether the player has signed in this way. Only stored for Apple and Facebook; true for others.
    static bool GetSignInType(LoginType type);
    void ResetLoginAllInfo();

    // ---- Set up with the scene, or by the server ----
    Ref<game::GameCurve> GameCurve;
    Ref<SoundSource> audioPlayer;    // null in this game: the main screen plays the menu's music itself
    std::string tagName, tag_params; // the player's A/B test for video ads, and its parameters as JSON
    int levelid = 0, payLimit = 0;
    double addNumPercent = 1, addRewardPercent = 1;
    bool isOpenCommunityForum = true;
    bool IsEU = false;
    int barHeight = 0;

    void InitAdsTag();

    void StartBGM();                // fades in the menu's music
    void PauseBGM();                // fades out the menu's music
    void IsSleepTime(bool isSleep); // whether the screen may switch itself off
    void ExitGame();                // ends the game two frames later

    void OnAndroidKeyCodeDown(const std::string& key); // for a phone's system, which calls it by this name

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnPhysicsStep() override;
    void OnApplicationFocus(bool hasFocus) override;
    void OnApplicationQuit() override;
    void OnDestroyed() override;

    REFLECT(GamePlay, Component, GameCurve, audioPlayer, tagName, tag_params, OnAndroidKeyCodeDown)

  private:
    void HandleBackKey();
    void CloseDatabases();
    Tween& FadeMusic(float fromVolume, float toVolume, float seconds);

    DateTime lastLogTime_ = DateTime::Now();
    DateTime focusLostTime_; // when the player last switched to another program
    bool isExiting_ = false;
    Tween musicFade_;
};

} // namespace game
