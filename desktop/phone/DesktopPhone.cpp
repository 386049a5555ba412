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

void SendToGame(const std::string& method, const std::string& text) {
    engine::PhoneSdk::Send("UACommunication", method, text);
}
void SendToGame(const std::string& method, const Json& message) {
    SendToGame(method, message.dump(-1, ' ', false, Json::error_handler_t::replace));
}

std::string SavedDataPath() {
    return engine::Application::DataFolder() + "/phone.json";
}

std::string PriceText(const game::IapData& product) {
    return fmt::format("US${:.2f}", product.usd_price);
}

// The result codes of a phone's SDK.
constexpr int kNobodySignedIn = 4, kCancelled = 1, kRefused = 6, kPaid = 1;
enum AdState { LoadFailed = 0, CallShow = 2, Start = 3, Display = 4, Completed = 7, Rewarded = 8, Close = 9 };

} // namespace

DesktopPhone::DesktopPhone() : analyticsFile_(engine::Application::DataFolder() + "/reports.txt") {
    const std::string text = engine::ReadFile(SavedDataPath()).value_or("");
    savedData_ = Json::parse(text, nullptr, false);
    if (!savedData_.is_object() || !savedData_["accounts"].is_array() || !savedData_["owned"].is_array())
        savedData_ = {{"accounts", Json::array()}, {"owned", Json::array()}};
}

std::string DesktopPhone::Call(const std::string&, const std::string& method,
                               const std::vector<std::string>& arguments) {
    if (silent.erase(method)) return {};
    const bool isFailing = failing.erase(method) > 0;
    const std::string firstArgument = arguments.empty() ? "" : arguments[0];

    if (method == "silentSignIn") {
        // If nobody is signed in, the game calls "login" next, but only for Google. With Apple and
        // Facebook, "silentSignIn" itself has to sign the player in.
        const bool mustSignIn = firstArgument != "google";
        SignIn(firstArgument, !isFailing && (mustSignIn || IsSignedIn(firstArgument)));
    } else if (method == "login") {
        SignIn(firstArgument, !isFailing);
    } else if (method == "isLogin") {
        return IsSignedIn(firstArgument) ? "true" : "false";
    } else if (method == "isReady") {
        return isFailing ? "false" : "true";
    } else if (method == "showInterstitialAd") {
        ShowAd("InterstitialAdCallBackState", isFailing, false);
    } else if (method == "showRewardVideoAd") {
        ShowAd("RewardVideoAdCallBackState", isFailing, true);
    } else if (method == "queryProductDetailsAsync") {
        SendProductList();
    } else if (method == "purchase") {
        BuyProduct(firstArgument, isFailing);
    } else if (method == "queryPurchasesInAppAsync") {
        SendToGame("QueryPurchasesInAppCallBack", {{"inAppInfo", savedData_["owned"]}});
    } else if (method == "consumeProductAsync" && arguments.size() == 2) {
        ConsumePurchase(firstArgument, arguments[1]);
    } else if (method == "queryPurchasesSubsAsync") {
        SendToGame("QueryPurchasesSubsCallBack", {{"isFreeSubscribe", false},
                                                  {"isSubscribe", false},
                                                  {"isSubscribePlus", false},
                                                  {"subsInfo", Json::array()}});
    } else if (method == "isEU") {
        SendToGame("IsEU", std::string("false"));
    } else if (method == "openInput") { // accepts the text unchanged, without a keyboard
        SendToGame("InputShowChangeCallBack", std::string("true"));
        SendToGame("InputValueChangeCallBack", firstArgument);
        SendToGame("InputShowChangeCallBack", std::string("false"));
    } else if (method == "getPlatformInfo") {
        return R"({"model": "desktop", "osVersion": "", "region": ""})";
    } else if (method.starts_with("on")) {
        WriteReport(method, arguments);
    }
    return {};
}

// Each write waits for the previous one, so that the latest data is kept.
void DesktopPhone::SaveData() {
    runningWrite_ = std::async(std::launch::async, [file = SavedDataPath(), text = savedData_.dump(2),
                                                    previousWrite = std::move(runningWrite_)] {
        if (previousWrite.valid()) previousWrite.wait();
        engine::WriteFile(file, text, true);
    });
}

// ---- Accounts ----

bool DesktopPhone::IsSignedIn(const std::string& accountType) const {
    const Json& accounts = savedData_["accounts"];
    return std::find(accounts.begin(), accounts.end(), accountType) != accounts.end();
}

