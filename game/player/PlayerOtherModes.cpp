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

DateTime LocalNow() {
    return TimeUtil::GetLocalTimeNow(false, false);
}

// Returns the same day of a later month, or that month's last day if it has fewer days.
DateTime AddMonths(DateTime date, int months) {
    const int monthsSinceJanuary = date.Month() - 1 + months, year = date.Year() + monthsSinceJanuary / 12;
    const DateTime firstOfMonth(year, monthsSinceJanuary % 12 + 1, 1),
        firstOfNextMonth(year + (monthsSinceJanuary % 12 + 1) / 12, (monthsSinceJanuary + 1) % 12 + 1, 1);
    const int daysInMonth = static_cast<int>((firstOfNextMonth - firstOfMonth) / 86400);
    return firstOfMonth.AddDays(std::min(date.Day(), daysInMonth) - 1).AddSeconds(date - date.Date());
}

} // namespace

EnergyValue& PlayerOtherModes::Energy(energyType type) {
    if (type == energyType::pve) return energyValue;
    return type == energyType::pvp ? pvpEnergyValue : gveEnergyValue;
}

void PlayerOtherModes::SetChristmasBattleWin(int winCount) {
    ChristmasBattleWinNum = winCount;
    ChristmasBattletime = LocalNow();
}

// ---- Memberships ----

void PlayerOtherModes::SetVIPTime(VipMode membershipPeriod) {
    DateTime& membershipEnd = Player::player->VipTime;
    const DateTime periodStart = std::max(LocalNow(), membershipEnd);
    switch (membershipPeriod) {
    case VipMode::NoSelect: return;
    case VipMode::Week:
        membershipEnd = periodStart.AddDays(7);
        VipName = "Member40";
        break;
    case VipMode::Month:
        membershipEnd = AddMonths(periodStart, 1);
        VipName = "Member41";
        break;
    case VipMode::Year:
        membershipEnd = AddMonths(periodStart, 12);
        VipName = "Member42";
        break;
    }
}

void PlayerOtherModes::SetVipInfo(bool isMember, VipMode membershipPeriod, bool isFree) {
    if (isMember)
        SetVipInfoWhenGetVip(membershipPeriod, isFree);
    else
        SetVipInfoWhenNotVip();
}

void PlayerOtherModes::SetVipInfoWhenGetVip(VipMode membershipPeriod, bool isFree) {
    if (!isFree) return SetVIPTime(membershipPeriod);
    DateTime& membershipEnd = Player::player->VipTime;
    membershipEnd = std::max(LocalNow(), membershipEnd).AddDays(3);
    VipName = "Member27";
    EventCenter::Dispatch(ConstKey::Newbie_FreeVIP);
}

void PlayerOtherModes::SetVipInfoWhenNotVip() {
    Player::player->VipTime = DateTime();
    VipName.clear();
}

void PlayerOtherModes::UpdateVipInfo() {
    if (Player::player->VipTime < LocalNow()) SetVipInfoWhenNotVip();
}

void PlayerOtherModes::OnNativeVIPStateChanged(bool isMember) {
    if (isMember != Player::player->IsVip()) Player::player->VIPChange(isMember);
}

// ---- Others ----

void PlayerOtherModes::UpdateRankPromotion(const std::string& matchResults) {
    const bool isFirstUpdate = RankPromotion.empty();
    RankPromotion = matchResults;
    if (isFirstUpdate) std::erase(RankPromotion, '_');
}

void PlayerOtherModes::SetThisDayFinishNum(const std::string& dayAndCountText, const std::string& fieldName) {
    const std::pair<const char*, std::string*> fieldsByName[] = {{"PVPCompleteInfo", &PVPCompleteInfo},
                                                                 {"PVECompleteInfo", &PVECompleteInfo},
                                                                 {"GVECompleteInfo", &GVECompleteInfo}};
    auto namedField =
        std::ranges::find_if(fieldsByName, [&](const auto& each) { return each.first == fieldName; });
    if (namedField == std::end(fieldsByName)) return Log::Error("no matches are counted as " + fieldName);
    constexpr int64_t kTicksPerSecond = 10'000'000;
    const std::string todayTicks =
        std::to_string(static_cast<int64_t>(LocalNow().Date() - DateTime()) * kTicksPerSecond);
    const auto dayAndCount = Util::Split(dayAndCountText, '|');
    const int oldCount =
        dayAndCount.size() == 2 && dayAndCount[0] == todayTicks ? Util::ToInt(dayAndCount[1]) : 0;
    *namedField->second = todayTicks + "|" + std::to_string(oldCount + 1);
}

void PlayerOtherModes::SetMaxPrice(const std::string& price) {
    if (buyMaxPrice.empty() || Util::ToFloat(price) > Util::ToFloat(buyMaxPrice)) buyMaxPrice = price;
}

} // namespace game
