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
constexpr const char *kUsed = "4001", *kUnknown = "4002", *kExpired = "4003", *kTooEarly = "4004";

[[noreturn]] void Refuse(const char* why) {
    throw Refusal("400", why);
}

} // namespace

Reply GetSwitch(const Request&) {
    return {{"data", {{"open", true}, {"param", "{}"}}}};
}

Reply Redeem(const Request& request) {
    const std::string name = request["code"];
    const auto code = kCodes.find(name);
    if (code == kCodes.end()) Refuse(kUnknown);
    if (request.now < code->second.from) Refuse(kTooEarly);
    if (request.now >= code->second.until) Refuse(kExpired);
    // Each player can redeem a code once. If the same session asks again, it gets the same answer, because
    // the first answer may have been lost. The game never grants a code's gifts twice.
    request.store.Query("insert or ignore into redeemed values (?, ?, ?)",
                        {request.user, name, request.session});
    const std::string by = request.store.QueryValue(
        "select session from redeemed where user = ? and code = ?", {request.user, name});
    if (by != request.session) Refuse(kUsed);
    Reply gifts = Reply::array();
    for (const Gift& gift : code->second.gifts)
        gifts.push_back({{"type", gift.type}, {"id", gift.id}, {"count", gift.count}});
    return {{"data", {{"reward", gifts}}}};
}

Reply GetTime(const Request& request) {
    return {{"data", {{"currentTime", fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::gmtime(request.now))}}}};
}

} // namespace desktop
