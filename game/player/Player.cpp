#include "game/player/Player.h"

#include <algorithm>
#include <random>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/core/EventCenter.h"
#include "game/core/SkillName.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/player/OlderTables.h"
#include "game/online/phone/SDKManager.h"
#include "game/player/CultivateSystem.h"
#include "game/player/OlderProfile.h"
#include "game/player/PlayerEvents.h"
#include "game/player/PlayerOtherModes.h"
#include "game/player/goods/Balances.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/time/Clock.h"
#include "game/time/TimeUtil.h"
#include "game/ui/windows/PopWinCtrl.h"

namespace game {

namespace {

void StoreProfileColumn(const std::string& column, const SqlValue& value) {
    Table<PlayerData>().Update(nullptr, column, value);
}

constexpr const char* kBasePortrait = "touxiang_001";

// Returns a random ID, by which the server knows the player. It comes from the system's random numbers,
// because the game's own repeat with the same seed.
std::string NewGuid() {
    std::random_device randomDevice;
    std::string guid = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
    for (char& digit : guid)
        if (digit == 'x') digit = "0123456789abcdef"[randomDevice() % 16];
    return guid;
}

} // namespace

AsyncLoadProcess Player::Init(AsyncLoadProcess process) {
    process.Reset();
    player = std::make_unique<Player>();
    vipPlusGoods.Init();
    vipGoods.Init();
    vipGoodsLocal.Init();
    vipPlusGoodsLocal.Init();
    process.SetComplete();
    return process;
}

Player::Player() : data(Table<PlayerData>().Where()) {
    InitPlayerHead();
    if (UID.empty()) UpdateUID();
    SDKManager::Instance().SetUserID(UID);
    UserVersion = Util::VersionToInt();
    UnAdVertising = StoredBalance(StoredBalance::kNoAds).Count() != 0;
    InTransaction([this] {
        ConvertOlderProfile(data->UserVersion);
        SetUserVersion();
    });
    // Replaces the default names only at the first start. Later, the player may have chosen one of them.
    const bool isNewPlayer = data->NewPlayerRankRefreshTime == 0;
    if (nickName.empty() || (isNewPlayer && (nickName == "Player" || nickName == "Zellik42445545")))
        InitName(true);
    if (isNewPlayer) InitNewPlayerRankRefreshTime();
}

// ---- Identity ----

void Player::UpdateUID() {
    StoreProfileColumn("UID", UID = NewGuid());
}

void Player::InitName(bool isDefaultName) {
    std::string name = "Hunter_";
    for (int i = 0; i < 8; ++i) name += static_cast<char>('0' + Random::Int(0, 9));
    ChangeName(name, isDefaultName);
}

void Player::ChangeName(const std::string& name, bool isDefaultName) {
    if (changeNameCallback) changeNameCallback();
    StoreProfileColumn("nickName", nickName = name);
    if (!isDefaultName) EventCenter::Dispatch(ConstKey::Event_ChangeName);
}

// ---- Portraits ----

void Player::InitPlayerHead() {
    for (const auto& ownedPortrait : Table<PlayerHeadsData>().tableList()) AddPortrait(ownedPortrait->headID);
    auto freePortraits =
        Table<PortraitData>().WhereList([](const PortraitData& portrait) { return portrait.isFree; });
    for (const auto& portrait : freePortraits) GetHeadImage(portrait->ID);
    if (HeadImage.empty() && !freePortraits.empty()) ReplaceHeadImage(freePortraits.front()->icon);
    if (!Table<PortraitData>().Where([this](const PortraitData& each) { return each.icon == HeadImage; })) {
        Log::Error("portrait " + HeadImage + " is unknown; the base one takes its place");
        HeadImage = kBasePortrait;
    }
}

std::shared_ptr<PortraitData> Player::CheckHeadImage(int ID) const {
    return Row<PortraitData>(ID);
}

bool Player::AddPortrait(int portraitId) {
    if (std::ranges::any_of(OwnHead, [=](const auto& portrait) { return portrait.first == portraitId; }))
        return false;
    OwnHead.emplace_back(portraitId, CheckHeadImage(portraitId));
    return true;
}

void Player::GetHeadImage(int ID) {
    if (ID == 0 || !AddPortrait(ID)) return;
    PlayerHeadsData row;
    row.headID = ID;
    Table<PlayerHeadsData>().Insert(row);
}

void Player::ReplaceHeadImage(const std::string& iconName) {
    HeadImage = iconName;
    if (replaceHeadImageCallback) replaceHeadImageCallback();
    StoreProfileColumn("HeadImage", HeadImage);
    EventCenter::Dispatch(ConstKey::Event_ChangeHead);
}

// ---- Versions ----

void Player::SetUserVersion() {
    StoreProfileColumn("UserVersion", UserVersion);
}
void Player::SetUpDateDataVersion(const std::string& uploadTime) {
    StoreProfileColumn("UpDateDataVersion", UpDateDataVersion = uploadTime);
}

void Player::InitNewPlayerRankRefreshTime() {
    constexpr int64_t kTwoDays = 172800;
    StoreProfileColumn("NewPlayerRankRefreshTime", Util::ConvertDateTimeToUnixTime() + kTwoDays);
}

// ---- Subscriptions ----

void Player::VIPChange(bool isMember) {
    isVipServer = isMember;
    if (!isMember) return;
    auto memberConstants = Row<Constant>(4);
    float skippedFraction = memberConstants ? Util::ToFloat(memberConstants->value3) : 0;
    if (auto clock = Clock::Get(SkillName::EagleEye); clock && !clock->IsTimeOut())
        clock->WriteTime(clock->recordTime().AddSeconds(-skippedFraction * clock->totalSeconds()));
    if (auto& weaponSystem = CultivateSystem::Instance().weaponSystem) weaponSystem->ReduceWeaponPartTime();
}

void Player::PVPPremiumPlusEnd() {
    if (PVPPremiumPlusEndTime == DateTime()) return;
    isPVPRemiumPlus = false;
    PopWinCtrl::Instance().PushPopWin(WinName::PVPmainUI, WinName::VIPPlusComfirm);
}

// ---- Others ----

void Player::AddCurrencyIntegral(int points) {
    EventCenter::Dispatch(ConstKey::Event_RefThanksIntegral, points);
    PlayerCurrencyIntegral += points;
}

void Player::AddEnergyToMax() {
    EnergyValue& energy = PlayerOtherModes::Instance().energyValue;
    if (IsVip() && energy.energyValue < energy.MaxEnergy()) energy.BuyFreeEnergy();
}

void Player::SetWatchTime() {
    watchADSGetTime = TimeUtil::GetLocalTimeNow(false, false);
}

} // namespace game
