#include "engine/services/Web.h"

#include <chrono>
#include <filesystem>
#include <string_view>
#include <thread>

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <httplib.h>
#include <zlib.h>

#include "engine/base/Files.h"
#include "engine/frame/Runtime.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"

using namespace engine;

// Replaces the library's function. Acts like a DNS server that doesn't respond for this name.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result) {
    static const auto realFunction =
        reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!name || std::string_view(name) != "silent.example")
        return realFunction(name, service, hints, result);
    std::this_thread::sleep_for(std::chrono::seconds(20));
    return EAI_AGAIN;
}

namespace {

struct WebTest : testing::Test {
    httplib::Server server;
    std::string address;
    std::thread serverThread;
    Runtime runtime;

    WebTest() {
        server.new_task_queue = [] { return new httplib::ThreadPool(32); };
        server.set_keep_alive_max_count(1); // an idle connection would delay the end of the test
        address = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
        server.Post("/echo", [](const httplib::Request& request, httplib::Response& response) {
            response.set_content(request.get_header_value("Content-Type") + "|" +
                                     request.get_header_value("Authorization") + "|" + request.body,
                                 "text/plain");
        });
        server.Get("/slow", [](const httplib::Request&, httplib::Response& response) {
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
            response.set_content("late", "text/plain");
        });
        server.Get("/file", [](const httplib::Request&, httplib::Response& response) {
            // The library handles range requests itself.
            response.set_content("0123456789", "application/octet-stream");
        });
        server.Get("/streamed", [](const httplib::Request&, httplib::Response& response) {
            // Unlike above, the library may not refuse ranges behind the end, but answers "bytes 19-9/10".
            response.set_content_provider(10, "application/octet-stream",
                                          [](size_t offset, size_t length, httplib::DataSink& sink) {
                                              return sink.write(&"0123456789"[offset], length), true;
                                          });
        });
        serverThread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
    }
    ~WebTest() override {
        server.stop();
        serverThread.join();
    }