void DesktopPhone::SignIn(const std::string& accountType, bool isAllowed) {
    if (!isAllowed)
        return SendToGame("LoginFailCallBack", {{"code", kNobodySignedIn},
                                                {"msg", "nobody has signed in at this desk"},
                                                {"channel", accountType}});
    if (!IsSignedIn(accountType)) {
        savedData_["accounts"].push_back(accountType);
        SaveData();
    }
    const std::string accountId = accountType + ":" + engine::Settings::Text("desk.account");
    SendToGame("LoginSuccessCallBack", {{"channel", accountType == "google"  ? 0
                                                    : accountType == "apple" ? 1
                                                                             : 2},
                                        {"type", accountType},
                                        {"sdkId", accountId},
                                        {"token", DeskAccount::Token(accountId)}});
}

// ---- The store ----

void DesktopPhone::SendProductList() const {
    Json products = Json::array();
    for (const auto& product : game::Table<game::IapData>().tableList()) {
        products.push_back({{"productId", std::string(product->googlePlay)},
                            {"price", std::round(product->usd_price * 100.0) / 100},
                            {"currencyPrice", PriceText(*product)},
                            {"currencyCode", "USD"},
                            {"productType", "inapp"}});
    }
    SendToGame("QueryProductDetailsCallBack", {{"detailsInfo", products}});
}

// Returns the shop's name for a product.
static std::string ProductName(const game::IapData& product) {
    const auto item = game::Table<game::PurchaseItemData>().Where(
        [&](const game::PurchaseItemData& row) { return row.iapID == product.iapID; });
    return item ? game::Words(item->nameIndex) : std::string(product.prodName);
}

void DesktopPhone::BuyProduct(const std::string& productId, bool isRefused) {
    auto sendRefusal = [](int responseCode, const char* description) {
        SendToGame("PurchaseCallBack",
                   {{"productId", ""}, {"responseCode", responseCode}, {"responseDescribe", description}});
    };
    const auto product =
        game::Table<game::IapData>().Where([&](const auto& row) { return row.googlePlay == productId; });
    if (isRefused || !product) return sendRefusal(kRefused, "refused");
    auto onClosed = [this, productId, sendRefusal](bool isBought) {
        isBought ? DeliverProduct(productId) : sendRefusal(kCancelled, "cancelled");
    };
    const bool hasDialog =
        !skipsDialogs && DeskPanel::AskToBuy(ProductName(*product), PriceText(*product), onClosed);
    if (!hasDialog) onClosed(true);
}

void DesktopPhone::DeliverProduct(const std::string& productId) {
    const std::string orderId = "TEST-" + RandomName(6), purchaseToken = RandomName(16);
    const auto nowMilliseconds = static_cast<int64_t>(engine::Time::UnixNow() * 1000);
    if (std::exchange(loseNextPurchase, false)) {
        savedData_["owned"].push_back({{"productId", productId},
                                       {"orderId", orderId},
                                       {"purchaseTime", nowMilliseconds},
                                       {"purchaseToken", purchaseToken}});
        return SaveData();
    }
    SendToGame("PurchaseCallBack", {{"productId", productId},
                                    {"purchaseOrderId", orderId},
                                    {"purchaseState", kPaid},
                                    {"purchaseTime", nowMilliseconds},
                                    {"responseCode", 0},
                                    {"responseDescribe", "test purchase"},
                                    {"isAutoRenewing", false},
                                    {"purchaseToken", purchaseToken}});
    SendToGame(
        "VerifyPurchaseCallBack",
        {{"purchaseType", 0}, {"purchaseState", kPaid}, {"orderId", orderId}, {"productId", productId}});
}

void DesktopPhone::ConsumePurchase(const std::string& productId, const std::string& purchaseToken) {
    Json& purchases = savedData_["owned"];
    for (size_t i = 0; i < purchases.size(); ++i) {
        if (purchases[i].value("purchaseToken", "") != purchaseToken) continue;
        purchases.erase(i);
        SaveData();
        return SendToGame("ConsumeProductCallBack",
                          {{"productId", productId}, {"purchaseToken", purchaseToken}});
    }
}

// ---- Videos and reports ----

void DesktopPhone::ShowAd(const std::string& callbackName, bool isRefused, bool hasReward) {
    auto sendAdState = [callbackName](AdState state) { SendToGame(callbackName, std::to_string(state)); };
    if (isRefused) return sendAdState(LoadFailed);
    for (AdState state : {CallShow, Start, Display}) sendAdState(state);
    auto onClosed = [sendAdState, hasReward](bool isWatched) {
        if (isWatched && hasReward) sendAdState(Rewarded);
        if (isWatched) sendAdState(Completed);
        sendAdState(Close);
        SendToGame("AdRevenueCallBack", std::string("0"));
    };
    const bool hasVideo = !skipsDialogs && DeskPanel::PlayVideo(onClosed);
    if (!hasVideo) onClosed(true);
}

void DesktopPhone::WriteReport(const std::string& method, const std::vector<std::string>& arguments) {
    std::string line = method;
    for (const std::string& each : arguments) line += " " + each;
    analyticsFile_ << line << std::endl;
    events.push_back(std::move(line));
}

} // namespace desktop
