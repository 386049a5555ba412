#include "game/account/signin/SignInNodes.h"

#include <openssl/rand.h>

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/reflect/Json.h"
#include "engine/services/Application.h"
#include "engine/services/Preferences.h"
#include "game/account/AccountEvents.h"
#include "game/account/signin/Accounts.h"
#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/core/Kept.h"
#include "game/core/LanguageController.h"
#include "game/core/ProgressTipTools.h"
#include "game/core/Util.h"
#include "game/data/GameEncryption.h"
#include "game/http/ServerCall.h"
#include "game/online/phone/SDKManager.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/resources/HUtils.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"

namespace game {

namespace {

constexpr float kPhoneTimeout = 5;                        // seconds
constexpr const char* kNoNetworkTextKey = "download01";   // the key of the error text
constexpr const char* kDeviceKeyName = "PlayerServerKey"; // the protected preference with the device's secret

void ReportStage(const char* stage) {
    ProgressTipTools::Instance().AddProgress(std::string("Signin.") + stage);
}

std::string NoNetworkText() {
    return Words(kNoNetworkTextKey);
}

void LogFailureReason(const std::string& reason) {
    Log::Info("sign-in: " + ForLog(reason));
}

// Returns a secret by which the server recognises this device. The player's ID isn't enough, because
// leaderboards show it to everyone.
std::string DeviceKey() {
    std::string key = ProtectedPreferences().Text(kDeviceKeyName);
    if (!key.empty()) return key;
    std::string randomBytes(32, 0);
    if (RAND_bytes(reinterpret_cast<unsigned char*>(randomBytes.data()),
                   static_cast<int>(randomBytes.size())) != 1)
        return {};
    key = GameEncryption::ToBase64(randomBytes);
    ProtectedPreferences().SetText(kDeviceKeyName, key);
    return key;
}

void ReportBoundAccounts() {
    const GamePlay& gamePlay = *GamePlay::Instance();
    for (auto [isBound, name] :
         {std::pair(gamePlay.bindGoogle, "google"), {gamePlay.bindFacebook, "facebook"}})
        if (isBound)
            AnalyticsSDKManager::AnalyticsEvent("sign_in", E_AnalyticsType::QarnData, {{"signin_fb", name}});
}

// Returns the IDs of the bound accounts, as far as the game knows them.
std::string BoundAccountIds() {
    std::string ids;
    for (LoginType type : {LoginType::googlepc, LoginType::apple, LoginType::facebook})
        if (const AccountFields account = AccountFieldsOf(type); account.isBound)
            ids += std::string(account.name) + " " + account.boundId + "\n";
    return ids;
}

// The server's answer: the IDs of the player's Google, Apple and Facebook accounts. Empty if not bound.
struct BoundAccounts {
    std::string g, a, f;
    REFLECT(BoundAccounts, void, g, a, f)

