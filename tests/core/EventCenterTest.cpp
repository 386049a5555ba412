#include "game/core/EventCenter.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "game/core/GameDebug.h"

using namespace game;

namespace {

struct Listener {
    std::vector<int> heardValues;
    std::function<void()> onHeard = [] {};
    void HearValue(int value) {
        heardValues.push_back(value);
        onHeard();
    }
    void HearName(const std::string& name, float) { heardValues.push_back(static_cast<int>(name.size())); }
};

TEST(EventCenter, AStickyRaiseReachesLateHandlersUntilTheNextPlainOne) {
    Runtime runtime;
    constexpr EventName<int> scoreEvent("score");
    Listener earlyListener, lateListener, latestListener;
    EventCenter::GetEvent(scoreEvent)->Register(&earlyListener, &Listener::HearValue);
    EventCenter::WaitDispatch(scoreEvent, 7);
    EventCenter::GetEvent(scoreEvent)->Register(&lateListener, &Listener::HearValue);
    EXPECT_EQ(earlyListener.heardValues, std::vector{7});
    EXPECT_EQ(lateListener.heardValues, std::vector{7});
    EventCenter::Dispatch(scoreEvent, 8);
    EventCenter::GetEvent(scoreEvent)->Register(&latestListener, &Listener::HearValue);
    EXPECT_TRUE(latestListener.heardValues.empty());
}

TEST(EventCenter, OtherArgumentTypesCallNoHandlerAndAreLogged) {
    Runtime runtime;
    GameDebug::ActiveLog(true);
    LogCapture log;
    Listener listener;
    EventCenter::GetEvent(EventName<int>("shot"))->Register(&listener, &Listener::HearValue);
    EventCenter::WaitDispatch(EventName<int>("shot"), 1);
    EventCenter::Dispatch(EventName<int64_t>("shot"), 2);
    EXPECT_TRUE(log.Has("EventID:shot的类型是GameEvent<int>"));
    EXPECT_EQ(listener.heardValues, std::vector{1});
    Listener lateListener;
    // The sticky arguments are still there.
    EventCenter::GetEvent(EventName<int>("shot"))->Register(&lateListener, &Listener::HearValue);
    EXPECT_EQ(lateListener.heardValues, std::vector{1});
}

TEST(EventCenter, HandlersComeAndGoWhileOthersAreCalled) {
    Runtime runtime;
    constexpr EventName<int> turnEvent("turn");
    GameEvent<int>& event = *EventCenter::GetEvent(turnEvent);
    Listener firstListener, secondListener, newListener;
    firstListener.onHeard = [&] {
        event.Unregister(&secondListener, &Listener::HearValue);
        event.Register(&newListener, &Listener::HearValue);
    };
    event.Register(&firstListener, &Listener::HearValue);
    event.Register(&secondListener, &Listener::HearValue);
    event.Register(&secondListener, &Listener::HearValue); // doesn't add it twice
    EventCenter::Dispatch(turnEvent, 1);
    EXPECT_EQ(secondListener.heardValues, std::vector{1});
    EXPECT_TRUE(newListener.heardValues.empty());
    EventCenter::Dispatch(turnEvent, 2);
    EXPECT_EQ(secondListener.heardValues, std::vector{1});
    EXPECT_EQ(newListener.heardValues, std::vector{2});
}

TEST(EventCenter, TextArgumentsArriveUnchanged) {
    Runtime runtime;
    constexpr EventName<std::string, float> nameEvent("named");
    Listener listener;
    EventCenter::GetEvent(nameEvent)->Register(&listener, &Listener::HearName);
    EventCenter::Dispatch(nameEvent, "elk", 1);
    EXPECT_EQ(listener.heardValues, std::vector{3});
}

} // namespace
