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

struct PackedArchive {
    std::string archive, timeStamp, compressedArchive; // empty when there is nothing to send
};

// Runs on another thread.
PackedArchive PackArchive(const std::string& requestedArchive, const std::string& newTimeStamp,
                          const std::function<std::string()>& readProgress) {
    PackedArchive packedArchive;
    Guarded("packing the player's progress", nullptr, [&] {
        const std::string archive = requestedArchive.empty() ? readProgress() : requestedArchive;
        packedArchive = {archive, requestedArchive.empty() ? newTimeStamp : StampOf(requestedArchive),
                         CompressTools::CompressString(archive)};
    });
    return packedArchive;
}

} // namespace

void ArchiveSender::Send(Callback onSent) {
    Send({}, std::move(onSent));
}

void ArchiveSender::Send(std::string archive, Callback onSent) {
    requests_.push_back({std::move(archive), ServerCall::PlayerId(), std::move(onSent)});
    if (!std::exchange(isSending_, true)) StartCoroutine(SendRequests());
}

Routine ArchiveSender::SendRequests() {
    while (!requests_.empty()) {
        // One upload answers all equal requests.
        const Request nextRequest{requests_.front().archive, requests_.front().playerId, {}};
        std::vector<Callback> callbacks;
        std::erase_if(requests_, [&](Request& request) {
            if (request.archive != nextRequest.archive || request.playerId != nextRequest.playerId)
                return false;
            callbacks.push_back(std::move(request.onSent));
            return true;
        });
        SentArchive uploadResult;
        co_await Upload(nextRequest, uploadResult);
        for (const Callback& onSent : callbacks)
            if (onSent) onSent(uploadResult);
    }
    isSending_ = false;
}

Routine ArchiveSender::Upload(const Request& request, SentArchive& uploadResult) {
    if (!HUtils::isNetworking()) {
        uploadResult.message = Words("download01");
        co_return;
    }
    if (!GamePlay::Instance()->ServerLoginSuccess) {
        uploadResult.message = "No Sign";
        co_return;
    }
    const std::string timeStamp = std::to_string(Util::ConvertDateTimeToUnixTime());
    std::future<PackedArchive> packingTask = std::async(std::launch::async, PackArchive, request.archive,
                                                        timeStamp, DataMgr::PlayerSql2JsonTask(timeStamp));
    if (Time::simulated) packingTask.wait(); // so that the result doesn't depend on the machine's speed
    co_await Until(
        [&] { return packingTask.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    PackedArchive packedArchive = packingTask.get();
    if (packedArchive.compressedArchive.empty()) co_return;

    const auto hasPlayerChanged = [&] {
        if (request.playerId == ServerCall::PlayerId()) return false;
        uploadResult.message = "another player has signed in";
        return true;
    };
    co_await OwnStamps::Add(packedArchive.timeStamp);
    if (hasPlayerChanged()) co_return;
    auto pendingAnswer = std::make_shared<std::optional<ServerAnswer>>();
    ServerCall::PostForm(ConstKey::url_Server_CloudSql,
                         {{"id", ServerCall::PlayerId()}, {"content", packedArchive.compressedArchive}},
                         [pendingAnswer](const ServerAnswer& answer) { *pendingAnswer = answer; });
    co_await Until([pendingAnswer] { return pendingAnswer->has_value(); });
    if (hasPlayerChanged()) co_return;
    uploadResult.code = (*pendingAnswer)->code;
    uploadResult.message = (*pendingAnswer)->message;
    if (uploadResult.code == "-1") GamePlay::Instance()->ResetLoginAllInfo();
    if (!uploadResult.ok()) co_return;
    OwnStamps::Confirm(packedArchive.timeStamp);
    uploadResult.archive = std::move(packedArchive.archive);
}

} // namespace game
