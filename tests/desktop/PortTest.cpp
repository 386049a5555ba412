// Tests the game server over HTTP, on a real port.
#include "desktop/server/LoopbackPort.h"

#include <atomic>
#include <cerrno>
#include <chrono>
#include <thread>

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <nlohmann/json.hpp>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "desktop/DeskAccount.h"
#include "desktop/server/GameServer.h"
#include "engine/services/Web.h"
#include "tests/data/Profile.h"

using namespace engine;

// Replace the C library's functions. Which one the HTTP server calls depends on its version.
static std::atomic<bool> isMachineFull = false;
extern "C" int accept4(int listening, sockaddr* guest, socklen_t* size, int flags) {
    const auto taken = static_cast<int>(syscall(SYS_accept4, listening, guest, size, flags));
    if (taken < 0 || !isMachineFull) return taken;
    close(taken);
    errno = ENFILE;
    return -1;
}
extern "C" int accept(int listening, sockaddr* guest, socklen_t* size) {
    return accept4(listening, guest, size, 0);
}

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

TEST_F(PortTest, TransfersSessionsAndLongArchives) {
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

// The game may be killed, or the Wi-Fi fail, while it uploads a saved game.
TEST_F(PortTest, AnUploadThatBreaksOffLeavesTheLastOne) {
    const auto login = Post("login", {{"type", "visitor"}, {"key", "its own"}});
    const std::string bearer = "Bearer " + login["token"].get<std::string>();
    options.headers = {{"Authorization", bearer}};
    ASSERT_EQ(Post("archive", {{"content", "whole"}})["code"], "200");

    const std::string address = port->Address();
    const int number = std::stoi(address.substr(address.rfind(':') + 1));
    const sockaddr_in to{.sin_family = AF_INET,
                         .sin_port = htons(static_cast<uint16_t>(number)),
                         .sin_addr = {htonl(INADDR_LOOPBACK)}};
    const int client = socket(AF_INET, SOCK_STREAM, 0);
    ASSERT_EQ(connect(client, reinterpret_cast<const sockaddr*>(&to), sizeof(to)), 0);
    const std::string start = "POST /tamber_fold/api/v1/user/archive HTTP/1.1\r\nHost: 127.0.0.1\r\n"
                              "Authorization: " +
                              bearer + "\r\nContent-Length: 1000\r\n\r\ncontent=half";
    ASSERT_EQ(send(client, start.data(), start.size(), 0), static_cast<ssize_t>(start.size()));
    shutdown(client, SHUT_WR);
    char answer[1000];
    while (recv(client, answer, sizeof(answer), 0) > 0) {
    }
    close(client);
    EXPECT_EQ(Get("/tamber_fold/api/v1/user/archive")["data"]["content"], "whole");
}

// Other users of the machine can reach the port, and know the source code and the player's account.
TEST_F(PortTest, NobodyElseCanSignInAsThePlayer) {
    const std::string id = "google:hunter";
    auto signIn = [&](const std::string& token) {
        return Post("login", {{"type", "googlepc"}, {"sdkId", id}, {"token", token}});
    };
    auto tokenOf = [&](const std::string& keyFile) {
        Settings::Set("desk.keyFile", keyFile);
        return desktop::DeskAccount::Token(id);
    };
    const std::string old = device.folder + "/old.key", folder = device.folder + "/server";
    std::ofstream(old) << "pellory-vale.desk"; // the key that all installations used to have
    const std::string known = tokenOf(old);
    const auto before = signIn(known);
    ASSERT_EQ(before["code"], "200");

    const std::string others = tokenOf(desktop::DeskAccount::KeyFile(device.folder + "/another's"));
    const std::string own = tokenOf(desktop::DeskAccount::KeyFile(folder));
    for (const std::string& token : {others, known, std::string()}) EXPECT_EQ(signIn(token)["code"], "1001");
    EXPECT_EQ(signIn(own)["userId"], before["userId"]) << "the player keeps what they saved with the old key";

    const std::pair<const char*, int> kept[] = {{"", 0700}, {"/desk.key", 0600}};
    for (const auto& [name, rights] : kept)
        EXPECT_EQ(static_cast<int>(std::filesystem::status(folder + name).permissions()), rights) << name;
}

TEST_F(PortTest, RefusesRequestsOfWebPages) {
    const auto status = [&](const WebFields& headers) {
        const auto call = Web::Get(port->Address() + "/ServerTime/", nullptr, {.headers = headers});
        while (call->IsBusy()) runtime.Step();
        return call->Answer().status;
    };
    EXPECT_EQ(status({}), 200);
    EXPECT_EQ(status({{"Origin", "http://example.org"}}), 403);
    EXPECT_EQ(status({{"Host", "example.org:80"}}), 403) << "a host name that points to this machine";
}

TEST_F(PortTest, EndsAtOnceWhileACallWaits) {
    server.faults[""] = {.silent = true};
    auto call = Web::Get(port->Address() + "/ServerTime/");
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    const auto begin = std::chrono::steady_clock::now();
    port = nullptr;
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(2));
}

TEST_F(PortTest, ThrowsIfThePortIsTaken) {
    const std::string address = port->Address();
    const int taken = std::stoi(address.substr(address.rfind(':') + 1));
    EXPECT_THROW(desktop::LoopbackPort(server, taken), std::runtime_error);
}

TEST_F(PortTest, EndsAfterTheMachineCouldntAcceptAConnection) {
    isMachineFull = true;
    const auto call = Web::Get(port->Address() + "/ServerTime/");
    while (call->IsBusy()) runtime.Step();
    EXPECT_FALSE(call->Answer().ok);
    std::this_thread::sleep_for(std::chrono::milliseconds(300)); // until the error has stopped the server
    port.reset();
    isMachineFull = false;
}

} // namespace
