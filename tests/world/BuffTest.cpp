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
            RecordEvent("+", *buff);
        });
        EventCenter::GetEvent(ConstKey::Event_RemoveBuff)->Register([this](Ref<Buff> buff) {
            RecordEvent("-", *buff);
        });
        hunter = std::make_unique<BuffElement>();
        hunter->onAddBuff.Add([this](Buff& buff) { RecordEvent("added ", buff); });
        hunter->onRemoveBuff.Add([this](Buff& buff) { RecordEvent("removed ", buff); });
    }
    ~BuffTest() override { hunter.reset(); }

    void RecordEvent(const char* prefix, const Buff& buff) {
        events += (events.empty() ? "" : ", ") + (prefix + ToText(buff.buffID));
    }
    std::string TakeEvents() { return std::exchange(events, ""); }
    void Run(double seconds) {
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
    std::string events;
    std::unique_ptr<BuffElement> hunter;
};

TEST_F(BuffTest, BuffsExcludeEachOther) {
    const std::pair<BuffID, std::vector<BuffID>> cases[] = {
        {BuffID::GunOpenAim,
         {BuffID::GunAim, BuffID::GunReload, BuffID::GunFire, BuffID::GunPreReload, BuffID::GunTakePhone}},
        {BuffID::GunCloseAim, {BuffID::GunFire, BuffID::GunTakePhone}},
        {BuffID::GunFire,
         {BuffID::GunReload, BuffID::GunPreReload, BuffID::GunTakePhone, BuffID::UseEagleEyeSkill}},
        {BuffID::GunReload, {BuffID::GunTakePhone, BuffID::UseEagleEyeSkill}},
        {BuffID::GunHold, {BuffID::GunReload, BuffID::GunPreReload, BuffID::UseEagleEyeSkill}},
        {BuffID::GunAim, {}},
        {BuffID::HuntGunFire, {}}};
    for (const auto& [newBuff, blockers] : cases)
        for (const auto& [name, number] : DescribeEnum(BuffID{}).Members()) {
            auto activeBuff = static_cast<BuffID>(number);
            // Also skips `DrawShot`, which can't be added without `Draw`.
            if (activeBuff == newBuff || !hunter->AddBuff(activeBuff)) continue;
            bool isBlocked = std::find(blockers.begin(), blockers.end(), activeBuff) != blockers.end();
            EXPECT_EQ(hunter->AddBuff(newBuff) == nullptr, isBlocked)
                << ToText(newBuff) << " during " << name;
            hunter->Clear();
        }
    TakeEvents();
    ASSERT_TRUE(hunter->AddBuff(BuffID::GunReload));
    EXPECT_FALSE(hunter->AddBuff(BuffID::GunFire));
    EXPECT_FALSE(hunter->AddBuff(BuffID::GunReload, 5)); // already active
    EXPECT_EQ(TakeEvents(), "+GunReload, added GunReload");
    EXPECT_TRUE(hunter->RemoveBuff(BuffID::GunReload));
    EXPECT_FALSE(hunter->RemoveBuff(BuffID::GunReload));
    EXPECT_EQ(TakeEvents(), "-GunReload, removed GunReload");
    EXPECT_TRUE(hunter->AddBuff(BuffID::GunFire));
}

TEST_F(BuffTest, ABuffEndsWithTheOneItRequires) {
    EXPECT_FALSE(hunter->AddBuff(BuffID::DrawShot));
    hunter->AddBuff(BuffID::Draw);
    EXPECT_TRUE(hunter->AddBuff(BuffID::DrawShot));
    TakeEvents();
    hunter->RemoveAllBuff(); // newest first
    EXPECT_EQ(TakeEvents(), "-DrawShot, removed DrawShot, -Draw, removed Draw");
    hunter->AddBuff(BuffID::Draw);
    hunter->AddBuff(BuffID::DrawShot);
    TakeEvents();
    hunter->RemoveBuff(BuffID::Draw);
    EXPECT_EQ(TakeEvents(), "-Draw, -DrawShot, removed Draw");
    EXPECT_TRUE(hunter->buff().empty());
}

TEST_F(BuffTest, TimersRunInGameTime) {
    hunter->AddBuff(BuffID::GunInterval, 1);
    hunter->AddBuff(BuffID::GunAim);
    TakeEvents();
    Time::scale = 0.2f;
    Run(4.5);
    EXPECT_TRUE(hunter->ContainBuff(BuffID::GunInterval));
    Run(1);
    EXPECT_EQ(TakeEvents(), "-GunInterval"); // only the global event is sent
    EXPECT_TRUE(hunter->ContainBuff(BuffID::GunAim));
}

TEST_F(BuffTest, TheTimerOfAClearedBuffDoesNotEndTheNextOne) {
    hunter->AddBuff(BuffID::GunReload, 1);
    Run(0.5);
    TakeEvents();
    hunter->Clear();
    EXPECT_EQ(TakeEvents(), "");
    hunter->AddBuff(BuffID::GunReload, 1);
    Run(0.8);
    EXPECT_TRUE(hunter->ContainBuff(BuffID::GunReload));
    Run(0.4);
    EXPECT_FALSE(hunter->ContainBuff(BuffID::GunReload));
}

TEST_F(BuffTest, TheConfigurationOverridesTheCaller) {
    Configure(BuffID::GunInterval, BuffType::Ignore, 0.5f, 1);
    Configure(BuffID::Film, BuffType::AdditionRestart, 1, 3);
    Configure(BuffID::LastArrow, BuffType::Restart, 0, 1);
    EXPECT_FALSE(hunter->AddBuff(BuffID::LastArrow));

    hunter->AddBuff(BuffID::GunInterval, 1.5f);
    auto film = hunter->AddBuff(BuffID::Film);
    Run(0.7);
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
    EXPECT_EQ(TakeEvents(), "+GunAim, -GunAim, removed GunAim, added GunAim");
    EXPECT_TRUE(hunter->buff().empty());
}

} // namespace
