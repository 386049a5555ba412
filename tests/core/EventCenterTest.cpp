#include "game/core/EventCenter.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "game/core/GameDebug.h"

using namespace game;

namespace {

struct Listener {
    std::vector<int> heard;
    std::function<void()> andThen = [] {};
    void Hear(int value) {
        heard.push_back(value);
        andThen();
    }
    void HearName(const std::string& name, float) { heard.push_back(static_cast<int>(name.size())); }
};

TEST(EventCenter, AStickyRaiseReachesLateHandlersUntilTheNextPlainOne) {
    Runtime runtime;
    constexpr EventName<int> score("score");
    Listener early, late, latest;
    EventCenter::GetEvent(score)->Register(&early, &Listener::Hear);
    EventCenter::WaitDispatch(score, 7);
    EventCenter::GetEvent(score)->Register(&late, &Listener::Hear);
    EXPECT_EQ(early.heard, std::vector{7});
    EXPECT_EQ(late.heard, std::vector{7});
    EventCenter::Dispatch(score, 8);
    EventCenter::GetEvent(score)->Register(&latest, &Listener::Hear);
    EXPECT_TRUE(latest.heard.empty());
}

TEST(EventCenter, OtherArgumentTypesCallNoHandlerAndAreLogged) {
    Runtime runtime;
    GameDebug::ActiveLog(true);
    LogCapture log;
    Listener listener;
    EventCenter::GetEvent(EventName<int>("shot"))->Register(&listener, &Listener::Hear);
    EventCenter::WaitDispatch(EventName<int>("shot"), 1);
    EventCenter::Dispatch(EventName<int64_t>("shot"), 2);
    EXPECT_TRUE(log.Has("EventID:shot的类型是GameEvent<int>"));
    EXPECT_EQ(listener.heard, std::vector{1});
    Listener late;
    // The sticky arguments are still there.
    EventCenter::GetEvent(EventName<int>("shot"))->Register(&late, &Listener::Hear);
    EXPECT_EQ(late.heard, std::vector{1});
}

TEST(EventCenter, HandlersComeAndGoWhileOthersAreCalled) {
    Runtime runtime;
    constexpr EventName<int> turn("turn");
    GameEvent<int>& event = *EventCenter::GetEvent(turn);
    Listener first, second, newcomer;
    first.andThen = [&] {
        event.Unregister(&second, &Listener::Hear);
        event.Register(&newcomer, &Listener::Hear);
    };
    event.Register(&first, &Listener::Hear);
    event.Register(&second, &Listener::Hear);
    event.Register(&second, &Listener::Hear); // doesn't add it twice
    EventCenter::Dispatch(turn, 1);
    EXPECT_EQ(second.heard, std::vector{1});
    EXPECT_TRUE(newcomer.heard.empty());
    EventCenter::Dispatch(turn, 2);
    EXPECT_EQ(second.heard, std::vector{1});
    EXPECT_EQ(newcomer.heard, std::vector{2});
}

TEST(EventCenter, TextArgumentsArriveUnchanged) {
    Runtime runtime;
    constexpr EventName<std::string, float> named("named");
    Listener listener;
    EventCenter::GetEvent(named)->Register(&listener, &Listener::HearName);
    EventCenter::Dispatch(named, "elk", 1);
    EXPECT_EQ(listener.heard, std::vector{3});
}

} // namespace
