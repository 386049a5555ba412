#include "game/account/cloud/ArchiveSender.h"

#include <chrono>
#include <future>
#include <optional>

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"
#include "game/account/cloud/Archives.h"
#include "game/core/ConstKey.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/data/CompressTools.h"
#include "game/data/DataMgr.h"
#include "game/http/ServerCall.h"
#include "game/resources/HUtils.h"
#include "game/time/TimeUtil.h"

namespace game {

namespace {

struct Packed {
    std::string text, stamp, content; // empty when there is nothing to send
};

// Runs on another thread.
Packed Pack(const std::string& given, const std::string& stamp, const std::function<std::string()>& read) {
    Packed packed;
    Guarded("packing the player's progress", nullptr, [&] {
        const std::string text = given.empty() ? read() : given;
        packed = {text, given.empty() ? stamp : StampOf(given), CompressTools::CompressString(text)};
    });
    return packed;
}

} // namespace

void ArchiveSender::Send(Callback then) {
    Send({}, std::move(then));
}

void ArchiveSender::Send(std::string archive, Callback then) {
    requests_.push_back({std::move(archive), ServerCall::PlayerId(), std::move(then)});
    if (!std::exchange(isWorking_, true)) StartCoroutine(SendAll());
}

Routine ArchiveSender::SendAll() {
    while (!requests_.empty()) {
        // One upload answers all equal requests.
        const Request next{requests_.front().archive, requests_.front().player, {}};
        std::vector<Callback> callbacks;
        std::erase_if(requests_, [&](Request& request) {
            if (request.archive != next.archive || request.player != next.player) return false;
            callbacks.push_back(std::move(request.then));
            return true;
        });
        SentArchive result;
        co_await Upload(next, result);
        for (const Callback& then : callbacks)
            if (then) then(result);
    }
    isWorking_ = false;
}

Routine ArchiveSender::Upload(const Request& request, SentArchive& result) {
    if (!HUtils::isNetworking()) {
        result.message = Words("download01");
        co_return;
    }
    if (!GamePlay::Instance()->ServerLoginSuccess) {
        result.message = "No Sign";
        co_return;
    }
    const std::string stamp = std::to_string(Util::ConvertDateTimeToUnixTime());
    std::future<Packed> packing =
        std::async(std::launch::async, Pack, request.archive, stamp, DataMgr::PlayerSql2JsonTask(stamp));
    if (Time::simulated) packing.wait(); // so that the result doesn't depend on the machine's speed
    co_await Until([&] { return packing.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    Packed packed = packing.get();
    if (packed.content.empty()) co_return;

    const auto hasPlayerChanged = [&] {
        if (request.player == ServerCall::PlayerId()) return false;
        result.message = "another player has signed in";
        return true;
    };
    co_await OwnStamps::Note(packed.stamp);
    if (hasPlayerChanged()) co_return;
    auto answer = std::make_shared<std::optional<ServerAnswer>>();
    ServerCall::PostForm(ConstKey::url_Server_CloudSql,
                         {{"id", ServerCall::PlayerId()}, {"content", packed.content}},
                         [answer](const ServerAnswer& received) { *answer = received; });
    co_await Until([answer] { return answer->has_value(); });
    if (hasPlayerChanged()) co_return;
    result.code = (*answer)->code;
    result.message = (*answer)->message;
    if (result.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
    if (!result.ok()) co_return;
    OwnStamps::Confirm(packed.stamp);
    result.text = std::move(packed.text);
}

} // namespace game
