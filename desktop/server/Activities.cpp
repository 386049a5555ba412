// Feature switches, gift codes and the time.
#include <fmt/chrono.h>

#include "desktop/server/Calls.h"

namespace desktop {

namespace {

constexpr int kCurrency = 1, kRifle = 2, kBullet = 3;
constexpr int kGold = 888888, kDiamonds = 999999, kMoorKeeper = 629901, kSecondBullet = 220201;

struct Gift {
    int type, id, count;
};
struct Code {
    int64_t from = 0, until = INT64_MAX; // Unix seconds
    std::vector<Gift> gifts{};
};

const std::map<std::string, Code> kCodes = {
    {"FIRSTHUNT", {.gifts = {{kCurrency, kGold, 500}, {kCurrency, kDiamonds, 20}}}},
    {"MOORKEEPER", {.gifts = {{kRifle, kMoorKeeper, 5}}}},
    {"CARTRIDGE", {.gifts = {{kBullet, kSecondBullet, 5}}}},
    {"SPRING2025", {.until = 1748736000, .gifts = {{kCurrency, kGold, 500}}}},
    {"YEAR2100", {.from = 4102444800, .gifts = {{kCurrency, kGold, 2100}}}},
};

// The game has a text for each of these numbers.
constexpr const char *kUsedError = "4001", *kUnknownError = "4002", *kExpiredError = "4003",
                     *kTooEarlyError = "4004";

[[noreturn]] void RefuseCode(const char* errorNumber) {
    throw Refusal("400", errorNumber);
}

} // namespace

Reply GetSwitch(const Request&) {
    return {{"data", {{"open", true}, {"param", "{}"}}}};
}

Reply Redeem(const Request& request) {
    const std::string codeName = request["code"];
    const auto code = kCodes.find(codeName);
    if (code == kCodes.end()) RefuseCode(kUnknownError);
    if (request.now < code->second.from) RefuseCode(kTooEarlyError);
    if (request.now >= code->second.until) RefuseCode(kExpiredError);
    // Each player can redeem a code once. If the same session asks again, it gets the same answer, because
    // the first answer may have been lost. The game never grants a code's gifts twice.
    request.store.Query("insert or ignore into redeemed values (?, ?, ?)",
                        {request.user, codeName, request.session});
    const std::string redeemingSession = request.store.QueryValue(
        "select session from redeemed where user = ? and code = ?", {request.user, codeName});
    if (redeemingSession != request.session) RefuseCode(kUsedError);
    Reply gifts = Reply::array();
    for (const Gift& gift : code->second.gifts)
        gifts.push_back({{"type", gift.type}, {"id", gift.id}, {"count", gift.count}});
    return {{"data", {{"reward", gifts}}}};
}

Reply GetTime(const Request& request) {
    return {{"data", {{"currentTime", fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::gmtime(request.now))}}}};
}

} // namespace desktop
