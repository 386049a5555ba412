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

constexpr float kTimeout = 5;                         // seconds
constexpr const char* kNoNetwork = "download01";      // the key of the error text
constexpr const char* kDeviceKey = "PlayerServerKey"; // the protected preference with the device's secret

void Mark(const char* stage) {
    ProgressTipTools::Instance().AddProgress(std::string("Signin.") + stage);
}

std::string NoNetwork() {
    return Words(kNoNetwork);
}

void Note(const std::string& reason) {
    Log::Info("sign-in: " + ForLog(reason));
}

// Returns a secret by which the server recognises this device. The player's ID isn't enough, because
// leaderboards show it to everyone.
std::string DeviceKey() {
    std::string key = ProtectedPreferences().Text(kDeviceKey);
    if (!key.empty()) return key;
    std::string drawn(32, 0);
    if (RAND_bytes(reinterpret_cast<unsigned char*>(drawn.data()), static_cast<int>(drawn.size())) != 1)
        return {};
    key = GameEncryption::ToBase64(drawn);
    ProtectedPreferences().SetText(kDeviceKey, key);
    return key;
}

void ReportBound() {
    const GamePlay& root = *GamePlay::Instance();
    for (auto [isBound, name] : {std::pair(root.bindGoogle, "google"), {root.bindFacebook, "facebook"}})
        if (isBound)
            AnalyticsSDKManager::AnalyticsEvent("sign_in", E_AnalyticsType::QarnData, {{"signin_fb", name}});
}

// Returns the IDs of the bound accounts, as far as the game knows them.
std::string Bound() {
    std::string ids;
    for (LoginType type : {LoginType::googlepc, LoginType::apple, LoginType::facebook})
        if (const AccountFields fields = PlaceOf(type); fields.isBound)
            ids += std::string(fields.name) + " " + fields.boundId + "\n";
    return ids;
}

// The server's answer: the IDs of the player's Google, Apple and Facebook accounts. Empty if not bound.
struct BoundAccounts {
    std::string g, a, f;
    REFLECT(BoundAccounts, void, g, a, f)

