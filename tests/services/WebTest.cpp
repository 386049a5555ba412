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
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!name || std::string_view(name) != "silent.example") return real(name, service, hints, found);
    std::this_thread::sleep_for(std::chrono::seconds(20));
    return EAI_AGAIN;
}

namespace {

struct WebTest : testing::Test {
    httplib::Server server;
    std::string address;
    std::thread serving;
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
        serving = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
    }
    ~WebTest() override {
        server.stop();
        serving.join();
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
    auto form = Web::PostForm(address + "/echo", {{"id", "a b&c=ö"}, {"content", "x+/="}}, {},
                              {.headers = {{"Authorization", "Bearer one\r\nEvil: two"}}});
    EXPECT_EQ(
        Wait(form).body,
        "application/x-www-form-urlencoded|Bearer oneEvil: two|id=a%20b%26c%3D%C3%B6&content=x%2B%2F%3D");
    auto json =
        Web::PostJson(address + "/echo", "{\"a\": 1}", {}, {.headers = {{"content-type", "text/html"}}});
    EXPECT_EQ(Wait(json).body, "application/json||{\"a\": 1}");
}

TEST_F(WebTest, AnUnresponsiveNameServerDelaysNoOtherCall) {
    const auto begun = std::chrono::steady_clock::now();
    const auto lost = Web::Get("http://silent.example/", {}, {.timeout = 0.2f});
    EXPECT_FALSE(Wait(lost).ok);
    EXPECT_TRUE(Wait(Web::Get(address + "/slow")).ok);
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(15));
}

TEST_F(WebTest, RequestsToThisMachineUseNoProxy) {
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    EXPECT_TRUE(Wait(Web::Get(address + "/file")).ok);
    unsetenv("http_proxy");
}

TEST_F(WebTest, AnswersEachCallOnceInALaterFrame) {
    int answers = 0;
    std::vector<Web::Call> calls;
    for (int i = 0; i < 30; ++i)
        calls.push_back(
            Web::Get(address + "/slow", [&](const WebAnswer& answer) { answers += answer.body == "late"; }));
    EXPECT_EQ(answers, 0);
    calls[0]->Cancel();
    for (const auto& call : calls) Wait(call);
    EXPECT_EQ(answers, 29);
}

TEST_F(WebTest, ReportsWhyACallFailed) {
    WebAnswer missing = Wait(Web::Get(address + "/nothing"));
    EXPECT_FALSE(missing.ok);
    EXPECT_EQ(missing.status, 404);
    EXPECT_EQ(missing.error, "HTTP/1.1 404 Not Found");

    auto late = Web::Get(address + "/slow", {}, {.timeout = 0.05f});
    EXPECT_FALSE(Wait(late).ok);
    EXPECT_EQ(late->Answer().status, 0);
    EXPECT_FALSE(Wait(Web::Get("http://127.0.0.1:1/")).error.empty());
    EXPECT_FALSE(Wait(Web::Get("file:///etc/hostname")).ok);

    Settings::Set("network", "none");
    auto cut = Web::Get(address + "/slow");
    EXPECT_TRUE(cut->IsBusy());
    EXPECT_EQ(Wait(cut).error, "no network");
    EXPECT_EQ(NetworkNow(), Network::None);
    Settings::Set("network", "auto");
}

std::string Packed(const std::string& text) {
    std::string packed(compressBound(text.size()), '\0');
    uLongf size = packed.size();
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(text.data()),
             text.size());
    return packed.substr(0, size);
}

TEST_F(WebTest, TheSizeLimitHoldsForCompressedAndUnpackedAnswers) {
    std::string body;
    bool packed = false;
    server.Get("/long", [&](const httplib::Request&, httplib::Response& response) {
        if (packed) response.set_header("Content-Encoding", "deflate");
        // Binary, because the library may compress texts itself.
        response.set_content(packed ? Packed(body) : body, "application/octet-stream");
    });
    for (auto [size, isPacked, ok] : {std::tuple(1000, false, true),
                                      {1001, false, false},
                                      {1000, true, true},
                                      {50'000'000, true, false}}) {
        SCOPED_TRACE(size);
        body.assign(static_cast<size_t>(size), 'x');
        packed = isPacked;
        WebAnswer answer = Wait(Web::Get(address + "/long", {}, {.bytes = 1000}));
        EXPECT_EQ(answer.ok, ok) << answer.error;
        EXPECT_EQ(answer.body.size(), ok ? 1000 : 0);
        EXPECT_EQ(answer.error, ok ? "" : "the answer is longer than 1000 bytes");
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

    for (const std::string source : {"/file", "/streamed"}) {
        WriteFile(file, "of a longer version"); // from which the server can't continue
        EXPECT_FALSE(Wait(Web::Download(address + source, file)).ok) << source;
        EXPECT_TRUE(Wait(Web::Download(address + source, file)).ok) << "the next one starts over";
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
    httplib::SSLServer liar((folder + "/certificate.pem").c_str(), (folder + "/key.pem").c_str());
    liar.set_keep_alive_max_count(1);
    liar.Get("/", [](const httplib::Request&, httplib::Response& response) {
        response.set_content("hello", "text/plain");
    });
    int port = liar.bind_to_any_port("127.0.0.1");
    std::thread lying([&] { liar.listen_after_bind(); });
    WebAnswer answer = Wait(Web::Get("https://127.0.0.1:" + std::to_string(port) + "/"));
    EXPECT_FALSE(answer.ok);
    EXPECT_NE(answer.error.find("certificate"), std::string::npos) << answer.error;
    liar.stop();
    lying.join();
}

} // namespace
