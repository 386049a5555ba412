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
    double slept = 0;   // seconds that the player was away
    int pictures = 0;   // taken so far

    Evening() {
        const double start = Time::UnixNow() - Time::realTime;
        Time::SetUnixClock([this, start] { return start + Time::realTime + slept; });
        balance = InFile();
    }

    // ---- What the player sees and touches ----

    static bool Sees(const std::string& node) { return !engine::VisibleObjects(node).empty(); }
    static std::string Read(const Ref<SceneObject>& part, const std::string& label) {
        for (const auto& text : part->AllBelow<Text>())
            if (text->object->name == label) return text->text;
        return {};
    }
    static std::string Read(const std::string& part, const std::string& label) {
        const auto parts = engine::VisibleObjects(part);
        return parts.empty() ? "" : Read(parts.front(), label);
    }
    static int64_t Number(const std::string& text) { // "+1,200", "X12", "-5"
        int64_t value = 0;
        for (char each : text)
            if (std::isdigit(static_cast<unsigned char>(each))) value = 10 * value + (each - '0');
        return text.find('-') == std::string::npos ? value : -value;
    }
    static std::string Between(const std::string& text, const std::string& before, const std::string& after) {
        const size_t from = text.find(before) + before.size();
        return text.substr(from, text.find(after, from) - from);
    }
    static int64_t Needed(const std::string& pieces) { return Number(pieces.substr(pieces.find('/') + 1)); }

    [[noreturn]] void Stuck(const std::string& why) {
        Picture("stuck");
        throw std::runtime_error(why + ", in " + ToText(Window()) + "\n" + log.Text());
    }
    void Tap(const std::string& node) {
        TapWhere(node, [&](Vector2& point) { return Reach(node, point); });
    }
    void Tap(const Ref<SceneObject>& node) {
        TapWhere(node->Path(), [&](Vector2& point) { return Reach(*node, point); });
    }
    template <class F>
    void TapWhere(const std::string& what, F reach) {
        Vector2 point{0};
        std::string hindrance;
        if (!Until([&] { return (hindrance = reach(point)).empty(); })) Stuck(what + ": " + hindrance);
        Play(fmt::format("tap {} {}", point.x, point.y));
        Wait(0.3);
    }
    void Await(WinName window) {
        if (!Shows(window, 30)) Stuck(ToText(window) + " doesn't open");
        Wait(0.5);
    }
    void TakePicture(const std::string& what) { Picture(fmt::format("{:03}-{}", ++pictures, what)); }

    // ---- The sums ----

    static std::string Words(const std::string& key) {
        return LanguageController::Instance().GetContent(key);
    }
    static inline const std::string kScore = "score";
    static std::string Gold() { return Words("hunt_141"); }
    static std::string Diamonds() { return Words("hunt_142"); }
    static std::string ScoreOn(const std::string& ground) { return "score on " + ground; }

    template <class T>
    static std::vector<std::unique_ptr<T>> RowsOf(Database& file) {
        std::vector<std::unique_ptr<T>> rows;
        file.ReadAll(TypeOf<T>(), [&] { return rows.emplace_back(std::make_unique<T>()).get(); });
        return rows;
    }
    // Reads the sums from the player's file, over a separate connection: data that the game only has in
    // memory doesn't count.
    static Sums InFile() {
        Database file(DataFiles::PathOf(DataFiles::kPlayer), Settings::Text("database.password"),
                      Database::Mode::Read);
        Sums sums;
        for (const auto& row : RowsOf<HunterPlayerData>(file)) {
            sums[Gold()] = row->HunterCurrency;
            sums[Diamonds()] = row->HunterDiamond;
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
    void Compare(const std::string& action) {
        Sums stored = InFile();
        for (const auto& [what, count] : balance) stored.try_emplace(what, 0);
        for (const auto& [what, count] : stored)
            EXPECT_EQ(count, balance[what]) << what << " in the file, and as it was shown, after: " << action;
        balance = std::move(stored);
        EXPECT_EQ(log.Errors(), 0) << action << "\n" << log.Text();
        log.Clear();
    }

    // ---- Actions ----

    void FirstHunt() {
        TakePicture("welcome");
        Tap("HunterGuideStart/StartBtn");
        for (int page = 0; page < 3; ++page) {
            Until([] { return Sees("NextBtn"); });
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
        Compare("the tutorial");
    }

    // Returns to the main screen. Takes a picture of each window that opens on the way, and closes it.
    void GoHome() {
        for (int windows = 0; windows < 20; ++windows) {
            Until([] { return Window() != WinName::None && !UIController::Instance().IsFreezeUI(); });
            Wait(1); // another window may open over it
            using enum WinName;
            switch (Window()) {
            case HunterShopGiftPush:
                TakePicture("pushed");
                Tap("HunterShopGiftPush/CloseBtn");
                break;
            case HunterMainUI:
                Until([] { return !Sees("chestFlyMask") && !Sees("UnLockEffectMask"); });
                Wait(2); // an offer may open after the animation of a new ground
                if (Window() == HunterMainUI && !UIController::Instance().IsFreezeUI()) return;
                break;
            case HunterChestUI_OpenChest: Unpack(); break;
            case GeneralTipWindowUI: ReadNote(); break;
            case HunterRankBattleEndUI:
                TakePicture("place");
                Tap(Sees("NewTierBtn") ? "NewTierBtn" : "HunterRankBattleEndUI/CloseBtn");
                break;
            case HunterRankSeasonEndPopup:
                TakePicture("tier");
                Tap("HunterRankSeasonEndPopup/CloseBtn");
                break;
            default: TakePicture("back"); Play("key back");
            }
        }
        Stuck("the main screen doesn't open");
    }

    // Reads a note and closes it. When the tasks of a new ground replace the old tasks, the note lists the
    // rewards that were paid for the old ones.
    void ReadNote() {
        TakePicture("note");
        const std::string note = Read("GeneralTipWindowUI", "contentValue") + "\n";
        if (note.starts_with(Words("task_paid")))
            for (const std::string& what : {Gold(), Diamonds()})
                if (note.find(what + " +") != std::string::npos)
                    balance[what] += Number(Between(note, what + " +", "\n"));
        Tap("OKButton");
    }

    // Returns whether the player won.
    bool Hunt(int skill) {
        const int64_t fee = Number(Read("HunterMainUI", "StartBtnCost"));
        const std::string bullet = Read("HunterMainUI", "BulletName");
        const bool isCounted = Number(Read("HunterMainUI", "BulletNum")) > 0;
        TakePicture("main");
        Tap("UI/StartBtn");
        Play("hunt " + std::to_string(skill));
        Tap("BattleEndPanel/CloseBtn");
        Until([] { return Sees("GmaeFinalPanel/CloseClick"); });
        Wait(0.5);
        TakePicture("settled");
        const int64_t score = Number(Read("GmaeFinalPanel", "PlayerAddScoer"));
        balance[Gold()] += Number(Read("GmaeFinalPanel", "PlayerAddMoney")) - fee;
        balance[kScore] += score;
        ground = Between(Read("GmaeFinalPanel", "CurChapterName"), "<size=60>", "</size>");
        balance[ScoreOn(ground)] += score;
        if (isCounted) --balance[bullet];
        Tap("GmaeFinalPanel/CloseClick");
        GoHome();
        Compare("a hunt");
        return score > 0;
    }

    void Unpack() {
        Tap("tapOpen");
        TakePicture("chest");
        Tap("skipButton");
        Await(WinName::HunterChestUI_ShowChest);
        Wait(3); // the rewards appear one after another
        TakePicture("chest-summary");
        for (const auto& row : engine::VisibleObjects("HunterRewardSummaryCell"))
            balance[Read(row, "Name")] += Number(Read(row, "number"));
        Tap("HunterChestUI_ShowChest/CloseBtn");
    }

    void OpenChests() {
        while (Sees("TimeToOpenChest")) {
            Tap("TimeToOpenChest");
            Await(WinName::HunterChestUI_OpenChest);
            GoHome();
            Compare("a chest");
        }
        const bool isFull = !Sees("chestSlots[3]/Empty");
        if (Sees("OpeningChest") && isFull) { // nothing left to do until a chest is ready
            while (!Sees("TimeToOpenChest")) {
                slept += 3600;
                Wait(1);
            }
            GoHome(); // new windows may have opened at midnight
            return OpenChests();
        }
        if (Sees("OpeningChest") || !Sees("Chest")) return;
        Tap("Chest");
        Await(WinName::HunterChestUI_Info);
        TakePicture("chest-info");
        Tap("closeButton_lv");
        GoHome();
        if (Sees("ChestGuide")) OpenAtOnce(); // the tutorial asks for it with the first chest
    }
    void OpenAtOnce() {
        Tap("OpeningChest");
        Await(WinName::HunterChestUI_Info);
        TakePicture("chest-opening");
        const int64_t price = Number(Read("openButton_cheng", "diamond_num"));
        if (price > balance[Diamonds()]) return Tap("HunterChestUI_Info/Window/Close");
        balance[Diamonds()] -= price;
        Tap("openButton_cheng");
        Await(WinName::HunterChestUI_OpenChest);
        GoHome();
        Compare("a chest opened at once");
    }

    void CollectTasks() {
        if (!Sees("Tasks/RedDotTips[1]/redPoint")) return;
        Tap("UI/Tasks");
        Await(WinName::HunterTaskUI);
        TakePicture("tasks");
        for (const char* tab : {"Tabs[0]", "Tabs[1]", "Tabs[2]"}) {
            Tap(tab);
            while (Sees("GetAwardBtn")) {
                const Ref button = engine::VisibleObjects("GetAwardBtn").front(),
                          task(button->Parent()->Parent());
                balance[task->Child("GoldIcon")->ActiveSelf() ? Gold() : Diamonds()] +=
                    Number(Read(task, "Award"));
                Tap(button);
                Wait(1);
            }
        }
        Tap("HunterTaskUI/Head/Close");
        GoHome();
        Compare("tasks");
    }

    // ---- Rifles and bullets ----

    // Unlocks and upgrades the rifles that the list marks as ready, and equips one that is better than the
    // current.
    void ImproveRifles() {
        if (!Sees("Rifle/RedDotTips[2]/redPoint")) return;
        Tap("WeaponBuyBtn");
        Await(WinName::BuyingHunterWeaponsUI);
        Wait(1);
        TakePicture("rifles");
        for (const char* mark : {"Tag/ClickUnlock", "Tag/LevelUp"})
            for (const auto& ready : engine::VisibleObjects(mark)) {
                const Ref button = ready->Parent()->Parent()->Child("ClickBtn");
                // It may be scrolled out of view.
                if (Vector2 at; !Reach(*button, at).empty()) continue;
                Tap(button);
                Until([] { return Window() != WinName::BuyingHunterWeaponsUI; });
                Await(Window());
                TakePicture("rifle");
                if (Sees("OtherUnlockBtn")) {
                    balance[Read("cardOther", "Name")] -= Needed(Read("cardOther", "LevelSliderNum"));
                    TapForRifle("OtherUnlockBtn");
                }
                while (Raise("card", "LevelUpBtn", "Cost")) {
                }
                while (Raise("cardOther", "LevelUpBtnOther", "CostOther")) {
                }
                const bool isBetter = Number(Read("cardOther", "Power")) > Number(Read("card", "Power"));
                Tap(isBetter && Sees("EqiupOtherBtn") ? "EqiupOtherBtn" : "TitleBar/Close");
                Await(WinName::BuyingHunterWeaponsUI);
                Wait(0.5);
            }
        Tap("TitleBar/Close");
        GoHome();
        Compare("better rifles");
    }
    bool Raise(const std::string& card, const std::string& button, const std::string& price) {
        const int64_t cost = Number(Read(button, price));
        if (!Sees(button) || cost > balance[Gold()]) return false;
        balance[Gold()] -= cost;
        balance[Read(card, "Name")] -= Needed(Read(card, "LevelSliderNum"));
        TapForRifle(button);
        return true;
    }
    void TapForRifle(const std::string& button) {
        const WinName window = Window();
        Tap(button);
        Await(WinName::HunterWeaponGunLevelUp);
        Wait(3);
        TakePicture("better-rifle");
        Tap("HunterWeaponGunLevelUp/CloseBtn");
        Await(window);
    }

    // Equips the first special bullets in the list, unless the equipped ones are special already.
    void LoadBullets() {
        if (Number(Read("HunterMainUI", "BulletNum")) > 0) return;
        Tap("BulletBuyBtn");
        Await(WinName::BuyingHunterBulletsUI);
        TakePicture("bullets");
        for (const auto& kind : engine::VisibleObjects("HunterWeaponCell"))
            if (Number(Read(kind, "ReleaseCount")) > 0) {
                Tap(kind->Child("ClickBtn"));
                Await(WinName::HunterBulletInfoView);
                TakePicture("bullet");
                Tap("EquipBtn");
                Await(WinName::BuyingHunterBulletsUI);
                break;
            }
        Tap("TitleBar/Close");
        GoHome();
    }

    // ---- The shop ----

    // Takes each offer on these tabs once, as far as the diamonds reach.
    void Shop(std::initializer_list<const char*> tabs) {
        Tap("UI/Shop");
        Until([] { return Window() != WinName::HunterMainUI; });
        Await(Window());
        for (const std::string tab : tabs) {
            Tap("TabContent/" + tab);
            std::vector<Ref<SceneObject>> ways;
            for (const char* way : {"freeBtn", "videoBtn", "diamondBtn", "buyButton"})
                std::ranges::copy(engine::VisibleObjects(way), std::back_inserter(ways));
            for (const auto& way : ways)
                if (Vector2 point; way->ActiveInScene() && Reach(*way, point).empty()) Take(way);
        }
        Tap("TitleBar/Close");
        GoHome();
    }
    void Take(const Ref<SceneObject>& way) {
        const Ref card(way->Parent()->Parent());
        const std::string money = card->Path().find("Coins") == std::string::npos ? Diamonds() : Gold();
        const int64_t promised = Number(Read(card, "countText")), price = Number(Read(way, "diamondBtnText"));
        if (price > balance[Diamonds()]) return;
        balance[Diamonds()] -= price;
        const WinName shop = Window();
        TakePicture("offer");
        Tap(way);
        Wait(1);
        if (Sees("HunterShop_OkPOP")) {
            TakePicture("buy");
            Tap("HunterShop_OkPOP/Panel/buyButton");
        }
        if (Sees("DeskPanel/Window/OK")) {
            TakePicture("test-purchase");
            Tap("DeskPanel/Window/OK");
        }
        Until([] { return !Sees("DeskPanel"); });
        Wait(1);
        if (Window() == WinName::HunterChestUI_OpenChest) {
            Unpack();
        } else if (Window() == WinName::HunterShopGetGiftPOP) {
            TakePicture("received");
            balance[money] += Number(Read("HunterShopGetGiftPOP", "rewardText"));
            Tap("HunterShopGetGiftPOP/CloseBtn");
        } else {
            balance[money] += promised;
        }
        Await(shop);
        Compare("the shop's " + card->Path());
    }

    // Does everything that can be done between two hunts.
    void Tidy() {
        OpenChests();
        CollectTasks();
        ImproveRifles();
        LoadBullets();
    }
};

TEST_F(Evening, TheFileHoldsTheSumsThatWereShown) {
    constexpr int kMaster = 100, kBlind = 0;
    FirstHunt();
    while (!Hunt(kMaster)) {
    }
    Tidy();
    while (Hunt(kBlind)) {
    }
    Shop({"Tab1", "Tab2"});
    Tidy();
    if (!std::getenv("HUNT_EVENING")) return;

    const std::string first = ground;
    int hunts = 2;
    double reached = 0; // when the first hunt on the next ground began
    for (; ground == first && hunts < 60; ++hunts) {
        reached = Time::realTime;
        Hunt(hunts % 5 * 25); // with changing skill
        Tidy();
    }
    EXPECT_NE(ground, first) << "the second ground stays closed";
    Shop({"Tab1", "Tab2", "Tab3", "Tab0", "Tab0", "Tab0"}); // the next pack appears once one is bought
    Tidy();
    Hunt(kMaster);
    std::printf("%d hunts to %s, %.0f minutes\n", hunts, ground.c_str(), reached / 60);
}

} // namespace
