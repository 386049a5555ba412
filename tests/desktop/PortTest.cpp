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
extern "C" int accept4(int listeningSocket, sockaddr* clientAddress, socklen_t* size, int flags) {
    const auto clientSocket =
        static_cast<int>(syscall(SYS_accept4, listeningSocket, clientAddress, size, flags));
    if (clientSocket < 0 || !isMachineFull) return clientSocket;
    close(clientSocket);
    errno = ENFILE;
    return -1;
}
extern "C" int accept(int listeningSocket, sockaddr* clientAddress, socklen_t* size) {
    return accept4(listeningSocket, clientAddress, size, 0);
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
    const std::string archivePath = "/tamber_fold/api/v1/user/archive?id=";
    EXPECT_TRUE(Get(archivePath + login["userId"].get<std::string>())["data"]["content"] == archive);
    EXPECT_EQ(Get(archivePath + "another")["code"], "403");
    EXPECT_EQ(Get("/ServerTime/")["data"]["currentTime"].get<std::string>().size(), 19u);
}

// The game may be killed, or the Wi-Fi fail, while it uploads a saved game.
TEST_F(PortTest, AnUploadThatBreaksOffLeavesTheLastOne) {
    const auto login = Post("login", {{"type", "visitor"}, {"key", "its own"}});
    const std::string bearer = "Bearer " + login["token"].get<std::string>();
    options.headers = {{"Authorization", bearer}};
    ASSERT_EQ(Post("archive", {{"content", "whole"}})["code"], "200");

    const std::string address = port->Address();
    const int portNumber = std::stoi(address.substr(address.rfind(':') + 1));
    const sockaddr_in serverAddress{.sin_family = AF_INET,
                                    .sin_port = htons(static_cast<uint16_t>(portNumber)),
                                    .sin_addr = {htonl(INADDR_LOOPBACK)}};
    const int clientSocket = socket(AF_INET, SOCK_STREAM, 0);
    ASSERT_EQ(connect(clientSocket, reinterpret_cast<const sockaddr*>(&serverAddress), sizeof(serverAddress)),
              0);
    const std::string requestStart = "POST /tamber_fold/api/v1/user/archive HTTP/1.1\r\nHost: 127.0.0.1\r\n"
                                     "Authorization: " +
                                     bearer + "\r\nContent-Length: 1000\r\n\r\ncontent=half";
    ASSERT_EQ(send(clientSocket, requestStart.data(), requestStart.size(), 0),
              static_cast<ssize_t>(requestStart.size()));
    shutdown(clientSocket, SHUT_WR);
    char buffer[1000];
    while (recv(clientSocket, buffer, sizeof(buffer), 0) > 0) {
    }
    close(clientSocket);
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
    const std::string oldKeyFile = device.folder + "/old.key", serverFolder = device.folder + "/server";
    std::ofstream(oldKeyFile) << "pellory-vale.desk"; // the key that all installations used to have
    const std::string oldToken = tokenOf(oldKeyFile);
    const auto oldSignIn = signIn(oldToken);
    ASSERT_EQ(oldSignIn["code"], "200");

    const std::string otherToken = tokenOf(desktop::DeskAccount::KeyFile(device.folder + "/another's"));
    const std::string ownToken = tokenOf(desktop::DeskAccount::KeyFile(serverFolder));
    for (const std::string& token : {otherToken, oldToken, std::string()})
        EXPECT_EQ(signIn(token)["code"], "1001");
    EXPECT_EQ(signIn(ownToken)["userId"], oldSignIn["userId"])
        << "the player keeps what they saved with the old key";

    const std::pair<const char*, int> expectedPermissions[] = {{"", 0700}, {"/desk.key", 0600}};
    for (const auto& [name, permissions] : expectedPermissions)
        EXPECT_EQ(static_cast<int>(std::filesystem::status(serverFolder + name).permissions()), permissions)
            << name;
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
    const auto startTime = std::chrono::steady_clock::now();
    port = nullptr;
    EXPECT_LT(std::chrono::steady_clock::now() - startTime, std::chrono::seconds(2));
}

TEST_F(PortTest, ThrowsIfThePortIsTaken) {
    const std::string address = port->Address();
    const int takenPort = std::stoi(address.substr(address.rfind(':') + 1));
    EXPECT_THROW(desktop::LoopbackPort(server, takenPort), std::runtime_error);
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