    void Keep() const {
        SetBound(LoginType::googlepc, g);
        SetBound(LoginType::apple, a);
        SetBound(LoginType::facebook, f);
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
    Ask(false);
}

// The phone keeps these callbacks and may call them late or more than once.
void PhoneSignInNode::Ask(bool askPlayer) {
    auto known = [this, kept = shared_from_this()](const LoginChannelSuccessInfo& account) {
        if (tree) OnAccount(account);
    };
    auto refused = [this, kept = shared_from_this()](const LoginFailInfo& info) {
        if (tree) OnRefused(info.code);
    };
    AccountSDK& phone = SDKManager::Instance().MyAccountSDK;
    const E_LoginChannel channel = PlaceOf(type).channel;
    askPlayer ? phone.ChannelLogin(channel, known, refused)
              : phone.ChannelSilentLogin(channel, known, refused);
}

void PhoneSignInNode::OnAccount(const LoginChannelSuccessInfo& account) {
    if (account.sdkId.empty()) return Fail("an account without an id");
    Mark("GoogleSignInNode.Success");
    const AccountFields fields = PlaceOf(type);
    fields.id = account.sdkId;
    fields.token = account.token;
    kSignInKind = static_cast<int>(type);
    OnNodeSuccess();
}

void PhoneSignInNode::OnRefused(int code) {
    Fail(std::to_string(code));
}

void PhoneSignInNode::Fail(const std::string& reason) {
    Note(std::string(PlaceOf(type).name) + " " + reason);
    OnNodeFail();
}

void GoogleSignInNode::Run() {
    Mark("GoogleSignInNode.Run1");
    Mark("GoogleSignInNode.Run2");
    if (HUtils::isNetworking()) Mark("GoogleSignInNode.Run4");
    timeout_ = After(kTimeout, engine::Clock::Real, [this, alive = weak_from_this()] {
        if (!alive.expired() && tree) Fail("login_timeout");
    });
    PhoneSignInNode::Run();
}

void GoogleSignInNode::OnRefused(int code) {
    timeout_.Cancel();
    constexpr int kNotSignedIn = 4, kAlsoNotSignedIn = 8;
    const bool asks = needPlayerLogin && !hasAsked_ && (code == kNotSignedIn || code == kAlsoNotSignedIn);
    if (!asks) {
        Mark("GoogleSignInNode.Failed");
        return PhoneSignInNode::OnRefused(code);
    }
    hasAsked_ = true;
    Ask(true); // without a timeout
}

void FaceBookSignInNode::OnRefused(int code) {
    if (tree->showTip) BlackFlyTipSpawner::Show(Words("hunt_229"));
    PhoneSignInNode::OnRefused(code);
}

// ---- The session ----

void ServerSignInNode::Run() {
    Mark("ServerSignInNode");
    if (!HUtils::isNetworking()) return Fail(NoNetwork(), true);
    type == LoginType::Default ? ResumeSession() : AskServer();
}

void ServerSignInNode::ResumeSession() {
    if (ServerCall::PlayerId().empty()) return Fail("nobody has signed in yet", false);
    if (!GamePlay::Instance()->CheckToken()) return Fail("the session is over", false);
    if (!Enter(ProtectedPreferences().Text(ConstKey::PlayerServerData)))
        Fail("the session is damaged", false);
}

void ServerSignInNode::AskServer() {
    WebFields form;
    if (type == LoginType::tourist) {
        form = {{"channel", "1"}, {"type", "visitor"}};
    } else {
        const AccountFields fields = PlaceOf(type);
        form = {{"sdkId", fields.id}, {"token", fields.token}, {"channel", "1"}, {"type", fields.name}};
    }
    if (const std::string uid = ServerCall::PlayerId(); !uid.empty()) form.emplace_back("uid", uid);
    form.emplace_back("version", Application::Version());
    form.emplace_back("key", DeviceKey());

    auto answered = [this, kept = shared_from_this()](const ServerAnswer& answer) {
        if (answer.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
        if (answer.code.empty()) return Fail("login failed" + answer.message, false);
        if (!answer.ok) return Fail(answer.message + ":" + answer.code, true);
        const std::string reply = answer.data.dump(-1, ' ', false, Json::error_handler_t::replace);
        if (!Enter(reply)) return Fail(NoNetwork(), true);
    };
    ServerCall::PostForm(ConstKey::SignInServer, form, answered, {.seconds = 5, .signedIn = false});
}

bool ServerSignInNode::Enter(const std::string& reply) {
    constexpr int64_t kFarOff = 100'000'000'000;
    ServerSession session;
    const bool isSound = FromJson(reply, session, false).empty() && !session.token.empty() &&
                         !session.userId.empty() && session.expire > 0 && session.expire < kFarOff;
    if (!isSound) return false;
    if (type != LoginType::Default) GamePlay::SetSignInType(type, true);

    GamePlay& root = *GamePlay::Instance();
    root.ServerLoginSuccess = true;
    root.ServerToken = session.token;
    root.ServerEndTime = Util::ConvertUnixTimeToDateTime(session.expire);
    session.Keep();
    ProtectedPreferences().SetText(ConstKey::PlayerServerData, reply);
    ProtectedPreferences().SetText(ConstKey::PlayerServerToken, session.token);
    kSessionEnd = std::to_string(session.expire);
    kServerUser = session.userId;
    ReportBound();
    EventCenter::Dispatch(ConstKey::Event_ServerSignInSuccess);
    OnNodeSuccess();
    return true;
}

void ServerSignInNode::Fail(const std::string& reason, bool shown) {
    Note(reason);
    if (shown && tree->showTip) Util::ShowNetLoginErrorTip(reason);
    OnNodeFail();
}

// ---- Binding ----

void ServerBindNode::Run() {
    Mark("ServerBindNode");
    getBind ? Read() : Bind();
}

void ServerBindNode::Bind() {
    const AccountFields fields = PlaceOf(type);
    if (fields.isBound) {
        const std::string text = Words("hunt_248");
        const std::string reason = std::string("已经绑定过其他平台了，本次尝试绑定平台：") + fields.name;
        Fail(reason);
        return BlackFlyTipSpawner::Show(text);
    }
    auto answered = [this, kept = shared_from_this()](const ServerAnswer& answer) {
        if (answer.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
        if (answer.code.empty()) return Fail(NoNetwork());
        if (!answer.ok) return Fail(answer.message + "|" + answer.code);
        const Json& id = answer.data.contains("sdkId") ? answer.data["sdkId"] : Json();
        if (!id.is_string()) return Fail(NoNetwork());
        AnalyticsSDKManager::AnalyticsEvent("bind", E_AnalyticsType::QarnData, {{"bind_channel", id}});
        SetBound(type, id);
        ReportBound();
        GamePlay::SetSignInType(type, true);
        OnNodeSuccess();
    };
    ServerCall::PostForm(
        ConstKey::BindServer,
        {{"uid", fields.id}, {"type", fields.name}, {"channel", "1"}, {"token", fields.token}}, answered);
}

void ServerBindNode::Read() {
    auto answered = [this, kept = shared_from_this(), before = Bound()](const ServerAnswer& answer) {
        // The player has bound or unbound an account meanwhile, so the answer is outdated.
        if (Bound() != before) return OnNodeSuccess();
        if (answer.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
        if (answer.code.empty()) return Fail(answer.message);
        if (!answer.ok) return Fail(answer.message + "|" + answer.code);
        BoundAccounts bound;
        if (!FromJson(answer.data.dump(), bound, false).empty()) return Fail(NoNetwork());
        bound.Keep();
        OnNodeSuccess();
    };
    ServerCall::Get(ConstKey::BindServer, {}, answered);
}

void ServerBindNode::Fail(const std::string& reason) {
    Note(reason);
    if (tree->showTip) Util::ShowNetLoginErrorTip(reason);
    OnNodeFail();
}

} // namespace game
