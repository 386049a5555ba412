// Measures how long each window takes to open: for the first time in a run, and again with its template
// loaded.
//
// The result is the time that its frames take beyond idle ones, until everything is loaded and drawn. Files
// are read on the main thread here, so that their time is included.
#include <algorithm>
#include <chrono>
#include <map>

#include "game/account/cloud/GoogleCloudSave.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/TestLevelData.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/RiflePages.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/chests/HunterChestInfo.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/progression/shop/ShopPages.h"
#include "game/ui/notices/GeneralTipWindowUI.h"
#include "tools/src/bench/Figure.h"
#include "tools/src/bench/Hunters.h"
#include "tools/src/bench/NewGame.h"

using namespace game;

namespace {

using Rewards = std::vector<HunterChestInfo>;

Rewards AChest() {
    const HunterChestInfo gold{
        .AwardType = ChestAwardType::Currency, .CurrencyID = "gold", .CurrencyCount = 60},
        rifle{.AwardType = ChestAwardType::WeaponDebris, .WeaponDebrisID = 629901, .WeaponDebrisCount = 4};
    return {gold, rifle};
}
HunterWeaponInfo* Rifle(size_t place) {
    return Rifles().weaponList.at(place).get();
}
WinArgs Nothing() {
    return {};
}

// The windows that are measured, with arguments that give them typical contents.
const std::pair<WinName, WinArgs (*)()> kWindows[] = {
    {WinName::HunterMainUI, Nothing},
    {WinName::HudUI,
     [] {
         UIController::Instance().Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
         return WinArgs{};
     }},
    {WinName::HudUI_Hunt_GameStartPanel, [] { return WinArgs{RivalSearch{Row<HuntingGround>(1)}}; }},
    {WinName::HuntUI_GameTipsPanel,
     [] {
         Hunt().InitHuntingGround(Row<HuntingGround>(1));
         return WinArgs{};
     }},
    {WinName::HunterGuideStart, Nothing},
    {WinName::HunterGuideInBattle, Nothing},
    {WinName::HunterGuideBattleEnd, Nothing},
    {WinName::HunterChestUI_Info, [] { return WinArgs{ChestPage{.chest = 120105}}; }},
    {WinName::HunterChestUI_OpenChest,
     [] { return WinArgs{ChestOpening{.slot = 0, .chest = 120101, .rewards = AChest()}}; }},
    {WinName::HunterChestUI_ShowChest, [] { return WinArgs{ShowChestRewardSummary{AChest()}}; }},
    {WinName::HunterTaskUI, Nothing},
    {WinName::BuyingHunterWeaponsUI, Nothing},
    {WinName::HunterWeaponCompare, [] { return WinArgs{ComparedRifles{Rifle(0), Rifle(1)}}; }},
    {WinName::HunterWeaponLevelUp, [] { return WinArgs{Rifle(0)}; }},
    {WinName::HunterWeaponGunLevelUp, [] { return WinArgs{RifleUpgrade{.rifle = Rifle(0)}}; }},
    {WinName::BuyingHunterBulletsUI, Nothing},
    {WinName::HunterBulletInfoView, [] { return WinArgs{BulletPage{Bullets().currentBullet}}; }},
    {WinName::GiftBagUI, Nothing},
    {WinName::HunterShop_OkPOP, Nothing},
    {WinName::HunterShopGetGiftPOP,
     [] {
         return WinArgs{PurchaseThanks{
             PurchaseSystem::Instance().GetPurchaseItems(PurchaseItemType::Gold).at(0), AChest()}};
     }},
    {WinName::HunterShopGiftPush, [] { return WinArgs{6001}; }},
    {WinName::GoToShopGiftPop, Nothing},
    {WinName::HunterRankUI,
     [] {
         Ranks().HunterRankDataInfos = Hunters(10'000);
         return WinArgs{};
     }},
    {WinName::HunterRankBattleEndUI, [] { return WinArgs{PlaceWon{Hunters(50)}}; }},
    {WinName::HunterRankSeasonEndPopup, [] { return WinArgs{Hunters(50)}; }},
    {WinName::HunterPlayerInfoUI, Nothing},
    {WinName::ChangeNamePopUI, Nothing},
    {WinName::ChangeHeadImagePopUI, Nothing},
    {WinName::HunterBindTipsUI, Nothing},
    {WinName::GoogleCloudPopUI, [] { return WinArgs{CloudPage{"C1"}}; }},
    {WinName::HunterSetting, Nothing},
    {WinName::HunterRedeemCodePopUI, Nothing},
    {WinName::GeneralTipWindowUI,
     [] { return WinArgs{Notice{"A notice of a usual length, with two ways to answer it."}}; }},
    {WinName::DownloadPopUI, Nothing},
};

double Frame(NewGame& game, const std::function<void()>& before = {}) {
    const auto begin = std::chrono::steady_clock::now();
    if (before) before();
    game.Frame();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

// Returns the time of an idle frame, in milliseconds.
double IdleFrame(NewGame& game) {
    double least = Frame(game);
    for (int i = 0; i < 5; ++i) least = std::min(least, Frame(game));
    return least;
}

double Open(NewGame& game, WinName window, const WinArgs& args, bool isFirst) {
    const int frames = isFirst ? 6 : 3; // by then everything is loaded and drawn
    const double before = IdleFrame(game);
    double took = Frame(game, [&] { game.windows.PopupWin(window, OpenFlag::Popup, args); });
    for (int i = 1; i < frames; ++i) took += Frame(game);
    game.runtime.Run(1);
    // If the window hides the valley, idle frames are faster than before.
    return took - frames * std::min(before, IdleFrame(game));
}

struct Times {
    double first = 1e9, again = 1e9;
};

// The best of several runs, each with a game of its own.
const Times& TimesOf(WinName window, WinArgs (*args)()) {
    static std::map<WinName, Times> known;
    auto [times, isNew] = known.try_emplace(window);
    for (int run = 0; isNew && run < 2; ++run) {
        // The main screen is opened from the tutorial, because it would cost nothing if it were open already.
        NewGame game(270, 135,
                     window == WinName::HunterMainUI ? NewGame::Guide::Ahead : NewGame::Guide::Over);
        game.runtime.Run(2);
        for (int opening = 0; opening < 3; ++opening) {
            double& best = opening == 0 ? times->second.first : times->second.again;
            best = std::min(best, Open(game, window, args(), opening == 0));
            game.windows.CloseWinImmediately(window);
            game.windows.Get(window)->Destroy();
            game.runtime.Run(0.1);
            game.Frame();
        }
    }
    return times->second;
}

const bool listed = [] {
    for (const auto& [window, args] : kWindows) {
        const std::string name = "opening " + ToText(window);
        Figure(name + ", first", 60, [=] { return TimesOf(window, args).first; });
        Figure(name + ", again", 16, [=] { return TimesOf(window, args).again; });
    }
    return true;
}();

} // namespace
