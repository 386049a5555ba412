// Plays a new player's first evening by taps: hunts, chests, tasks, rifle upgrades and the shop. Adds up
// everything that the player gets or pays according to the windows. After each action, the player's file must
// hold exactly these sums.
//
// `tools/evening` continues to the second ground and takes pictures of each step.
#include <algorithm>
#include <cctype>
#include <map>
#include <stdexcept>
#include <string>

#include <fmt/format.h>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/program/Reach.h"
#include "engine/services/Settings.h"
#include "game/core/WinName.h"
#include "game/data/DataFiles.h"
#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/config/WorldTables.h"
#include "game/data/player/ArsenalTables.h"
#include "game/data/player/HuntingTables.h"
#include "tests/hud/GameStage.h"

using namespace game;

namespace {

struct Evening : GameStage {
    using Sums = std::map<std::string, int64_t>; // amounts, by the name that windows show

    LogCapture log;
    Sums balance;       // what the player has, according to the windows
    std::string ground; // of the last hunt
    double secondsAway = 0;
    int pictureCount = 0;

    Evening() {
        const double clockOffset = Time::UnixNow() - Time::realTime;
        Time::SetUnixClock([this, clockOffset] { return clockOffset + Time::realTime + secondsAway; });
        balance = StoredSums();
    }

    // ---- What the player sees and touches ----

    static bool IsVisible(const std::string& node) { return !engine::VisibleObjects(node).empty(); }
    static std::string LabelText(const Ref<SceneObject>& parent, const std::string& label) {
        for (const auto& text : parent->AllBelow<Text>())
            if (text->object->name == label) return text->text;
        return {};
    }
    static std::string LabelText(const std::string& parent, const std::string& label) {
        const auto parents = engine::VisibleObjects(parent);
        return parents.empty() ? "" : LabelText(parents.front(), label);
    }
    static int64_t ParseNumber(const std::string& text) { // "+1,200", "X12", "-5"
        int64_t value = 0;
        for (char character : text)
            if (std::isdigit(static_cast<unsigned char>(character))) value = 10 * value + (character - '0');
        return text.find('-') == std::string::npos ? value : -value;
    }
    static std::string TextBetween(const std::string& text, const std::string& prefix,
                                   const std::string& suffix) {
        const size_t start = text.find(prefix) + prefix.size();
        return text.substr(start, text.find(suffix, start) - start);
    }
    static int64_t NeededPieces(const std::string& progress) {
        return ParseNumber(progress.substr(progress.find('/') + 1));
    }

    [[noreturn]] void FailStuck(const std::string& reason) {
        Picture("stuck");
        throw std::runtime_error(reason + ", in " + ToText(Window()) + "\n" + log.Text());
    }
    void Tap(const std::string& node) {
        TapPoint(node, [&](Vector2& point) { return Reach(node, point); });
    }
    void Tap(const Ref<SceneObject>& node) {
        TapPoint(node->Path(), [&](Vector2& point) { return Reach(*node, point); });
    }
    template <class F>
    void TapPoint(const std::string& nodeName, F findPoint) {
        Vector2 point{0};
        std::string obstacle;
        if (!Until([&] { return (obstacle = findPoint(point)).empty(); }))
            FailStuck(nodeName + ": " + obstacle);
        Play(fmt::format("tap {} {}", point.x, point.y));
        Wait(0.3);
    }
    void AwaitWindow(WinName window) {
        if (!Shows(window, 30)) FailStuck(ToText(window) + " doesn't open");
        Wait(0.5);
    }
    void TakePicture(const std::string& name) { Picture(fmt::format("{:03}-{}", ++pictureCount, name)); }

    // ---- The sums ----

    static std::string Words(const std::string& key) {
        return LanguageController::Instance().GetContent(key);
    }
    static inline const std::string kScore = "score";
    static std::string GoldName() { return Words("hunt_141"); }
    static std::string DiamondsName() { return Words("hunt_142"); }
    static std::string ScoreOn(const std::string& ground) { return "score on " + ground; }