    void StoreAccounts() const {
        SetBoundAccount(LoginType::googlepc, g);
        SetBoundAccount(LoginType::apple, a);
        SetBoundAccount(LoginType::facebook, f);
    }
};

struct ServerSession : BoundAccounts {
    std::string token, userId;
    int64_t expire = 0; // Unix seconds
    REFLECT(ServerSession, BoundAccounts, token, userId, expire)
};

} // namespace

// ---- The phone's account ----

void PhoneSignInNode::Run() {
    if (!HUtils::isNetworking()) return Fail("no network");
    RequestAccount(false);
}

// The phone keeps these callbacks and may call them late or more than once.
void PhoneSignInNode::RequestAccount(bool mayAskPlayer) {
    auto onAccount = [this, self = shared_from_this()](const LoginChannelSuccessInfo& account) {
        if (tree) OnAccount(account);
    };
    auto onRefused = [this, self = shared_from_this()](const LoginFailInfo& failure) {
        if (tree) OnRefused(failure.code);
    };
    AccountSDK& accountSdk = SDKManager::Instance().MyAccountSDK;
    const E_LoginChannel channel = AccountFieldsOf(type).channel;
    mayAskPlayer ? accountSdk.ChannelLogin(channel, onAccount, onRefused)
                 : accountSdk.ChannelSilentLogin(channel, onAccount, onRefused);
}

void PhoneSignInNode::OnAccount(const LoginChannelSuccessInfo& account) {
    if (account.sdkId.empty()) return Fail("an account without an id");
    ReportStage("GoogleSignInNode.Success");
    const AccountFields storedAccount = AccountFieldsOf(type);
    storedAccount.id = account.sdkId;
    storedAccount.token = account.token;
    kSignInKind = static_cast<int>(type);
    OnNodeSuccess();
}

void PhoneSignInNode::OnRefused(int code) {
    Fail(std::to_string(code));
}

void PhoneSignInNode::Fail(const std::string& reason) {
    LogFailureReason(std::string(AccountFieldsOf(type).name) + " " + reason);
    OnNodeFail();
}

void GoogleSignInNode::Run() {
    ReportStage("GoogleSignInNode.Run1");
    ReportStage("GoogleSignInNode.Run2");
    if (HUtils::isNetworking()) ReportStage("GoogleSignInNode.Run4");
    timeout_ = After(kPhoneTimeout, engine::Clock::Real, [this, weakSelf = weak_from_this()] {
        if (!weakSelf.expired() && tree) Fail("login_timeout");
    });
    PhoneSignInNode::Run();
}

void GoogleSignInNode::OnRefused(int code) {
    timeout_.Cancel();
    constexpr int kNotSignedIn = 4, kAlsoNotSignedIn = 8;
    const bool mustAskPlayer =
        needPlayerLogin && !hasAskedToSignIn_ && (code == kNotSignedIn || code == kAlsoNotSignedIn);
    if (!mustAskPlayer) {
        ReportStage("GoogleSignInNode.Failed");
        return PhoneSignInNode::OnRefused(code);
    }
    hasAskedToSignIn_ = true;
    RequestAccount(true); // without a timeout
}

void FaceBookSignInNode::OnRefused(int code) {
    if (tree->showTip) BlackFlyTipSpawner::Show(Words("hunt_229"));
    PhoneSignInNode::OnRefused(code);
}

// ---- The session ----

void ServerSignInNode::Run() {
    ReportStage("ServerSignInNode");
    if (!HUtils::isNetworking()) return Fail(NoNetworkText(), true);
    type == LoginType::Default ? ResumeSession() : RequestSession();
}

void ServerSignInNode::ResumeSession() {
    if (ServerCall::PlayerId().empty()) return Fail("nobody has signed in yet", false);
    if (!GamePlay::Instance()->CheckToken()) return Fail("the session is over", false);
    if (!OpenSession(ProtectedPreferences().Text(ConstKey::PlayerServerData)))
        Fail("the session is damaged", false);
}

void ServerSignInNode::RequestSession() {
    WebFields form;
    if (type == LoginType::tourist) {
        form = {{"channel", "1"}, {"type", "visitor"}};
    } else {
        const AccountFields account = AccountFieldsOf(type);
        form = {{"sdkId", account.id}, {"token", account.token}, {"channel", "1"}, {"type", account.name}};
    }
    if (const std::string uid = ServerCall::PlayerId(); !uid.empty()) form.emplace_back("uid", uid);
    form.emplace_back("version", Application::Version());
    form.emplace_back("key", DeviceKey());

    auto onAnswer = [this, self = shared_from_this()](const ServerAnswer& answer) {
        if (answer.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
        if (answer.code.empty()) return Fail("login failed" + answer.message, false);
        if (!answer.ok) return Fail(answer.message + ":" + answer.code, true);
        const std::string sessionJson = answer.data.dump(-1, ' ', false, Json::error_handler_t::replace);
        if (!OpenSession(sessionJson)) return Fail(NoNetworkText(), true);
    };
    ServerCall::PostForm(ConstKey::SignInServer, form, onAnswer, {.seconds = 5, .signedIn = false});
}

bool ServerSignInNode::OpenSession(const std::string& sessionJson) {
    constexpr int64_t kMaxExpiry = 100'000'000'000;
    ServerSession session;
    const bool isValid = FromJson(sessionJson, session, false).empty() && !session.token.empty() &&
                         !session.userId.empty() && session.expire > 0 && session.expire < kMaxExpiry;
    if (!isValid) return false;
    if (type != LoginType::Default) GamePlay::SetSignInType(type, true);

    GamePlay& gamePlay = *GamePlay::Instance();
    gamePlay.ServerLoginSuccess = true;
    gamePlay.ServerToken = session.token;
    gamePlay.ServerEndTime = Util::ConvertUnixTimeToDateTime(session.expire);
    session.StoreAccounts();
    ProtectedPreferences().SetText(ConstKey::PlayerServerData, sessionJson);
    ProtectedPreferences().SetText(ConstKey::PlayerServerToken, session.token);
    kSessionEnd = std::to_string(session.expire);
    kServerUser = session.userId;
    ReportBoundAccounts();
    EventCenter::Dispatch(ConstKey::Event_ServerSignInSuccess);
    OnNodeSuccess();
    return true;
}

void ServerSignInNode::Fail(const std::string& reason, bool isReasonShown) {
    LogFailureReason(reason);
    if (isReasonShown && tree->showTip) Util::ShowNetLoginErrorTip(reason);
    OnNodeFail();
}

// ---- Binding ----

void ServerBindNode::Run() {
    ReportStage("ServerBindNode");
    getBind ? DownloadBoundAccounts() : BindAccount();
}

void ServerBindNode::BindAccount() {
    const AccountFields account = AccountFieldsOf(type);
    if (account.isBound) {
        const std::string notice = Words("hunt_248");
        const std::string reason = std::string("已经绑定过其他平台了，本次尝试绑定平台：") + account.name;
        Fail(reason);
        return BlackFlyTipSpawner::Show(notice);
    }
    auto onAnswer = [this, self = shared_from_this()](const ServerAnswer& answer) {
        if (answer.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
        if (answer.code.empty()) return Fail(NoNetworkText());
        if (!answer.ok) return Fail(answer.message + "|" + answer.code);
        const Json& boundAccountId = answer.data.contains("sdkId") ? answer.data["sdkId"] : Json();
        if (!boundAccountId.is_string()) return Fail(NoNetworkText());
        AnalyticsSDKManager::AnalyticsEvent("bind", E_AnalyticsType::QarnData,
                                            {{"bind_channel", boundAccountId}});
        SetBoundAccount(type, boundAccountId);
        ReportBoundAccounts();
        GamePlay::SetSignInType(type, true);
        OnNodeSuccess();
    };
    ServerCall::PostForm(
        ConstKey::BindServer,
        {{"uid", account.id}, {"type", account.name}, {"channel", "1"}, {"token", account.token}}, onAnswer);
}

void ServerBindNode::DownloadBoundAccounts() {
    auto onAnswer = [this, self = shared_from_this(),
                     boundIdsAtCall = BoundAccountIds()](const ServerAnswer& answer) {
        // The player has bound or unbound an account meanwhile, so the answer is outdated.
        if (BoundAccountIds() != boundIdsAtCall) return OnNodeSuccess();
        if (answer.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
        if (answer.code.empty()) return Fail(answer.message);
        if (!answer.ok) return Fail(answer.message + "|" + answer.code);
        BoundAccounts boundAccounts;
        if (!FromJson(answer.data.dump(), boundAccounts, false).empty()) return Fail(NoNetworkText());
        boundAccounts.StoreAccounts();
        OnNodeSuccess();
    };
    ServerCall::Get(ConstKey::BindServer, {}, onAnswer);
}

void ServerBindNode::Fail(const std::string& reason) {
    LogFailureReason(reason);
    if (tree->showTip) Util::ShowNetLoginErrorTip(reason);
    OnNodeFail();
}

} // namespace game
