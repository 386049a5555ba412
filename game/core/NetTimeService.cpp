#include "game/core/NetTimeService.h"

#include <nlohmann/json.hpp>

#include "engine/base/Log.h"
#include "engine/services/Settings.h"
#include "engine/services/Web.h"
#include "game/core/GamePlay.h"
#include "game/core/TimeUtil.h"
#include "game/online/NetWorkHttp.h"

namespace game {

namespace {
constexpr int kTries = 5;
constexpr int kTimeout = 10; // seconds
} // namespace

AsyncLoadProcess NetTimeService::Init(AsyncLoadProcess process) {
    process.Reset();
    GetServerTime();
    GamePlay::Instance()->OnBackApplication.Add(this, &NetTimeService::OnBackApplication);
    process.SetComplete();
    return process;
}

void NetTimeService::GetServerTime() {
    fetch_.Stop();
    fetch_ = StartCoroutine(Fetch());
}

Routine NetTimeService::Fetch() {
    co_await NextFrame();
    for (triesLeft_ = kTries; triesLeft_ > 0;) {
        if (engine::NetworkNow() == engine::Network::None) {
            co_await Seconds(4); // costs no try
            continue;
        }
        NetWorkHttp::Instance().Get(
            engine::Settings::Text("time.address") + "/ServerTime/",
            [this](const std::string& reply) {
                triesLeft_ = 0;
                OnAnswer(reply);
            },
            [this](const std::string& error) {
                --triesLeft_;
                engine::Log::Info("the time server doesn't answer: " + error);
            },
            kTimeout);
        co_await Seconds(1);
    }
}

void NetTimeService::OnAnswer(const std::string& reply) {
    auto json = nlohmann::json::parse(reply, nullptr, false);
    std::string time;
    if (json.is_object() && json.contains("data") && json["data"].is_object() &&
        json["data"].contains("currentTime") && json["data"]["currentTime"].is_string())
        time = json["data"]["currentTime"];
    if (!TimeUtil::SetServerTs(time)) engine::Log::Error("the time server's answer holds no time: " + reply);
}

} // namespace game