    WebAnswer Wait(const Web::Call& call) {
        for (int i = 0; i < 2000 && call->IsBusy(); ++i) {
            runtime.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        EXPECT_FALSE(call->IsBusy());
        return call->Answer();
    }
};

TEST_F(WebTest, PostsFormsAndJson) {
    auto formCall = Web::PostForm(address + "/echo", {{"id", "a b&c=ö"}, {"content", "x+/="}}, {},
                                  {.headers = {{"Authorization", "Bearer one\r\nEvil: two"}}});
    EXPECT_EQ(
        Wait(formCall).body,
        "application/x-www-form-urlencoded|Bearer oneEvil: two|id=a%20b%26c%3D%C3%B6&content=x%2B%2F%3D");
    auto jsonCall =
        Web::PostJson(address + "/echo", "{\"a\": 1}", {}, {.headers = {{"content-type", "text/html"}}});
    EXPECT_EQ(Wait(jsonCall).body, "application/json||{\"a\": 1}");
}

TEST_F(WebTest, AnUnresponsiveNameServerDelaysNoOtherCall) {
    const auto startTime = std::chrono::steady_clock::now();
    const auto unansweredCall = Web::Get("http://silent.example/", {}, {.timeout = 0.2f});
    EXPECT_FALSE(Wait(unansweredCall).ok);
    EXPECT_TRUE(Wait(Web::Get(address + "/slow")).ok);
    EXPECT_LT(std::chrono::steady_clock::now() - startTime, std::chrono::seconds(15));
}

TEST_F(WebTest, RequestsToThisMachineUseNoProxy) {
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    EXPECT_TRUE(Wait(Web::Get(address + "/file")).ok);
    unsetenv("http_proxy");
}

TEST_F(WebTest, AnswersEachCallOnceInALaterFrame) {
    int answerCount = 0;
    std::vector<Web::Call> calls;
    for (int i = 0; i < 30; ++i)
        calls.push_back(Web::Get(address + "/slow",
                                 [&](const WebAnswer& answer) { answerCount += answer.body == "late"; }));
    EXPECT_EQ(answerCount, 0);
    calls[0]->Cancel();
    for (const auto& call : calls) Wait(call);
    EXPECT_EQ(answerCount, 29);
}

TEST_F(WebTest, ReportsWhyACallFailed) {
    WebAnswer notFound = Wait(Web::Get(address + "/nothing"));
    EXPECT_FALSE(notFound.ok);
    EXPECT_EQ(notFound.status, 404);
    EXPECT_EQ(notFound.error, "HTTP/1.1 404 Not Found");

    auto lateCall = Web::Get(address + "/slow", {}, {.timeout = 0.05f});
    EXPECT_FALSE(Wait(lateCall).ok);
    EXPECT_EQ(lateCall->Answer().status, 0);
    EXPECT_FALSE(Wait(Web::Get("http://127.0.0.1:1/")).error.empty());
    EXPECT_FALSE(Wait(Web::Get("file:///etc/hostname")).ok);

    Settings::Set("network", "none");
    auto offlineCall = Web::Get(address + "/slow");
    EXPECT_TRUE(offlineCall->IsBusy());
    EXPECT_EQ(Wait(offlineCall).error, "no network");
    EXPECT_EQ(NetworkNow(), Network::None);
    Settings::Set("network", "auto");
}

std::string Compress(const std::string& text) {
    std::string compressed(compressBound(text.size()), '\0');
    uLongf size = compressed.size();
    compress(reinterpret_cast<Bytef*>(compressed.data()), &size, reinterpret_cast<const Bytef*>(text.data()),
             text.size());
    return compressed.substr(0, size);
}

TEST_F(WebTest, TheSizeLimitHoldsForCompressedAndUnpackedAnswers) {
    std::string body;
    bool sendsCompressed = false;
    server.Get("/long", [&](const httplib::Request&, httplib::Response& response) {
        if (sendsCompressed) response.set_header("Content-Encoding", "deflate");
        // Binary, because the library may compress texts itself.
        response.set_content(sendsCompressed ? Compress(body) : body, "application/octet-stream");
    });
    for (auto [size, isCompressed, isOk] : {std::tuple(1000, false, true),
                                            {1001, false, false},
                                            {1000, true, true},
                                            {50'000'000, true, false}}) {
        SCOPED_TRACE(size);
        body.assign(static_cast<size_t>(size), 'x');
        sendsCompressed = isCompressed;
        WebAnswer answer = Wait(Web::Get(address + "/long", {}, {.bytes = 1000}));
        EXPECT_EQ(answer.ok, isOk) << answer.error;
        EXPECT_EQ(answer.body.size(), isOk ? 1000 : 0);
        EXPECT_EQ(answer.error, isOk ? "" : "the answer is longer than 1000 bytes");
    }
}

TEST_F(WebTest, DownloadsContinueWhereTheyStopped) {
    std::string file = Application::DataFolder() + "/download";
    std::filesystem::remove(file);
    EXPECT_TRUE(Wait(Web::Download(address + "/file", file)).ok);
    EXPECT_EQ(ReadFile(file), "0123456789");

    WriteFile(file, "abcd"); // left by an interrupted download
    auto call = Web::Download(address + "/file", file);
    EXPECT_TRUE(Wait(call).ok) << call->Answer().error;
    EXPECT_EQ(ReadFile(file), "abcd456789");
    EXPECT_EQ(call->BytesDone(), 6);

    EXPECT_FALSE(Wait(Web::Download(address + "/nothing", file)).ok);
    EXPECT_EQ(ReadFile(file), "abcd456789");

    for (const std::string path : {"/file", "/streamed"}) {
        WriteFile(file, "of a longer version"); // from which the server can't continue
        EXPECT_FALSE(Wait(Web::Download(address + path, file)).ok) << path;
        EXPECT_TRUE(Wait(Web::Download(address + path, file)).ok) << "the next one starts over";
        EXPECT_EQ(ReadFile(file), "0123456789");
    }
}

TEST_F(WebTest, AnUnknownCertificateIsRefused) {
    EXPECT_EQ(
        std::system(
            ("cd " + Application::DataFolder() +
             " && openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=127.0.0.1 -days 2 -keyout key.pem "
             "-out certificate.pem 2>/dev/null")
                .c_str()),
        0);
    std::string folder = Application::DataFolder();
    httplib::SSLServer fakeServer((folder + "/certificate.pem").c_str(), (folder + "/key.pem").c_str());
    fakeServer.set_keep_alive_max_count(1);
    fakeServer.Get("/", [](const httplib::Request&, httplib::Response& response) {
        response.set_content("hello", "text/plain");
    });
    int port = fakeServer.bind_to_any_port("127.0.0.1");
    std::thread fakeServerThread([&] { fakeServer.listen_after_bind(); });
    WebAnswer answer = Wait(Web::Get("https://127.0.0.1:" + std::to_string(port) + "/"));
    EXPECT_FALSE(answer.ok);
    EXPECT_NE(answer.error.find("certificate"), std::string::npos) << answer.error;
    fakeServer.stop();
    fakeServerThread.join();
}

} // namespace
