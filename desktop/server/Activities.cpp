// Feature switches, gift codes and the time.
#include <fmt/chrono.h>

#include "desktop/server/Calls.h"

namespace desktop {

namespace {

constexpr int kCurrencyGift = 1, kRifleGift = 2, kBulletGift = 3;
constexpr int kGoldId = 888888, kDiamondsId = 999999, kMoorKeeperId = 629901, kSecondBulletId = 220201;

struct Gift {
    int type, id, count;
};
struct Code {
    int64_t validFrom = 0, validUntil = INT64_MAX; // Unix seconds
    std::vector<Gift> gifts{};
};

const std::map<std::string, Code> kGiftCodes = {
    {"FIRSTHUNT", {.gifts = {{kCurrencyGift, kGoldId, 500}, {kCurrencyGift, kDiamondsId, 20}}}},
    {"MOORKEEPER", {.gifts = {{kRifleGift, kMoorKeeperId, 5}}}},
    {"CARTRIDGE", {.gifts = {{kBulletGift, kSecondBulletId, 5}}}},
    {"SPRING2025", {.validUntil = 1748736000, .gifts = {{kCurrencyGift, kGoldId, 500}}}},
    {"YEAR2100", {.validFrom = 4102444800, .gifts = {{kCurrencyGift, kGoldId, 2100}}}},
};

// The game has a text for each of these numbers.
constexpr const char *kUsedError = "4001", *kUnknownError = "4002", *kExpiredError = "4003",
                     *kTooEarlyError = "4004";

[[noreturn]] void RefuseGiftCode(const char* errorNumber) {
    throw Refusal("400", errorNumber);
}

} // namespace

Reply GetSwitch(const Request&) {
    return {{"data", {{"open", true}, {"param", "{}"}}}};
}

Reply Redeem(const Request& request) {
    const std::string codeName = request["code"];
    const auto giftCode = kGiftCodes.find(codeName);
    if (giftCode == kGiftCodes.end()) RefuseGiftCode(kUnknownError);
    if (request.now < giftCode->second.validFrom) RefuseGiftCode(kTooEarlyError);
    if (request.now >= giftCode->second.validUntil) RefuseGiftCode(kExpiredError);
    // Each player can redeem a code once. If the same session asks again, it gets the same answer, because
    // the first answer may have been lost. The game never grants a code's gifts twice.
    request.store.Query("insert or ignore into redeemed values (?, ?, ?)",
                        {request.user, codeName, request.session});
    const std::string redeemingSession = request.store.QueryValue(
        "select session from redeemed where user = ? and code = ?", {request.user, codeName});
    if (redeemingSession != request.session) RefuseGiftCode(kUsedError);
    Reply gifts = Reply::array();
    for (const Gift& gift : giftCode->second.gifts)
        gifts.push_back({{"type", gift.type}, {"id", gift.id}, {"count", gift.count}});
    return {{"data", {{"reward", gifts}}}};
}

Reply GetTime(const Request& request) {
    return {{"data", {{"currentTime", fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::gmtime(request.now))}}}};
}

} // namespace desktop
