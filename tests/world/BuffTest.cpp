#include "game/world/role/Buff.h"

#include <gtest/gtest.h>

#include "engine/frame/Time.h"
#include "game/core/EventCenter.h"
#include "game/time/TimerMgr.h"
#include "game/world/WorldEvents.h"
#include "tests/data/Profile.h"

using namespace game;

namespace {

struct BuffTest : testing::Test {
    BuffTest() {
        profile.Start();
        EventCenter::GetEvent(ConstKey::Event_AddBuff)->Register([this](Ref<Buff> buff) {
            Hear("+", *buff);
        });
        EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Register([this](Ref<Buff> buff) {
            Hear("-", *buff);
        });
        hunter = std::make_unique<BuffElement>();
        hunter->onAddBuff.Add([this](Buff& buff) { Hear("added ", buff); });
        hunter->onRemoveBuff.Add([this](Buff& buff) { Hear("removed ", buff); });
    }
    ~BuffTest() override { hunter.reset(); }

    void Hear(const char* what, const Buff& buff) {
        heard += (heard.empty() ? "" : ", ") + (what + ToText(buff.buffID));
    }
    std::string Heard() { return std::exchange(heard, ""); }
    void Frames(double seconds) {
        for (int frame = 0; frame < static_cast<int>(seconds * 10 + 0.5); ++frame) {
            profile.runtime->Step(0.1);
            TimerMgr::Instance().Update();
        }
    }
    // Adds a row to the configuration.
    void Configure(BuffID id, BuffType type, float seconds, int layers) {
        Table<BuffData>().tableList().push_back(
            std::make_shared<BuffData>(BuffData::GetDefault(ToText(id), seconds, type, layers)));
    }

    Profile profile;
    std::string heard;
    std::unique_ptr<BuffElement> hunter;
};

TEST_F(BuffTest, BuffsExcludeEachOther) {
    const std::pair<BuffID, std::vector<BuffID>> refused[] = {
        {BuffID::GunOpenAim,
         {BuffID::GunAim, BuffID::GunReload, BuffID::GunFire, BuffID::GunPreReload, BuffID::GunTakePhone}},
        {BuffID::GunCloseAim, {BuffID::GunFire, BuffID::GunTakePhone}},
        {BuffID::GunFire,
         {BuffID::GunReload, BuffID::GunPreReload, BuffID::GunTakePhone, BuffID::UseEagleEyeSkill}},
        {BuffID::GunReload, {BuffID::GunTakePhone, BuffID::UseEagleEyeSkill}},
        {BuffID::GunHold, {BuffID::GunReload, BuffID::GunPreReload, BuffID::UseEagleEyeSkill}},
        {BuffID::GunAim, {}},
        {BuffID::HuntGunFire, {}}};
    for (const auto& [wanted, blocking] : refused)
        for (const auto& [name, number] : DescribeEnum(BuffID{}).Members()) {
            auto other = static_cast<BuffID>(number);
            // Also skips `DrawShot`, which can't be added without `Draw`.
            if (other == wanted || !hunter->AddBuff(other)) continue;
            bool blocks = std::find(blocking.begin(), blocking.end(), other) != blocking.end();
            EXPECT_EQ(hunter->AddBuff(wanted) == nullptr, blocks) << ToText(wanted) << " during " << name;
            hunter->Clear();
        }
    Heard();
    ASSERT_TRUE(hunter->AddBuff(BuffID::GunReload));
    EXPECT_FALSE(hunter->AddBuff(BuffID::GunFire));
    EXPECT_FALSE(hunter->AddBuff(BuffID::GunReload, 5)); // already active
    EXPECT_EQ(Heard(), "+GunReload, added GunReload");
    EXPECT_TRUE(hunter->RemoveBuff(BuffID::GunReload));
    EXPECT_FALSE(hunter->RemoveBuff(BuffID::GunReload));
    EXPECT_EQ(Heard(), "-GunReload, removed GunReload");
    EXPECT_TRUE(hunter->AddBuff(BuffID::GunFire));
}

TEST_F(BuffTest, ABuffEndsWithTheOneItRequires) {
    EXPECT_FALSE(hunter->AddBuff(BuffID::DrawShot));
    hunter->AddBuff(BuffID::Draw);
    EXPECT_TRUE(hunter->AddBuff(BuffID::DrawShot));
    Heard();
    hunter->RemoveAllBuff(); // newest first
    EXPECT_EQ(Heard(), "-DrawShot, removed DrawShot, -Draw, removed Draw");
    hunter->AddBuff(BuffID::Draw);
    hunter->AddBuff(BuffID::DrawShot);
    Heard();
    hunter->RemoveBuff(BuffID::Draw);
    EXPECT_EQ(Heard(), "-Draw, -DrawShot, removed Draw");
    EXPECT_TRUE(hunter->buff().empty());
}

TEST_F(BuffTest, TimersRunInGameTime) {
    hunter->AddBuff(BuffID::GunInterval, 1);
    hunter->AddBuff(BuffID::GunAim);
    Heard();
    Time::scale = 0.2f;
    Frames(4.5);
    EXPECT_TRUE(hunter->ContainBuff(BuffID::GunInterval));
    Frames(1);
    EXPECT_EQ(Heard(), "-GunInterval"); // only the global event is sent
    EXPECT_TRUE(hunter->ContainBuff(BuffID::GunAim));
}

TEST_F(BuffTest, TheTimerOfAClearedBuffDoesNotEndTheNextOne) {
    hunter->AddBuff(BuffID::GunReload, 1);
    Frames(0.5);
    Heard();
    hunter->Clear();
    EXPECT_EQ(Heard(), "");
    hunter->AddBuff(BuffID::GunReload, 1);
    Frames(0.8);
    EXPECT_TRUE(hunter->ContainBuff(BuffID::GunReload));
    Frames(0.4);
    EXPECT_FALSE(hunter->ContainBuff(BuffID::GunReload));
}

TEST_F(BuffTest, TheConfigurationOverridesTheCaller) {
    Configure(BuffID::GunInterval, BuffType::Ignore, 0.5f, 1);
    Configure(BuffID::Film, BuffType::AdditionRestart, 1, 3);
    Configure(BuffID::LastArrow, BuffType::Restart, 0, 1);
    EXPECT_FALSE(hunter->AddBuff(BuffID::LastArrow));

    hunter->AddBuff(BuffID::GunInterval, 1.5f);
    auto film = hunter->AddBuff(BuffID::Film);
    Frames(0.7);
    EXPECT_FALSE(hunter->ContainBuff(BuffID::GunInterval));
    for (int layers : {2, 3, 3}) {
        EXPECT_EQ(hunter->AddBuff(BuffID::Film), film);
        EXPECT_EQ(film->layCount, layers);
    }
    EXPECT_EQ(film->duationTime->remainTime, 1);
}

TEST_F(BuffTest, AListenerCanEndABuffThatHasJustBegun) {
    EventCenter::GetEvent(ConstKey::Event_AddBuff)->Register([this](Ref<Buff>) { hunter->RemoveAllBuff(); });
    auto buff = hunter->AddBuff(BuffID::GunAim, 1);
    ASSERT_TRUE(buff); // the buff was active for a moment
    EXPECT_EQ(Heard(), "+GunAim, -GunAim, removed GunAim, added GunAim");
    EXPECT_TRUE(hunter->buff().empty());
}

} // namespace
