#include "desktop/phone/DesktopPhone.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "desktop/DeskAccount.h"
#include "desktop/phone/DeskPanel.h"
#include "engine/base/Files.h"
#include "engine/frame/Time.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/config/ShopTables.h"

namespace desktop {

namespace {

using Json = nlohmann::ordered_json;

void Send(const std::string& method, const std::string& text) {
    engine::PhoneSdk::Send("UACommunication", method, text);
}
void Send(const std::string& method, const Json& record) {
    Send(method, record.dump(-1, ' ', false, Json::error_handler_t::replace));
}

std::string SavePath() {
    return engine::Application::DataFolder() + "/phone.json";
}

std::string PriceOf(const game::IapData& product) {
    return fmt::format("US${:.2f}", product.usd_price);
}

// The result codes of a phone's SDK.
constexpr int kNobodySignedIn = 4, kCancelled = 1, kRefused = 6, kPaid = 1;
enum AdState { LoadFailed = 0, CallShow = 2, Start = 3, Display = 4, Completed = 7, Rewarded = 8, Close = 9 };

} // namespace

DesktopPhone::DesktopPhone() : reports_(engine::Application::DataFolder() + "/reports.txt") {
    const std::string text = engine::ReadFile(SavePath()).value_or("");
    saved_ = Json::parse(text, nullptr, false);
    if (!saved_.is_object() || !saved_["accounts"].is_array() || !saved_["owned"].is_array())
        saved_ = {{"accounts", Json::array()}, {"owned", Json::array()}};
}

std::string DesktopPhone::Call(const std::string&, const std::string& method,
                               const std::vector<std::string>& arguments) {
    if (silent.erase(method)) return {};
    const bool fails = failing.erase(method) > 0;
    const std::string first = arguments.empty() ? "" : arguments[0];

    if (method == "silentSignIn") {
        // If nobody is signed in, the game calls "login" next, but only for Google. With Apple and
        // Facebook, "silentSignIn" itself has to sign the player in.
        const bool mustSignIn = first != "google";
        SignIn(first, !fails && (mustSignIn || IsSignedIn(first)));
    } else if (method == "login") {
        SignIn(first, !fails);
    } else if (method == "isLogin") {
        return IsSignedIn(first) ? "true" : "false";
    } else if (method == "isReady") {
        return fails ? "false" : "true";
    } else if (method == "showInterstitialAd") {
        ShowAd("InterstitialAdCallBackState", fails, false);
    } else if (method == "showRewardVideoAd") {
        ShowAd("RewardVideoAdCallBackState", fails, true);
    } else if (method == "queryProductDetailsAsync") {
        ListProducts();
    } else if (method == "purchase") {
        Buy(first, fails);
    } else if (method == "queryPurchasesInAppAsync") {
        Send("QueryPurchasesInAppCallBack", {{"inAppInfo", saved_["owned"]}});
    } else if (method == "consumeProductAsync" && arguments.size() == 2) {
        Consume(first, arguments[1]);
    } else if (method == "queryPurchasesSubsAsync") {
        Send("QueryPurchasesSubsCallBack", {{"isFreeSubscribe", false},
                                            {"isSubscribe", false},
                                            {"isSubscribePlus", false},
                                            {"subsInfo", Json::array()}});
    } else if (method == "isEU") {
        Send("IsEU", std::string("false"));
    } else if (method == "openInput") { // accepts the text unchanged, without a keyboard
        Send("InputShowChangeCallBack", std::string("true"));
        Send("InputValueChangeCallBack", first);
        Send("InputShowChangeCallBack", std::string("false"));
    } else if (method == "getPlatformInfo") {
        return R"({"model": "desktop", "osVersion": "", "region": ""})";
    } else if (method.starts_with("on")) {
        Report(method, arguments);
    }
    return {};
}

// Each write waits for the previous one, so that the latest data is kept.
void DesktopPhone::Save() {
    saving_ = std::async(std::launch::async,
                         [file = SavePath(), text = saved_.dump(2), before = std::move(saving_)] {
                             if (before.valid()) before.wait();
                             engine::WriteFile(file, text, true);
                         });
}

// ---- Accounts ----

bool DesktopPhone::IsSignedIn(const std::string& channel) const {
    const Json& accounts = saved_["accounts"];
    return std::find(accounts.begin(), accounts.end(), channel) != accounts.end();
}

void DesktopPhone::SignIn(const std::string& channel, bool isKnown) {
    if (!isKnown)
        return Send(
            "LoginFailCallBack",
            {{"code", kNobodySignedIn}, {"msg", "nobody has signed in at this desk"}, {"channel", channel}});
    if (!IsSignedIn(channel)) {
        saved_["accounts"].push_back(channel);
        Save();
    }
    const std::string id = channel + ":" + engine::Settings::Text("desk.account");
    Send("LoginSuccessCallBack", {{"channel", channel == "google"  ? 0
                                              : channel == "apple" ? 1
                                                                   : 2},
                                  {"type", channel},
                                  {"sdkId", id},
                                  {"token", DeskAccount::Token(id)}});
}

// ---- The store ----

void DesktopPhone::ListProducts() const {
    Json products = Json::array();
    for (const auto& each : game::Table<game::IapData>().tableList()) {
        products.push_back({{"productId", std::string(each->googlePlay)},
                            {"price", std::round(each->usd_price * 100.0) / 100},
                            {"currencyPrice", PriceOf(*each)},
                            {"currencyCode", "USD"},
                            {"productType", "inapp"}});
    }
    Send("QueryProductDetailsCallBack", {{"detailsInfo", products}});
}

// Returns the shop's name for a product.
static std::string NameOf(const game::IapData& product) {
    const auto item = game::Table<game::PurchaseItemData>().Where(
        [&](const game::PurchaseItemData& row) { return row.iapID == product.iapID; });
    return item ? game::Words(item->nameIndex) : std::string(product.prodName);
}

void DesktopPhone::Buy(const std::string& product, bool isRefused) {
    auto refuse = [](int why, const char* words) {
        Send("PurchaseCallBack", {{"productId", ""}, {"responseCode", why}, {"responseDescribe", words}});
    };
    const auto sold =
        game::Table<game::IapData>().Where([&](const auto& row) { return row.googlePlay == product; });
    if (isRefused || !sold) return refuse(kRefused, "refused");
    auto answered = [this, product, refuse](bool isBought) {
        isBought ? Deliver(product) : refuse(kCancelled, "cancelled");
    };
    const bool asks = !skipsDialogs && DeskPanel::AskToBuy(NameOf(*sold), PriceOf(*sold), answered);
    if (!asks) answered(true);
}

void DesktopPhone::Deliver(const std::string& product) {
    const std::string order = "TEST-" + RandomName(6), token = RandomName(16);
    const auto now = static_cast<int64_t>(engine::Time::UnixNow() * 1000);
    if (std::exchange(loseNextPurchase, false)) {
        saved_["owned"].push_back(
            {{"productId", product}, {"orderId", order}, {"purchaseTime", now}, {"purchaseToken", token}});
        return Save();
    }
    Send("PurchaseCallBack", {{"productId", product},
                              {"purchaseOrderId", order},
                              {"purchaseState", kPaid},
                              {"purchaseTime", now},
                              {"responseCode", 0},
                              {"responseDescribe", "test purchase"},
                              {"isAutoRenewing", false},
                              {"purchaseToken", token}});
    Send("VerifyPurchaseCallBack",
         {{"purchaseType", 0}, {"purchaseState", kPaid}, {"orderId", order}, {"productId", product}});
}

void DesktopPhone::Consume(const std::string& product, const std::string& token) {
    Json& owned = saved_["owned"];
    for (size_t i = 0; i < owned.size(); ++i) {
        if (owned[i].value("purchaseToken", "") != token) continue;
        owned.erase(i);
        Save();
        return Send("ConsumeProductCallBack", {{"productId", product}, {"purchaseToken", token}});
    }
}

// ---- Videos and reports ----

void DesktopPhone::ShowAd(const std::string& answer, bool isRefused, bool earns) {
    auto tell = [answer](AdState state) { Send(answer, std::to_string(state)); };
    if (isRefused) return tell(LoadFailed);
    for (AdState state : {CallShow, Start, Display}) tell(state);
    auto ended = [tell, earns](bool isWatched) {
        if (isWatched && earns) tell(Rewarded);
        if (isWatched) tell(Completed);
        tell(Close);
        Send("AdRevenueCallBack", std::string("0"));
    };
    const bool plays = !skipsDialogs && DeskPanel::PlayVideo(ended);
    if (!plays) ended(true);
}

void DesktopPhone::Report(const std::string& method, const std::vector<std::string>& arguments) {
    std::string line = method;
    for (const std::string& each : arguments) line += " " + each;
    reports_ << line << std::endl;
    events.push_back(std::move(line));
}

} // namespace desktop
