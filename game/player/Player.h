// The player's profile: name, portrait, id, subscriptions, and the hunter who is in the scene during a hunt.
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
    static inline OfThisRun<Player> player; // none before `Init`
    static AsyncLoadProcess Init(AsyncLoadProcess process);
    Player();

    const std::shared_ptr<PlayerData> data; // the row; texts and numbers below start from it

    // ---- Who it is ----
    std::string UID = data->UID;           // made at the first start
    std::string nickName = data->nickName; // typed by the player: never markup, never part of a command
    void ChangeName(const std::string& name, bool isInitName = false); // tells of it, unless it is the first
    void InitName(bool isInitName);                                    // "Hunter_" and eight digits
    void UpdateUID();

    // ---- Portraits ----
    std::string HeadImage = data->HeadImage; // the chosen one's icon
    // The owned ones with their ids, the oldest first; none where the tables no longer hold a portrait.
    using Portraits = std::vector<std::pair<int, std::shared_ptr<PortraitData>>>;
    const Portraits& GetAllHeadImage() const { return OwnHead; }
    void ReplaceHeadImage(const std::string& headName);
    std::function<void()> replaceHeadImageCallback, changeNameCallback; // before it is written
    void GetHeadImage(int ID);                                          // grants it
    std::shared_ptr<PortraitData> CheckHeadImage(int ID) const;

    // ---- What the cloud save tells versions apart by ----
    int UserVersion = 0;                                     // of the game that runs
    std::string UpDateDataVersion = data->UpDateDataVersion; // Unix seconds of the last upload
    void SetUserVersion();
    void SetUpDateDataVersion(const std::string& tick);
    void InitNewPlayerRankRefreshTime(); // the newcomers' leaderboard ends in two days

    // ---- Subscriptions; the store tells of them at each start ----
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
    void VIPChange(bool haveVIP); // a new member's running waits get shorter
    void PVPPremiumPlusEnd();

    // ---- Others ----
    Diamond diamond{data->diamond};
    CurrencyIntegral currencyIntegral;
    int64_t PlayerCurrencyIntegral = 0;
    void AddCurrencyIntegral(int num);
    bool UnAdVertising = false; // bought the ads away
    void SetUnAD(bool flag) { UnAdVertising = flag; }
    DateTime watchADSGetTime;
    void SetWatchTime();
    bool DiamondFirstBuy = true, CashFirstBuy = true;
    int allBuyPrice = data->buyPrice; // sum of all purchases
    int totalLoginDay = 0, lastBuyGiftID = 0, PartRemoveTimer = 0;
    double eCPMCount = 0; // what ads have earned
    void AddPartRemoveTimerTimes() { ++PartRemoveTimer; }
    bool PVPLock() const { return false; }
    // Start, shop and store tell of these moments, which change nothing for a hunter.
    void SetPlayerUnlockPVPgold() {}
    void SetDiamondFirstBuy() {}
    void SetCashFirstBuy() {}
    void AddEnergyToMax(); // a member's stamina

    Ref<Role> role; // during a hunt

  private:
    void InitPlayerHead();
    bool Own(int portrait); // false when the player had it already
    Portraits OwnHead;
};

} // namespace game