    template <class T>
    static std::vector<std::unique_ptr<T>> RowsOf(Database& file) {
        std::vector<std::unique_ptr<T>> rows;
        file.ReadAll(TypeOf<T>(), [&] { return rows.emplace_back(std::make_unique<T>()).get(); });
        return rows;
    }
    // Reads the sums from the player's file, over a separate connection: data that the game only has in
    // memory doesn't count.
    static Sums StoredSums() {
        Database file(DataFiles::PathOf(DataFiles::kPlayer), Settings::Text("database.password"),
                      Database::Mode::Read);
        Sums sums;
        for (const auto& row : RowsOf<HunterPlayerData>(file)) {
            sums[GoldName()] = row->HunterCurrency;
            sums[DiamondsName()] = row->HunterDiamond;
            sums[kScore] = row->HunterScore;
        }
        for (const auto& row : RowsOf<HunterPlayerChapterData>(file))
            sums[ScoreOn(Words(Row<HuntingGround>(row->ChapterID)->GroundName))] = row->Score;
        for (const auto& row : RowsOf<HunterPlayerWeaponDebrisData>(file))
            sums[Words(Row<WeaponData>(row->DebrisID)->name)] = row->Count;
        for (const auto& row : RowsOf<HunterPlayerBulletData>(file))
            sums[Words(Row<HunterBullet>(row->BulletID)->BulletName)] = row->ReleaseNum;
        return sums;
    }

    // Compares the file with `balance`. Then continues with the file's sums, so that a difference is reported
    // only once, after the action that caused it.
    void CompareWithFile(const std::string& action) {
        Sums storedSums = StoredSums();
        for (const auto& [name, count] : balance) storedSums.try_emplace(name, 0);
        for (const auto& [name, count] : storedSums)
            EXPECT_EQ(count, balance[name]) << name << " in the file, and as it was shown, after: " << action;
        balance = std::move(storedSums);
        EXPECT_EQ(log.Errors(), 0) << action << "\n" << log.Text();
        log.Clear();
    }

    // ---- Actions ----

    void PlayFirstHunt() {
        TakePicture("welcome");
        Tap("HunterGuideStart/StartBtn");
        for (int page = 0; page < 3; ++page) {
            Until([] { return IsVisible("NextBtn"); });
            Wait(0.5);
            TakePicture("how-to-shoot");
            Tap("NextBtn");
        }
        Play("hunt 100");
        Tap("BattleEndPanel/CloseBtn");
        Wait(1);
        TakePicture("first-prey");
        Tap("HunterGuideBattleEnd/EnterBtn");
        GoHome();
        CompareWithFile("the tutorial");
    }

    // Returns to the main screen. Takes a picture of each window that opens on the way, and closes it.
    void GoHome() {
        for (int windowCount = 0; windowCount < 20; ++windowCount) {
            Until([] { return Window() != WinName::None && !UIController::Instance().IsFreezeUI(); });
            Wait(1); // another window may open over it
            using enum WinName;
            switch (Window()) {
            case HunterShopGiftPush:
                TakePicture("pushed");
                Tap("HunterShopGiftPush/CloseBtn");
                break;
            case HunterMainUI:
                Until([] { return !IsVisible("chestFlyMask") && !IsVisible("UnLockEffectMask"); });
                Wait(2); // an offer may open after the animation of a new ground
                if (Window() == HunterMainUI && !UIController::Instance().IsFreezeUI()) return;
                break;
            case HunterChestUI_OpenChest: UnpackChest(); break;
            case GeneralTipWindowUI: ReadNote(); break;
            case HunterRankBattleEndUI:
                TakePicture("place");
                Tap(IsVisible("NewTierBtn") ? "NewTierBtn" : "HunterRankBattleEndUI/CloseBtn");
                break;
            case HunterRankSeasonEndPopup:
                TakePicture("tier");
                Tap("HunterRankSeasonEndPopup/CloseBtn");
                break;
            default: TakePicture("back"); Play("key back");
            }
        }
        FailStuck("the main screen doesn't open");
    }

