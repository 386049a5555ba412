#include "game/time/NetTimeService.h"

#include <nlohmann/json.hpp>

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/services/Settings.h"
#include "game/core/FormatText.h"
#include "game/core/GamePlay.h"
#include "game/http/NetWorkHttp.h"
#include "game/resources/HUtils.h"
#include "game/time/TimeUtil.h"

namespace game {

namespace {

constexpr int kMaxTries = 5;
constexpr int kTimeoutSeconds = 10;

// Returns the time from the server's answer {"data": {"currentTime": "2025-01-31 12:00:00"}}. Empty if the
// answer has another form.
std::string TimeFromReply(const std::string& reply) {
    auto json = nlohmann::json::parse(reply, nullptr, false);
    if (!json.is_object() || !json["data"].is_object() || !json["data"]["currentTime"].is_string()) return "";
    return json["data"]["currentTime"];
}

std::string SyncedTimeText() {
    return ToText(TimeUtil::GetLocalTimeNow(true, false));
}

} // namespace

AsyncLoadProcess NetTimeService::Init(AsyncLoadProcess process) {
    process.Reset();
    GetServerTime();
    GamePlay::Instance()->OnBackApplication.Add(this, &NetTimeService::OnBackApplication);
    process.SetComplete();
    return process;
}

// ---- Asking the server ----

void NetTimeService::GetServerTime() {
    IsServerTime = false;
    fetchRoutine_.Stop();
    fetchRoutine_ = StartCoroutine(FetchTime());
}

// Sends a request every second, until one is answered or five have failed. With a slow server, several
// requests are open at the same time. Late answers and failures are handled like any other, even if another
// request has succeeded or a new fetch has begun.
Routine NetTimeService::FetchTime() {
    co_await NextFrame();
    for (triesLeft_ = kMaxTries; triesLeft_ > 0;) {
        if (!HUtils::isNetworking()) {
            OnGetTimeFail("no net");
            co_await Seconds(4); // then looks for a network again, as often as necessary
            continue;
        }
        NetWorkHttp::Instance().Get(
            Settings::Text("time.address") + "/ServerTime/",
            [this](const std::string& reply) {
                triesLeft_ = 0;
                OnTimeReply(reply);
            },
            [this](const std::string& error) {
                OnGetTimeFail(error);
                --triesLeft_;
            },
            kTimeoutSeconds);
        co_await Seconds(1);
    }
    hasFetchEnded_ = true;
}

void NetTimeService::OnTimeReply(const std::string& reply) {
    hasFetchEnded_ = true;
    std::string serverTime = TimeFromReply(reply);
    if (!TimeUtil::SetServerTs(serverTime)) {
        Log::Error("the time server's answer contains no time: " + ForLog(reply));
        return OnGetTimeFail(reply.empty() ? "" : "no time");
    }
    Log::Info(FormatText("OnGetTimeSuc repeatTime:{0} result:{1}", triesLeft_, serverTime));
    IsServerTime = true;
    for (const TimeWaiter& waiter : std::exchange(timeWaiters_, {}))
        if (waiter.onSuccess) waiter.onSuccess(serverTime);
    for (const Answer& listener : std::exchange(successListeners_, {})) listener(serverTime);
    if (GetTimeSuccessCallBack) GetTimeSuccessCallBack();
}

// Waiters without a `onFailure` callback keep waiting.
void NetTimeService::OnGetTimeFail(const std::string& error) {
    Log::Info(FormatText("OnGetTimeFail repeatTime:{0} result:{1}", triesLeft_, error));
    for (TimeWaiter& waiter : std::exchange(timeWaiters_, {}))
        if (waiter.onFailure)
            waiter.onFailure(error);
        else
            timeWaiters_.push_back(std::move(waiter));
    if (GetTimeFailedCallBack) GetTimeFailedCallBack();
}

// ---- Waiting for the server's time ----

void NetTimeService::GetNetTime(Answer SucceTime, Answer FailTime) {
    if (TimeUtil::IsSync()) {
        if (SucceTime) SucceTime(SyncedTimeText());
    } else if (!hasFetchEnded_ && HUtils::isNetworking()) {
        timeWaiters_.push_back({std::move(SucceTime), std::move(FailTime)});
    } else if (FailTime) {
        FailTime(hasFetchEnded_ ? "" : "no net");
    }
}

void NetTimeService::RegSuccessNotify(Answer success) {
    if (TimeUtil::IsSync()) success(SyncedTimeText());
    successListeners_.push_back(std::move(success));
}

} // namespace game
