// The game server on a port: how a game in real time reaches it, and a second device on the same desk.
#include "desktop/server/LoopbackPort.h"

#include <chrono>
#include <thread>

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "desktop/server/GameServer.h"
#include "engine/services/Web.h"
#include "tests/data/Profile.h"

using namespace engine;

namespace {

struct PortTest : testing::Test {
    Profile device;
    Runtime runtime;
    desktop::GameServer server{device.folder + "/server"};
    std::unique_ptr<desktop::LoopbackPort> port = std::make_unique<desktop::LoopbackPort>(server);
    WebOptions options{.bytes = 16 << 20};

    nlohmann::ordered_json Answer(const Web::Call& call) {
        while (call->IsBusy()) {
            runtime.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(call->Answer().ok) << call->Answer().error;
        return ParseJson(call->Answer().body);
    }
    nlohmann::ordered_json Post(const std::string& path, const WebFields& form) {
        return Answer(Web::PostForm(port->Address() + "/tamber_fold/api/v1/user/" + path, form, {}, options));
    }
    nlohmann::ordered_json Get(const std::string& path) {
        return Answer(Web::Get(port->Address() + path, {}, options));
    }
};

TEST_F(PortTest, CarriesSessionsAndLongArchivesUnchanged) {
    std::string archive;
    while (archive.size() < 2 << 20) archive += "H4sI+/b&c=% ";
    EXPECT_EQ(Post("archive", {{"content", archive}})["code"], "-1") << "nobody has signed in";
    const auto login = Post("login", {{"type", "visitor"}, {"key", "its own"}});
    options.headers = {{"Authorization", "Bearer " + login["token"].get<std::string>()}};
    EXPECT_EQ(Post("archive", {{"id", login["userId"]}, {"content", archive}})["code"], "200");
    const std::string mine = "/tamber_fold/api/v1/user/archive?id=";
    EXPECT_TRUE(Get(mine + login["userId"].get<std::string>())["data"]["content"] == archive);
    EXPECT_EQ(Get(mine + "another")["code"], "403");
    EXPECT_EQ(Get("/ServerTime/")["data"]["currentTime"].get<std::string>().size(), 19u);
}

TEST_F(PortTest, EndsAtOnceThoughSomebodyWaits) {
    server.orders[""] = {.silent = true};
    auto call = Web::Get(port->Address() + "/ServerTime/");
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    const auto begin = std::chrono::steady_clock::now();
    port = nullptr;
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(2));
}

TEST_F(PortTest, TakesNoPortThatAnotherHas) {
    const std::string address = port->Address();
    const int taken = std::stoi(address.substr(address.rfind(':') + 1));
    EXPECT_THROW(desktop::LoopbackPort(server, taken), std::runtime_error);
}

} // namespace
