#include "engine/services/PhoneSdk.h"

#include <thread>

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"

using namespace engine;

namespace {

class Receiver : public Component {
  public:
    std::string receivedText;
    void OnLogin(const std::string& text) { receivedText += text; }
    REFLECT(Receiver, Component, OnLogin)
};

TEST(PhoneSdkTest, CallsAreRecordedAndMessagesComeBackLater) {
    Runtime runtime;
    PhoneSdk::Recorder().answers["isLogin"] = [](const auto& arguments) {
        return arguments.at(0) == "google" ? "true" : "false";
    };
    auto account = PhoneSdk::Class("some.account.Manager");
    EXPECT_TRUE(account.Asks("isLogin", "google"));
    EXPECT_FALSE(account.Asks("isLogin", "apple"));
    account.Call("onEvent", "start", std::string("{}"));
    EXPECT_EQ(PhoneSdk::Recorder().calls.back(),
              (PhoneSdkRecorder::Record{"some.account.Manager", "onEvent", {"start", "{}"}}));

    auto receiver = Create("Communication")->Add<Receiver>();
    std::thread([] { PhoneSdk::Send("Communication", "OnLogin", "token"); }).join();
    EXPECT_EQ(receiver->receivedText, "");
    runtime.Step();
    EXPECT_EQ(receiver->receivedText, "token");

    LogCapture log;
    PhoneSdk::Send("Nobody", "OnLogin", "token");
    runtime.Step();
    EXPECT_TRUE(log.Has("Nobody"));
    EXPECT_FALSE(log.Has("token"));
}

} // namespace
