// However a game server answers, and if it doesn't, the caller gets exactly one result.
#include "game/http/ServerCall.h"

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/services/Settings.h"
#include "game/spare/http/HttpArgs.h"
#include "tests/core/Root.h"

using namespace game;

namespace {

struct ServerCallTest : testing::Test {
    Runtime runtime;
    std::vector<ServerAnswer> answers;
    ServerCall::Then onAnswer = [this](const ServerAnswer& answer) { answers.push_back(answer); };
};

TEST_F(ServerCallTest, ReturnsOneResultForEachAnswer) {
    const struct {
        WebReply reply;
        bool ok;
        std::string code, data;
        float seconds;
    } cases[] = {
        {{.body = R"({"code": "200", "data": {"open": true}})", .seconds = 3},
         true,
         "200",
         R"({"open":true})",
         3},
        {{.body = R"({"code": 200, "token": "t"})"}, true, "200", R"({"code":200,"token":"t"})", 0},
        {{.body = R"({"code": "-1", "msg": "sign in again", "data": null})"}, false, "-1", "null", 0},
        {{.body = R"({"code": "200", "da)"}, false, "", "null", 0},
        {{.body = R"(["200"])"}, false, "", "null", 0},
        {{.body = R"({"code": "200", "data": 1e999})"}, false, "", "null", 0},
        {{.body = R"({"code": "200", "data": ")" + std::string(2000, 'x') + "\"}"}, false, "", "null", 0},
        {{.body = R"({"code": "200", "data": )" + std::string(400, '[') + std::string(400, ']') + "}"},
         false,
         "",
         "null",
         0},
        {{.status = 500, .body = R"({"code": "200"})"}, false, "", "null", 0},
        {{.body = R"({"code": "200"})", .seconds = 12}, false, "", "null", 5},
        {{.silent = true}, false, "", "null", 5},
    };
    for (const auto& [reply, ok, code, data, seconds] : cases) {
        SCOPED_TRACE(reply.body.substr(0, 60));
        Web::AnswerFrom(Settings::Text("server.address"), [&reply](const WebRequest&) { return reply; });
        answers.clear();
        ServerCall::Get("api/v1/rank/season", {}, onAnswer, {.seconds = 5, .bytes = 1000});
        EXPECT_TRUE(answers.empty());
        double callTime = Time::realTime;
        while (answers.empty() && Time::realTime < callTime + 40) runtime.Step();
        EXPECT_NEAR(Time::realTime - callTime, seconds, 0.1);
        runtime.Run(20);
        ASSERT_EQ(answers.size(), 1u);
        EXPECT_EQ(answers[0].ok, ok);
        EXPECT_EQ(answers[0].code, code);
        EXPECT_EQ(answers[0].data.dump(), data);
        EXPECT_EQ(answers[0].message.empty(), ok);
    }
}

TEST_F(ServerCallTest, SendsTheSessionAndEscapesWhatPlayersWrite) {
    Root::AddToScene();
    GamePlay::Instance()->ServerToken = "secret";
    std::string received;
    Web::AnswerFrom(Settings::Text("server.address"), [&](const WebRequest& request) {
        received = request.path + " " + request.body;
        for (const auto& [name, value] : request.headers) received += " " + name + ": " + value;
        return WebReply();
    });
    ServerCall::Get("redeem", {{"code", "a&b=c"}, {"n", "1"}}, {});
    EXPECT_EQ(received, "redeem?code=a%26b%3Dc&n=1  Authorization: Bearer secret");
    ServerCall::PostForm("login", {{"uid", "ö 1"}}, {}, {.signedIn = false});
    EXPECT_EQ(received, "login uid=%C3%B6%201");
    ServerCall::PostJson("archive", {{"gold", 5}}, {}, {.signedIn = false});
    EXPECT_EQ(received, R"(archive {"gold":5} Content-Type: application/json)");
}

TEST_F(ServerCallTest, ARefusalEndsOnlyTheSessionThatAsked) {
    Root::AddToScene();
    std::string& session = GamePlay::Instance()->ServerToken;
    Web::AnswerFrom(Settings::Text("server.address"),
                    [](const WebRequest&) { return WebReply{.body = R"({"code": "-1"})", .seconds = 1}; });
    for (auto [newSession, code] : {std::pair("old", "-1"), {"", "-1"}, {"new", ""}}) {
        session = "old";
        ServerCall::Get("api/v1/user/bind", {}, onAnswer);
        session = newSession;
        runtime.Run(2);
        EXPECT_EQ(answers.back().code, code) << newSession;
    }
}

TEST(HttpArgsTest, KeepTheFirstValueOfEachNameAsText) {
    HttpArgs args;
    EXPECT_EQ(NetWorkHttp::CombineGetUrl("a", args.Paramaters()), "a");
    args.AddArgs("id", "x y");
    args.AddArgs("id", 7);
    args.AddArgs("all", true);
    args.AddArgs("n", 1.5);
    args.AddArgs("list", std::vector{1, 2});
    args.RemoveArgs("all");
    EXPECT_EQ(NetWorkHttp::CombineGetUrl("a", args.Paramaters()), "a?id=x%20y&n=1.5&list=%5B1%2C2%5D");
}

TEST(AnswerTest, HoldsNumbersAsNumbersOrTexts) {
    const auto record = nlohmann::ordered_json::parse(
        R"({"a": 500, "b": "500", "c": 5.0, "d": -3, "e": 1e300, "f": "9999999999", "g": 5.5, "h": [1]})");
    const std::pair<const char*, int64_t> expected[] = {{"a", 500},  {"b", 500},  {"c", 5}, {"d", 0},
                                                        {"e", 1000}, {"f", 1000}, {"g", 0}, {"h", 0}};
    for (const auto& [name, number] : expected) EXPECT_EQ(NumberIn(record, name, 1000), number) << name;
    EXPECT_EQ(TextIn(record, "a") + TextIn(record, "b") + TextIn(record, "h"), "500500");
    EXPECT_EQ(NumberIn(record["h"], "a", 1000), 0);
}

} // namespace