    // Reads a note and closes it. When the tasks of a new ground replace the old tasks, the note lists the
    // rewards that were paid for the old ones.
    void ReadNote() {
        TakePicture("note");
        const std::string note = LabelText("GeneralTipWindowUI", "contentValue") + "\n";
        if (note.starts_with(Words("task_paid")))
            for (const std::string& currency : {GoldName(), DiamondsName()})
                if (note.find(currency + " +") != std::string::npos)
                    balance[currency] += ParseNumber(TextBetween(note, currency + " +", "\n"));
        Tap("OKButton");
    }

    // Returns whether the player won.
    bool PlayHunt(int skill) {
        const int64_t fee = ParseNumber(LabelText("HunterMainUI", "StartBtnCost"));
        const std::string bullet = LabelText("HunterMainUI", "BulletName");
        const bool hasSpecialBullets = ParseNumber(LabelText("HunterMainUI", "BulletNum")) > 0;
        TakePicture("main");
        Tap("UI/StartBtn");
        Play("hunt " + std::to_string(skill));
        Tap("BattleEndPanel/CloseBtn");
        Until([] { return IsVisible("GmaeFinalPanel/CloseClick"); });
        Wait(0.5);
        TakePicture("settled");
        const int64_t score = ParseNumber(LabelText("GmaeFinalPanel", "PlayerAddScoer"));
        balance[GoldName()] += ParseNumber(LabelText("GmaeFinalPanel", "PlayerAddMoney")) - fee;
        balance[kScore] += score;
        ground = TextBetween(LabelText("GmaeFinalPanel", "CurChapterName"), "<size=60>", "</size>");
        balance[ScoreOn(ground)] += score;
        if (hasSpecialBullets) --balance[bullet];
        Tap("GmaeFinalPanel/CloseClick");
        GoHome();
        CompareWithFile("a hunt");
        return score > 0;
    }

    void UnpackChest() {
        Tap("tapOpen");
        TakePicture("chest");
        Tap("skipButton");
        AwaitWindow(WinName::HunterChestUI_ShowChest);
        Wait(3); // the rewards appear one after another
        TakePicture("chest-summary");
        for (const auto& row : engine::VisibleObjects("HunterRewardSummaryCell"))
            balance[LabelText(row, "Name")] += ParseNumber(LabelText(row, "number"));
        Tap("HunterChestUI_ShowChest/CloseBtn");
    }

    void OpenChests() {
        while (IsVisible("TimeToOpenChest")) {
            Tap("TimeToOpenChest");
            AwaitWindow(WinName::HunterChestUI_OpenChest);
            GoHome();
            CompareWithFile("a chest");
        }
        const bool areSlotsFull = !IsVisible("chestSlots[3]/Empty");
        if (IsVisible("OpeningChest") && areSlotsFull) { // nothing left to do until a chest is ready
            while (!IsVisible("TimeToOpenChest")) {
                secondsAway += 3600;
                Wait(1);
            }
            GoHome(); // new windows may have opened at midnight
            return OpenChests();
        }
        if (IsVisible("OpeningChest") || !IsVisible("Chest")) return;
        Tap("Chest");
        AwaitWindow(WinName::HunterChestUI_Info);
        TakePicture("chest-info");
        Tap("closeButton_lv");
        GoHome();
        if (IsVisible("ChestGuide")) OpenChestAtOnce(); // the tutorial asks for it with the first chest
    }
    void OpenChestAtOnce() {
        Tap("OpeningChest");
        AwaitWindow(WinName::HunterChestUI_Info);
        TakePicture("chest-opening");
        const int64_t price = ParseNumber(LabelText("openButton_cheng", "diamond_num"));
        if (price > balance[DiamondsName()]) return Tap("HunterChestUI_Info/Window/Close");
        balance[DiamondsName()] -= price;
        Tap("openButton_cheng");
        AwaitWindow(WinName::HunterChestUI_OpenChest);
        GoHome();
        CompareWithFile("a chest opened at once");
    }

