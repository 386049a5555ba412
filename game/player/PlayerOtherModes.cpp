#include "game/player/PlayerOtherModes.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/time/TimeUtil.h"

namespace game {

namespace {

DateTime Now() {
    return TimeUtil::GetLocalTimeNow(false, false);
}

// Returns the same day of a later month, or that month's last day if it has fewer days.
DateTime AddMonths(DateTime from, int months) {
    const int month = from.Month() - 1 + months, year = from.Year() + month / 12;
    const DateTime first(year, month % 12 + 1, 1),
        next(year + (month % 12 + 1) / 12, (month + 1) % 12 + 1, 1);
    const int days = static_cast<int>((next - first) / 86400);
    return first.AddDays(std::min(from.Day(), days) - 1).AddSeconds(from - from.Date());
}

} // namespace

EnergyValue& PlayerOtherModes::Energy(energyType type) {
    if (type == energyType::pve) return energyValue;
    return type == energyType::pvp ? pvpEnergyValue : gveEnergyValue;
}

void PlayerOtherModes::SetChristmasBattleWin(int value) {
    ChristmasBattleWinNum = value;
    ChristmasBattletime = Now();
}

// ---- Memberships ----

void PlayerOtherModes::SetVIPTime(VipMode mode) {
    DateTime& end = Player::player->VipTime;
    const DateTime from = std::max(Now(), end);
    switch (mode) {
    case VipMode::NoSelect: return;
    case VipMode::Week:
        end = from.AddDays(7);
        VipName = "Member40";
        break;
    case VipMode::Month:
        end = AddMonths(from, 1);
        VipName = "Member41";
        break;
    case VipMode::Year:
        end = AddMonths(from, 12);
        VipName = "Member42";
        break;
    }
}

void PlayerOtherModes::SetVipInfo(bool haveVIP, VipMode mode, bool freeVip) {
    if (haveVIP)
        SetVipInfoWhenGetVip(mode, freeVip);
    else
        SetVipInfoWhenNotVip();
}

void PlayerOtherModes::SetVipInfoWhenGetVip(VipMode mode, bool freeVip) {
    if (!freeVip) return SetVIPTime(mode);
    DateTime& end = Player::player->VipTime;
    end = std::max(Now(), end).AddDays(3);
    VipName = "Member27";
    EventCenter::Dispatch(ConstKey::Newbie_FreeVIP);
}

void PlayerOtherModes::SetVipInfoWhenNotVip() {
    Player::player->VipTime = DateTime();
    VipName.clear();
}

void PlayerOtherModes::UpdateVipInfo() {
    if (Player::player->VipTime < Now()) SetVipInfoWhenNotVip();
}

void PlayerOtherModes::OnNativeVIPStateChanged(bool haveVIP) {
    if (haveVIP != Player::player->IsVip()) Player::player->VIPChange(haveVIP);
}

// ---- Others ----

void PlayerOtherModes::UpdateRankPromotion(const std::string& wins) {
    const bool isFirst = RankPromotion.empty();
    RankPromotion = wins;
    if (isFirst) std::erase(RankPromotion, '_');
}

void PlayerOtherModes::SetThisDayFinishNum(const std::string& info, const std::string& field) {
    const std::pair<const char*, std::string*> fields[] = {{"PVPCompleteInfo", &PVPCompleteInfo},
                                                           {"PVECompleteInfo", &PVECompleteInfo},
                                                           {"GVECompleteInfo", &GVECompleteInfo}};
    auto found = std::ranges::find_if(fields, [&](const auto& each) { return each.first == field; });
    if (found == std::end(fields)) return Log::Error("no matches are counted as " + field);
    constexpr int64_t kTicks = 10'000'000; // per second
    const std::string today = std::to_string(static_cast<int64_t>(Now().Date() - DateTime()) * kTicks);
    const auto parts = Util::Split(info, '|');
    const int before = parts.size() == 2 && parts[0] == today ? Util::ToInt(parts[1]) : 0;
    *found->second = today + "|" + std::to_string(before + 1);
}

void PlayerOtherModes::SetMaxPrice(const std::string& price) {
    if (buyMaxPrice.empty() || Util::ToFloat(price) > Util::ToFloat(buyMaxPrice)) buyMaxPrice = price;
}

} // namespace game
