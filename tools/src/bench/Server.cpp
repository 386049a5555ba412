// Measures how much time the game server costs the player: the wait at the start, and the frames while the
// player's progress is uploaded. As in play, the game runs in real time and reaches the server over a port.
#include <algorithm>
#include <chrono>
#include <optional>
#include <stdexcept>
#include <thread>
#include <vector>

#include "game/account/cloud/ArchiveSender.h"
#include "game/core/GamePlay.h"
#include "game/core/ProgressTipTools.h"
#include "game/data/Rows.h"
#include "game/data/player/HuntingTables.h"
#include "game/data/player/ShopTables.h"
#include "game/data/player/TaskTables.h"
#include "game/player/CultivateSystem.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "tools/src/bench/DataFolder.h"
#include "tools/src/bench/Figure.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

using Clock = std::chrono::steady_clock;

double MillisecondsSince(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

double Median(std::vector<double> values) {
    std::ranges::nth_element(values, values.begin() + static_cast<long>(values.size() / 2));
    return values[values.size() / 2];
}

// The game of a player above the first tiers, after a whole season. Some 400 rows of the player's data are
// uploaded. Nothing is drawn.
class VeteranGame {
  public:
    VeteranGame() {
        StartGame();
        Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "Guide"}, {107, 1});
        AddRows<HunterPlayerLevelScoreData>(200);
        AddRows<PlayerUsedCDKeyData>(200);
        StartGame();
    }

    void StartGame() {
        game_.reset();
        game_.emplace(RealGame::Options{
            .folder = folder_.path, .desk = true, .waits = false, .run = {.offscreen = true}});
        serverWait_ = 0;
        latestFrameStart_ = Clock::now();
        for (int i = 0; !GamePlay::Instance() || !GamePlay::Instance()->AllInitComplete; ++i) {
            if (i > 2000) throw std::runtime_error("the game doesn't start");
            const std::string& startUpStep = ProgressTipTools::Instance().currentTip();
            const bool isWaitingForServer =
                startUpStep.starts_with("Signin.") || startUpStep == "CultivateSystem.Init";
            const auto previousFrameStart = latestFrameStart_;
            RunFrame();
            if (isWaitingForServer)
                serverWait_ +=
                    std::chrono::duration<double, std::milli>(latestFrameStart_ - previousFrameStart).count();
        }
    }
    double ServerWait() const { return serverWait_; }

    // Runs the next frame when it is due, 60 a second, with one change of the player's data. Returns how long
    // the frame takes, in milliseconds.
    double RunFrame() {
        std::this_thread::sleep_until(latestFrameStart_ + std::chrono::microseconds(16'667));
        const auto frameStart = Clock::now();
        if (GamePlay::Instance() && GamePlay::Instance()->AllInitComplete)
            Table<HunterPlayerData>().Update(nullptr, "HunterCurrency", ++gold_);
        game_->program.runtime.Step(std::chrono::duration<double>(frameStart - latestFrameStart_).count());
        latestFrameStart_ = frameStart;
        return MillisecondsSince(frameStart);
    }

  private:
    template <class T>
    static void AddRows(int count) {
        std::vector<std::shared_ptr<T>> rows;
        for (int i = 0; i < count; ++i) rows.push_back(std::make_shared<T>());
        Table<T>().InsertAll(rows);
    }

    const DataFolder folder_;
    std::optional<RealGame> game_;
    Clock::time_point latestFrameStart_;
    int gold_ = 0;
    double serverWait_ = 0; // milliseconds
};

double ServerWaitAtStart() {
    VeteranGame game;
    std::vector<double> waitTimes;
    for (int i = 0; i < 9; ++i) {
        game.StartGame();
        waitTimes.push_back(game.ServerWait());
    }
    return Median(waitTimes);
}

// Returns by how much the slowest frame of an upload is slower than the slowest of as many other frames.
double UploadFrameDelay() {
    VeteranGame game;
    for (int i = 0; i < 120; ++i) game.RunFrame();
    std::vector<double> uploadFrameTimes, otherFrameTimes;
    for (int i = 0; i < 40; ++i) {
        double slowestUploadFrame = 0, slowestOtherFrame = 0;
        int frameCount = 0;
        std::string reply;
        ArchiveSender::Instance().Send(
            [&](const SentArchive& archive) { reply = archive.code + archive.message + "!"; });
        for (; reply.empty(); ++frameCount)
            slowestUploadFrame = std::max(slowestUploadFrame, game.RunFrame());
        if (reply != "200!") throw std::runtime_error("the upload failed: " + reply);
        for (; frameCount > 0; --frameCount) slowestOtherFrame = std::max(slowestOtherFrame, game.RunFrame());
        uploadFrameTimes.push_back(slowestUploadFrame);
        otherFrameTimes.push_back(slowestOtherFrame);
    }
    return Median(uploadFrameTimes) - Median(otherFrameTimes);
}

double ChestOpeningTime() {
    VeteranGame game;
    HuntingChest chest = *Row<HuntingChest>(120101);
    chest.pondCards1 = 10;
    std::vector<double> durations;
    for (int i = 0; i < 40; ++i) {
        const auto start = Clock::now();
        Chests().OpenChest(chest);
        durations.push_back(MillisecondsSince(start));
        // The game now reports the chest and uploads the profile, which isn't measured here.
        for (int frame = 0; frame < 5; ++frame) game.RunFrame();
    }
    return Median(durations);
}

} // namespace

static const Figure startWaitFigure("waiting at the start for a server on this machine", 150,
                                    ServerWaitAtStart);
static const Figure uploadFigure("by how much an upload lengthens a frame", 1, UploadFrameDelay);
static const Figure chestFigure("opening a chest of ten cards and saving them", 6, ChestOpeningTime);