    void CollectTasks() {
        if (!IsVisible("Tasks/RedDotTips[1]/redPoint")) return;
        Tap("UI/Tasks");
        AwaitWindow(WinName::HunterTaskUI);
        TakePicture("tasks");
        for (const char* tab : {"Tabs[0]", "Tabs[1]", "Tabs[2]"}) {
            Tap(tab);
            while (IsVisible("GetAwardBtn")) {
                const Ref button = engine::VisibleObjects("GetAwardBtn").front(),
                          task(button->Parent()->Parent());
                balance[task->Child("GoldIcon")->ActiveSelf() ? GoldName() : DiamondsName()] +=
                    ParseNumber(LabelText(task, "Award"));
                Tap(button);
                Wait(1);
            }
        }
        Tap("HunterTaskUI/Head/Close");
        GoHome();
        CompareWithFile("tasks");
    }

    // ---- Rifles and bullets ----

    // Unlocks and upgrades the rifles that the list marks as ready, and equips one that is better than the
    // current.
    void ImproveRifles() {
        if (!IsVisible("Rifle/RedDotTips[2]/redPoint")) return;
        Tap("WeaponBuyBtn");
        AwaitWindow(WinName::BuyingHunterWeaponsUI);
        Wait(1);
        TakePicture("rifles");
        for (const char* markName : {"Tag/ClickUnlock", "Tag/LevelUp"})
            for (const auto& readyMark : engine::VisibleObjects(markName)) {
                const Ref button = readyMark->Parent()->Parent()->Child("ClickBtn");
                // It may be scrolled out of view.
                if (Vector2 point; !Reach(*button, point).empty()) continue;
                Tap(button);
                Until([] { return Window() != WinName::BuyingHunterWeaponsUI; });
                AwaitWindow(Window());
                TakePicture("rifle");
                if (IsVisible("OtherUnlockBtn")) {
                    balance[LabelText("cardOther", "Name")] -=
                        NeededPieces(LabelText("cardOther", "LevelSliderNum"));
                    TapAndCloseLevelUp("OtherUnlockBtn");
                }
                while (UpgradeRifle("card", "LevelUpBtn", "Cost")) {
                }
                while (UpgradeRifle("cardOther", "LevelUpBtnOther", "CostOther")) {
                }
                const bool isOtherBetter =
                    ParseNumber(LabelText("cardOther", "Power")) > ParseNumber(LabelText("card", "Power"));
                Tap(isOtherBetter && IsVisible("EqiupOtherBtn") ? "EqiupOtherBtn" : "TitleBar/Close");
                AwaitWindow(WinName::BuyingHunterWeaponsUI);
                Wait(0.5);
            }
        Tap("TitleBar/Close");
        GoHome();
        CompareWithFile("better rifles");
    }
    bool UpgradeRifle(const std::string& card, const std::string& button, const std::string& priceLabel) {
        const int64_t cost = ParseNumber(LabelText(button, priceLabel));
        if (!IsVisible(button) || cost > balance[GoldName()]) return false;
        balance[GoldName()] -= cost;
        balance[LabelText(card, "Name")] -= NeededPieces(LabelText(card, "LevelSliderNum"));
        TapAndCloseLevelUp(button);
        return true;
    }
    void TapAndCloseLevelUp(const std::string& button) {
        const WinName rifleWindow = Window();
        Tap(button);
        AwaitWindow(WinName::HunterWeaponGunLevelUp);
        Wait(3);
        TakePicture("better-rifle");
        Tap("HunterWeaponGunLevelUp/CloseBtn");
        AwaitWindow(rifleWindow);
    }

    // Equips the first special bullets in the list, unless the equipped ones are special already.
    void LoadBullets() {
        if (ParseNumber(LabelText("HunterMainUI", "BulletNum")) > 0) return;
        Tap("BulletBuyBtn");
        AwaitWindow(WinName::BuyingHunterBulletsUI);
        TakePicture("bullets");
        for (const auto& bulletCell : engine::VisibleObjects("HunterWeaponCell"))
            if (ParseNumber(LabelText(bulletCell, "ReleaseCount")) > 0) {
                Tap(bulletCell->Child("ClickBtn"));
                AwaitWindow(WinName::HunterBulletInfoView);
                TakePicture("bullet");
                Tap("EquipBtn");
                AwaitWindow(WinName::BuyingHunterBulletsUI);
                break;
            }
        Tap("TitleBar/Close");
        GoHome();
    }

