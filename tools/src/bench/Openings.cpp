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

Rewards SampleRewards() {
    const HunterChestInfo gold{
        .AwardType = ChestAwardType::Currency, .CurrencyID = "gold", .CurrencyCount = 60},
        riflePieces{
            .AwardType = ChestAwardType::WeaponDebris, .WeaponDebrisID = 629901, .WeaponDebrisCount = 4};
    return {gold, riflePieces};
}
HunterWeaponInfo* RifleAt(size_t index) {
    return Rifles().weaponList.at(index).get();
}
WinArgs NoArguments() {
    return {};
}

// The windows that are measured, with arguments that give them typical contents.
const std::pair<WinName, WinArgs (*)()> kWindows[] = {
    {WinName::HunterMainUI, NoArguments},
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
    {WinName::HunterGuideStart, NoArguments},
    {WinName::HunterGuideInBattle, NoArguments},
    {WinName::HunterGuideBattleEnd, NoArguments},
    {WinName::HunterChestUI_Info, [] { return WinArgs{ChestPage{.chest = 120105}}; }},
    {WinName::HunterChestUI_OpenChest,
     [] { return WinArgs{ChestOpening{.slot = 0, .chest = 120101, .rewards = SampleRewards()}}; }},
    {WinName::HunterChestUI_ShowChest, [] { return WinArgs{ShowChestRewardSummary{SampleRewards()}}; }},
    {WinName::HunterTaskUI, NoArguments},
    {WinName::BuyingHunterWeaponsUI, NoArguments},
    {WinName::HunterWeaponCompare, [] { return WinArgs{ComparedRifles{RifleAt(0), RifleAt(1)}}; }},
    {WinName::HunterWeaponLevelUp, [] { return WinArgs{RifleAt(0)}; }},
    {WinName::HunterWeaponGunLevelUp, [] { return WinArgs{RifleUpgrade{.rifle = RifleAt(0)}}; }},
    {WinName::BuyingHunterBulletsUI, NoArguments},
    {WinName::HunterBulletInfoView, [] { return WinArgs{BulletPage{Bullets().currentBullet}}; }},
    {WinName::GiftBagUI, NoArguments},
    {WinName::HunterShop_OkPOP, NoArguments},
    {WinName::HunterShopGetGiftPOP,
     [] {
         return WinArgs{PurchaseThanks{
             PurchaseSystem::Instance().GetPurchaseItems(PurchaseItemType::Gold).at(0), SampleRewards()}};
     }},
    {WinName::HunterShopGiftPush, [] { return WinArgs{6001}; }},
    {WinName::GoToShopGiftPop, NoArguments},
    {WinName::HunterRankUI,
     [] {
         Ranks().HunterRankDataInfos = SampleLeaderboard(10'000);
         return WinArgs{};
     }},
    {WinName::HunterRankBattleEndUI, [] { return WinArgs{PlaceWon{SampleLeaderboard(50)}}; }},
    {WinName::HunterRankSeasonEndPopup, [] { return WinArgs{SampleLeaderboard(50)}; }},
    {WinName::HunterPlayerInfoUI, NoArguments},
    {WinName::ChangeNamePopUI, NoArguments},
    {WinName::ChangeHeadImagePopUI, NoArguments},
    {WinName::HunterBindTipsUI, NoArguments},
    {WinName::GoogleCloudPopUI, [] { return WinArgs{CloudPage{"C1"}}; }},
    {WinName::HunterSetting, NoArguments},
    {WinName::HunterRedeemCodePopUI, NoArguments},
    {WinName::GeneralTipWindowUI,
     [] { return WinArgs{Notice{"A notice of a usual length, with two ways to answer it."}}; }},
    {WinName::DownloadPopUI, NoArguments},
};

double MeasureFrame(NewGame& game, const std::function<void()>& beforeFrame = {}) {
    const auto start = std::chrono::steady_clock::now();
    if (beforeFrame) beforeFrame();
    game.RunFrame();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Returns the time of an idle frame, in milliseconds.
double MeasureIdleFrame(NewGame& game) {
    double fastestTime = MeasureFrame(game);
    for (int i = 0; i < 5; ++i) fastestTime = std::min(fastestTime, MeasureFrame(game));
    return fastestTime;
}

double MeasureOpening(NewGame& game, WinName window, const WinArgs& args, bool isFirstOpening) {
    const int frameCount = isFirstOpening ? 6 : 3; // by then everything is loaded and drawn
    const double initialIdleTime = MeasureIdleFrame(game);
    double duration = MeasureFrame(game, [&] { game.windows.PopupWin(window, OpenFlag::Popup, args); });
    for (int i = 1; i < frameCount; ++i) duration += MeasureFrame(game);
    game.runtime.Run(1);
    // If the window hides the valley, idle frames are faster than before.
    return duration - frameCount * std::min(initialIdleTime, MeasureIdleFrame(game));
}

struct OpeningTimes {
    double firstOpening = 1e9, laterOpening = 1e9;
};

// The best of several runs, each with a game of its own.
const OpeningTimes& OpeningTimesOf(WinName window, WinArgs (*makeArguments)()) {
    static std::map<WinName, OpeningTimes> timesByWindow;
    auto [times, isNew] = timesByWindow.try_emplace(window);
    for (int run = 0; isNew && run < 2; ++run) {
        // The main screen is opened from the tutorial, because it would cost nothing if it were open already.
        NewGame game(270, 135,
                     window == WinName::HunterMainUI ? NewGame::Guide::Ahead : NewGame::Guide::Over);
        game.runtime.Run(2);
        for (int opening = 0; opening < 3; ++opening) {
            double& fastestTime = opening == 0 ? times->second.firstOpening : times->second.laterOpening;
            fastestTime = std::min(fastestTime, MeasureOpening(game, window, makeArguments(), opening == 0));
            game.windows.CloseWinImmediately(window);
            game.windows.Get(window)->Destroy();
            game.runtime.Run(0.1);
            game.RunFrame();
        }
    }
    return times->second;
}

const bool areFiguresRegistered = [] {
    for (const auto& [window, makeArguments] : kWindows) {
        const std::string name = "opening " + ToText(window);
        Figure(name + ", first", 60, [=] { return OpeningTimesOf(window, makeArguments).firstOpening; });
        Figure(name + ", again", 16, [=] { return OpeningTimesOf(window, makeArguments).laterOpening; });
    }
    return true;
}();

} // namespace
