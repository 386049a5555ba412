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
    Ref<GamePlay> root = GamePlay::Instance();
    return root ? StartRoutine(root.Get(), std::move(routine))
                : Routines::Current().StartFree(std::move(routine));
}

// ---- Life cycle ----

void GamePlay::OnUpdate() {
    if (exiting_) return;
    Async::Update();
    if (Input::KeyDown("back") && !Input::KeyUp("o")) Back();
    OnGameUpdate.RaiseEveryFrame();
}

void GamePlay::OnLateUpdate() {
    if (!exiting_) OnGameLateUpdate.RaiseEveryFrame();
}

void GamePlay::OnPhysicsStep() {
    if (!exiting_) OnGameFixUpdate.RaiseEveryFrame();
}

void GamePlay::OnAndroidKeyCodeDown(const std::string& key) {
    if (key != "ESCAPE") return;
    GameDebug::Log("GetKeyDown:ESCAPE");
    Back();
}

void GamePlay::OnApplicationQuit() {
    CloseData();
}
void GamePlay::OnDestroyed() {
    CloseData();
}

void GamePlay::Log(const std::string& text) {
    DateTime now = DateTime::Now();
    GameDebug::Log(text + "--用时: " + ToText(now - lastLine_));
    lastLine_ = now;
}

void GamePlay::IsSleepTime(bool isSleep) {
    if (!isSleep) GameDebug::Log("不息屏");
    constexpr int kSystemSetting = -2, kNever = -1;
    Screen::SetSleepTimeout(isSleep ? kSystemSetting : kNever);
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

static const Kept<bool>* GetLoginTypeConstKey(LoginType type) {
    switch (type) {
    case LoginType::apple: return &kAppleSignedIn;
    case LoginType::facebook: return &kFacebookSignedIn;
    default: return nullptr;
    }
}

void GamePlay::SetSignInType(LoginType type, bool signedIn) {
    const Kept<bool>* key = GetLoginTypeConstKey(type);
    if (!key) return;
    *key = signedIn;
    GameDebug::Log(FormatText("{0}|{1}{2}", key->Name(), signedIn, int(signedIn)));
}

bool GamePlay::GetSignInType(LoginType type) {
    const Kept<bool>* key = GetLoginTypeConstKey(type);
    return !key || *key;
}

void GamePlay::ResetLoginAllInfo() {
    ServerLoginSuccess = bindGoogle = bindFacebook = bindapple = false;
    ServerToken.clear();
    ProtectedPreferences().Delete(ConstKey::PlayerServerToken); // or the next start would use it
}

} // namespace game
