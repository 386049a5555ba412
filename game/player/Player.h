// The general profile: name, portrait, ID and subscriptions; during a hunt also the player's character.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/DateTime.h"
#include "game/core/Singleton.h"
#include "game/data/config/GeneralTables.h"
#include "game/data/player/ProfileTables.h"
#include "game/player/goods/Currencies.h"
#include "game/progression/shop/SubscribeGoods.h"

namespace game {

class Role;

class Player {
  public:
    static inline OfThisRun<Player> player; // null before `Init`
    static AsyncLoadProcess Init(AsyncLoadProcess process);
    Player();

    const std::shared_ptr<PlayerData> data; // the database row; the fields below start with its values

    // ---- Identity ----
    std::string UID = data->UID;           // created at the first start
    std::string nickName = data->nickName; // typed by the player: never use it as markup or in a command
    // Raises Event_ChangeName unless `isDefaultName`.
    void ChangeName(const std::string& name, bool isDefaultName = false);
    void InitName(bool isDefaultName); // "Hunter_" and eight digits
    void UpdateUID();

    // ---- Portraits ----
    std::string HeadImage = data->HeadImage; // icon of the chosen portrait
    // The IDs and rows of the owned portraits, the oldest first. The row is null if it was removed from the
    // tables.
    using Portraits = std::vector<std::pair<int, std::shared_ptr<PortraitData>>>;
    const Portraits& GetAllHeadImage() const { return OwnHead; }
    void ReplaceHeadImage(const std::string& iconName);
    std::function<void()> replaceHeadImageCallback, changeNameCallback; // called before the change is stored
    void GetHeadImage(int ID);                                          // grants the portrait
    std::shared_ptr<PortraitData> CheckHeadImage(int ID) const;

    // ---- Compared with the cloud save ----
    int UserVersion = 0; // version of the running game
    // If the profile was restored from the server: when it was uploaded there, in Unix seconds. Else empty.
    std::string UpDateDataVersion = data->UpDateDataVersion;
    void SetUserVersion();
    void SetUpDateDataVersion(const std::string& uploadTime);
    void InitNewPlayerRankRefreshTime(); // lets the newcomers' leaderboard end in two days

    // ---- Subscriptions; the store reports them at each start ----
    static inline game::VipPlusGoods vipPlusGoods;
    static inline game::VipGoods vipGoods;
    static inline game::VipPlusGoodsLocal vipPlusGoodsLocal;
    static inline game::VipGoodsLocal vipGoodsLocal;
    bool isVipServer = false, isVipLocal = false;
    bool isPVPRemiumPlus = false, isPVPRemiumPlusLocal = false, PVPcheckPass = false;
    DateTime VipTime, VipLocalTime, PVPPremiumPlusEndTime, PVPPremiumPlusLocalEndTime;
    bool IsVip() const { return isVipServer || isVipLocal; }
    bool CheckHavePVPPremium() const { return isPVPRemiumPlus || isPVPRemiumPlusLocal; }
    bool HaveCheckPass() const { return CheckHavePVPPremium() || PVPcheckPass; }
    // Starts or ends the membership. For new members, upgrades of weapon parts that are in progress end
    // sooner, and the campaign's drone (`EagleEye`) is ready again sooner.
    void VIPChange(bool isMember);
    void PVPPremiumPlusEnd();

    // ---- Others ----
    Diamond diamond{data->diamond};
    CurrencyIntegral currencyIntegral;
    int64_t PlayerCurrencyIntegral = 0;
    void AddCurrencyIntegral(int points);
    bool UnAdVertising = false; // paid to remove the ads
    void SetUnAD(bool isAdFree) { UnAdVertising = isAdFree; }
    DateTime watchADSGetTime;
    void SetWatchTime();
    bool DiamondFirstBuy = true, CashFirstBuy = true;
    int allBuyPrice = data->buyPrice; // sum of all purchases
    int totalLoginDay = 0, lastBuyGiftID = 0, PartRemoveTimer = 0;
    double eCPMCount = 0; // revenue of all ads
    void AddPartRemoveTimerTimes() { ++PartRemoveTimer; }
    bool PVPLock() const { return false; }
    // Called by the start-up and the shop. They do nothing, because the hunt doesn't need them.
    void SetPlayerUnlockPVPgold() {}
    void SetDiamondFirstBuy() {}
    void SetCashFirstBuy() {}
    void AddEnergyToMax(); // fills up the stamina if the player has a membership

    Ref<Role> role; // the player's character; null outside a hunt

  private:
    void InitPlayerHead();            // loads the owned portraits, and chooses one if none is chosen
    bool AddPortrait(int portraitId); // returns false if the player already owned it
    Portraits OwnHead;                // the owned portraits
};

} // namespace game