    // ---- The shop ----

    // Takes each offer on these tabs once, as far as the diamonds reach.
    void TakeOffers(std::initializer_list<const char*> tabs) {
        Tap("UI/Shop");
        Until([] { return Window() != WinName::HunterMainUI; });
        AwaitWindow(Window());
        for (const std::string tab : tabs) {
            Tap("TabContent/" + tab);
            std::vector<Ref<SceneObject>> buttons;
            for (const char* buttonName : {"freeBtn", "videoBtn", "diamondBtn", "buyButton"})
                std::ranges::copy(engine::VisibleObjects(buttonName), std::back_inserter(buttons));
            for (const auto& button : buttons)
                if (Vector2 point; button->ActiveInScene() && Reach(*button, point).empty())
                    TakeOffer(button);
        }
        Tap("TitleBar/Close");
        GoHome();
    }
    void TakeOffer(const Ref<SceneObject>& button) {
        const Ref card(button->Parent()->Parent());
        const std::string currency =
            card->Path().find("Coins") == std::string::npos ? DiamondsName() : GoldName();
        const int64_t promisedAmount = ParseNumber(LabelText(card, "countText")),
                      price = ParseNumber(LabelText(button, "diamondBtnText"));
        if (price > balance[DiamondsName()]) return;
        balance[DiamondsName()] -= price;
        const WinName shopWindow = Window();
        TakePicture("offer");
        Tap(button);
        Wait(1);
        if (IsVisible("HunterShop_OkPOP")) {
            TakePicture("buy");
            Tap("HunterShop_OkPOP/Panel/buyButton");
        }
        if (IsVisible("DeskPanel/Window/OK")) {
            TakePicture("test-purchase");
            Tap("DeskPanel/Window/OK");
        }
        Until([] { return !IsVisible("DeskPanel"); });
        Wait(1);
        if (Window() == WinName::HunterChestUI_OpenChest) {
            UnpackChest();
        } else if (Window() == WinName::HunterShopGetGiftPOP) {
            TakePicture("received");
            balance[currency] += ParseNumber(LabelText("HunterShopGetGiftPOP", "rewardText"));
            Tap("HunterShopGetGiftPOP/CloseBtn");
        } else {
            balance[currency] += promisedAmount;
        }
        AwaitWindow(shopWindow);
        CompareWithFile("the shop's " + card->Path());
    }

    // Does everything that can be done between two hunts.
    void PrepareNextHunt() {
        OpenChests();
        CollectTasks();
        ImproveRifles();
        LoadBullets();
    }
};

TEST_F(Evening, TheFileHoldsTheSumsThatWereShown) {
    constexpr int kMasterSkill = 100, kBlindSkill = 0;
    PlayFirstHunt();
    while (!PlayHunt(kMasterSkill)) {
    }
    PrepareNextHunt();
    while (PlayHunt(kBlindSkill)) {
    }
    TakeOffers({"Tab1", "Tab2"});
    PrepareNextHunt();
    if (!std::getenv("HUNT_EVENING")) return;

    const std::string firstGround = ground;
    int huntCount = 2;
    double nextGroundTime = 0; // when the first hunt on the next ground began
    for (; ground == firstGround && huntCount < 60; ++huntCount) {
        nextGroundTime = Time::realTime;
        PlayHunt(huntCount % 5 * 25); // with changing skill
        PrepareNextHunt();
    }
    EXPECT_NE(ground, firstGround) << "the second ground stays closed";
    TakeOffers({"Tab1", "Tab2", "Tab3", "Tab0", "Tab0", "Tab0"}); // the next pack appears once one is bought
    PrepareNextHunt();
    PlayHunt(kMasterSkill);
    std::printf("%d hunts to %s, %.0f minutes\n", huntCount, ground.c_str(), nextGroundTime / 60);
}

} // namespace
