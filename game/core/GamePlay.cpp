#include "game/core/GamePlay.h"

#include "engine/input/Input.h"
#include "engine/services/Preferences.h"
#include "engine/services/Screen.h"
#include "game/core/Async.h"
#include "game/core/ConstKey.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/Kept.h"

namespace game {

REGISTER_COMPONENT(GamePlay)
REGISTER_COMPONENT(GameCurve)

RoutineHandle StartOnRoot(Routine routine) {
    Ref<GamePlay> gamePlay = GamePlay::Instance();
    return gamePlay ? StartRoutine(gamePlay.Get(), std::move(routine))
                    : Routines::Current().StartFree(std::move(routine));
}

// ---- Life cycle ----

void GamePlay::OnUpdate() {
    if (isExiting_) return;
    Async::Update();
    if (Input::KeyDown("back") && !Input::KeyUp("o")) HandleBackKey();
    OnGameUpdate.RaiseEveryFrame();
}

void GamePlay::OnLateUpdate() {
    if (!isExiting_) OnGameLateUpdate.RaiseEveryFrame();
}

void GamePlay::OnPhysicsStep() {
    if (!isExiting_) OnGameFixUpdate.RaiseEveryFrame();
}

void GamePlay::OnAndroidKeyCodeDown(const std::string& key) {
    if (key != "ESCAPE") return;
    GameDebug::Log("GetKeyDown:ESCAPE");
    HandleBackKey();
}

void GamePlay::OnApplicationQuit() {
    CloseDatabases();
}
void GamePlay::OnDestroyed() {
    CloseDatabases();
}

void GamePlay::Log(const std::string& text) {
    DateTime now = DateTime::Now();
    GameDebug::Log(text + "--用时: " + ToText(now - lastLogTime_));
    lastLogTime_ = now;
}

void GamePlay::IsSleepTime(bool isSleep) {
    if (!isSleep) GameDebug::Log("不息屏");
    constexpr int kSystemSetting = -2, kNeverSleep = -1;
    Screen::SetSleepTimeout(isSleep ? kSystemSetting : kNeverSleep);
}

// ---- Sign-in ----

bool GamePlay::CheckToken() const {
    return !ServerToken.empty() && DateTime::Now() < ServerEndTime;
}

bool GamePlay::IsBind() const {
    GameDebug::Log(
        FormatText("bindapple: {0}  bindFacebook:{1}  bindGoogle:{2} ", bindapple, bindFacebook, bindGoogle));
    return bindapple || bindFacebook || bindGoogle;
}

// Returns the stored flag for this way of signing in, or null if it has none.
static const Kept<bool>* GetLoginTypeConstKey(LoginType type) {
    switch (type) {
    case LoginType::apple: return &kAppleSignedIn;
    case LoginType::facebook: return &kFacebookSignedIn;
    default: return nullptr;
    }
}

void GamePlay::SetSignInType(LoginType type, bool isSignedIn) {
    const Kept<bool>* storedFlag = GetLoginTypeConstKey(type);
    if (!storedFlag) return;
    *storedFlag = isSignedIn;
    GameDebug::Log(FormatText("{0}|{1}{2}", storedFlag->Name(), isSignedIn, int(isSignedIn)));
}

bool GamePlay::GetSignInType(LoginType type) {
    const Kept<bool>* storedFlag = GetLoginTypeConstKey(type);
    return !storedFlag || *storedFlag;
}

void GamePlay::ResetLoginAllInfo() {
    ServerLoginSuccess = bindGoogle = bindFacebook = bindapple = false;
    ServerToken.clear();
    ProtectedPreferences().Delete(ConstKey::PlayerServerToken); // or the next start would use it
}

} // namespace game
