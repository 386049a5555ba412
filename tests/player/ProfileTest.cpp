#include <regex>

#include "engine/base/Random.h"
#include "engine/render/Environment.h"
#include "engine/services/Preferences.h"
#include "engine/ui/painting/SpriteAtlas.h"
#include "game/core/SkillName.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/PlayerEvents.h"
#include "game/time/Clock.h"
#include "tests/player/PlayerTest.h"

using namespace game;

namespace {

struct ProfileTest : PlayerTest {};

TEST_F(ProfileTest, NewPlayerGetsANameAndAnIdOnce) {
    std::string name = Player::player->nickName, id = Player::player->UID;
    EXPECT_TRUE(std::regex_match(name, std::regex("Hunter_[0-8]{8}"))) << name;
    EXPECT_TRUE(std::regex_match(id, std::regex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"))) << id;
    EXPECT_FALSE(Player::player->GetAllHeadImage().empty()) << "free portraits";
    Start();
    EXPECT_EQ(Player::player->nickName, name);
    EXPECT_EQ(Player::player->UID, id);

    Random::Seed(1);
    Player::player->UpdateUID();
    id = Player::player->UID;
    Random::Seed(1);
    Player::player->UpdateUID();
    EXPECT_NE(Player::player->UID, id) << "two players whose game draws the same numbers";
}

TEST_F(ProfileTest, ANameMayHoldAnything) {
    EventCounter renameCount(ConstKey::Event_ChangeName);
    // "Player" is also the default name, which the first start replaces.
    for (const char* name : {"O'Hara\"; DROP TABLE PlayerData; --", "Player"}) {
        Player::player->ChangeName(name, false);
        Start();
        EXPECT_EQ(Player::player->nickName, name);
    }
    EXPECT_EQ(renameCount, 1) << "only the first run has this listener";
}

TEST_F(ProfileTest, AKilledFirstStartDoesNotEndTheNewcomersPeriod) {
    Start([] { // killed when only the name was saved
        Table<PlayerData>().Update(nullptr, "NewPlayerRankRefreshTime", 0);
        Table<HunterPlayerData>().Update(nullptr, "PlayerRanking", 0);
    });
    EXPECT_EQ(Hunter().PlayerRank, 101);
}

TEST_F(ProfileTest, PortraitIsGrantedOnce) {
    auto portraitCount = [] { return Table<PlayerHeadsData>().GetTableLength(); };
    int oldCount = portraitCount();
    HeadFrame(0).GetObjDirect(1);
    EXPECT_EQ(portraitCount(), oldCount);
    HeadFrame(777).GetObjDirect(1);
    HeadFrame(777).GetObjDirect(1);
    EXPECT_EQ(portraitCount(), oldCount + 1);
    Start();
    auto latestPortrait = Player::player->GetAllHeadImage().back();
    EXPECT_EQ(latestPortrait.first, 777);
    EXPECT_FALSE(latestPortrait.second) << "the tables don't have it yet";
}

TEST(NewPlayer, GetsTheDevicesLanguage) {
    const char* languageVariable = std::getenv("LANG");
    const std::string oldLanguage = languageVariable ? languageVariable : "";
    for (auto [locale, language] :
         {std::pair("zh_CN.UTF-8", "Chinese"), {"de_DE.UTF-8", "English"}, {"C", "English"}}) {
        setenv("LANG", locale, 1);
        EXPECT_EQ(PlayerSettingData::DefineDefault().front().language, language) << locale;
    }
    setenv("LANG", oldLanguage.c_str(), 1);
}

TEST_F(ProfileTest, NewMemberWaitsLessForTheEagleEye) {
    Row<Constant>(4)->value3 = "0.5";
    game::Clock& clock = game::Clock::AddOrUpdate("EagleEye", TimerMgr::Instance().GetNow(), 600);
    double waitSeconds = clock.GetCDTime();
    Player::player->VIPChange(false);
    EXPECT_NEAR(clock.GetCDTime(), waitSeconds, 1);
    Player::player->VIPChange(true);
    EXPECT_NEAR(clock.GetCDTime(), waitSeconds - 300, 1);
    EXPECT_TRUE(Player::player->IsVip());
}

TEST_F(ProfileTest, AFinishedChestGuideNeverStartsAgain) {
    auto guide = [] { return CultivateSystem::Instance().hunterGuideSystam.get(); };
    guide()->ChangeChestGuide(ChestGuide::TowEnterMainUI);
    Start();
    EXPECT_EQ(guide()->CurChestGuide, ChestGuide::None);
    guide()->ChangeChestGuide(ChestGuide::End);
    guide()->ChangeChestGuide(ChestGuide::OneEnterMainUI);
    EXPECT_EQ(guide()->CurChestGuide, ChestGuide::End);
    Start();
    EXPECT_TRUE(guide()->IsChestGuideEnd);
    EXPECT_FALSE(guide()->IsHunterGuideEnd);
}

TEST_F(ProfileTest, TheNextRunKeepsNoGlobalState) {
    Environment::Current()->mist = 7;
    SpriteAtlas::Common() = std::make_shared<SpriteAtlas>();
    device.Begin();
    EXPECT_FALSE(Player::player);
    EXPECT_FALSE(HunterPlayer::hunterPlayer);
    EXPECT_FALSE(PlayerSetting::playerSetting);
    EXPECT_FALSE(SpriteAtlas::Common());
    EXPECT_NE(Environment::Current()->mist, 7);
}

// ---- Settings ----

TEST_F(ProfileTest, ControlsStayWhereThePlayerPutThem) {
    PlayerSetting* settings = PlayerSetting::playerSetting.get();
    std::string key = "CustomAllInfo" + Player::player->UID;
    settings->InitAllCustom();
    EXPECT_FALSE(Preferences().Has(key));
    EXPECT_EQ(settings->allCustomInfoPVP.size(), 7u);
    auto pauseButton = std::make_shared<CustomInfo>(*settings->GetCustom("Pause_Cus", false));
    pauseButton->posX = "12.5";
    pauseButton->size = 80;
    settings->RefCustomInfo(pauseButton, false);
    settings->SetCustomInfo(false);
    EXPECT_TRUE(Preferences().Text(key).starts_with(
        R"([{"posX":"12.5","posY":"-76","pellucidity":100,"size":80,"subject":"Pause_Cus"},{"posX":"390",)"))
        << Preferences().Text(key);
    settings->InitAllCustom();
    EXPECT_EQ(settings->GetCustom("Pause_Cus", false)->size, 80);

    Preferences().SetText(key, R"([{"posX":"1","posY":"2","subject":"Shot_Cus"}])");
    settings->InitAllCustom();
    EXPECT_EQ(settings->GetCustom("Shot_Cus", false)->pellucidity, 100);
    EXPECT_FALSE(settings->GetCustom("Pause_Cus", false));
    Preferences().SetText(key, R"([{"posX":"1"},{"posX)");
    settings->InitAllCustom();
    EXPECT_EQ(settings->allCustomInfo.size(), 6u) << "the default positions";
}

TEST_F(ProfileTest, SwitchesAreSaved) {
    EXPECT_TRUE(PlayerSetting::playerSetting->OpenBlood);
    EXPECT_EQ(Preferences().Text("Vibrate"), "True");
    PlayerSetting::playerSetting->SetOpenVibrate(false);
    PlayerSetting::playerSetting->OpenBlood = false;
    PlayerSetting::playerSetting->UpdatePlayerSetting();
    Start();
    EXPECT_FALSE(PlayerSetting::playerSetting->OpenVibrate());
    EXPECT_FALSE(PlayerSetting::playerSetting->OpenBlood);
}

} // namespace
