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

double Since(Clock::time_point begin) {
    return std::chrono::duration<double, std::milli>(Clock::now() - begin).count();
}

double Median(std::vector<double> all) {
    std::ranges::nth_element(all, all.begin() + static_cast<long>(all.size() / 2));
    return all[all.size() / 2];
}

// The game of a player above the first tiers, after a whole season. Some 400 rows of the player's data are
// uploaded. Nothing is drawn.
class Season {
  public:
    Season() {
        Start();
        Table<HunterPlayerData>().UpdateAll(nullptr, {"PlayerRank", "Guide"}, {107, 1});
        Fill<HunterPlayerLevelScoreData>(200);
        Fill<PlayerUsedCDKeyData>(200);
        Start();
    }

    void Start() {
        game_.reset();
        game_.emplace(RealGame::Options{
            .folder = folder_.path, .desk = true, .waits = false, .run = {.offscreen = true}});
        waited_ = 0;
        last_ = Clock::now();
        for (int i = 0; !GamePlay::Instance() || !GamePlay::Instance()->AllInitComplete; ++i) {
            if (i > 2000) throw std::runtime_error("the game doesn't start");
            const std::string& step = ProgressTipTools::Instance().currentTip();
            const bool waits = step.starts_with("Signin.") || step == "CultivateSystem.Init";
            const auto begin = last_;
            Frame();
            if (waits) waited_ += std::chrono::duration<double, std::milli>(last_ - begin).count();
        }
    }
    double WaitedForServer() const { return waited_; }

    // Runs the next frame when it is due, 60 a second, with one change of the player's data. Returns how long
    // the frame takes, in milliseconds.
    double Frame() {
        std::this_thread::sleep_until(last_ + std::chrono::microseconds(16'667));
        const auto begin = Clock::now();
        if (GamePlay::Instance() && GamePlay::Instance()->AllInitComplete)
            Table<HunterPlayerData>().Update(nullptr, "HunterCurrency", ++gold_);
        game_->program.runtime.Step(std::chrono::duration<double>(begin - last_).count());
        last_ = begin;
        return Since(begin);
    }

  private:
    template <class T>
    static void Fill(int count) {
        std::vector<std::shared_ptr<T>> rows;
        for (int i = 0; i < count; ++i) rows.push_back(std::make_shared<T>());
        Table<T>().InsertAll(rows);
    }

    const DataFolder folder_;
    std::optional<RealGame> game_;
    Clock::time_point last_;
    int gold_ = 0;
    double waited_ = 0; // milliseconds
};

double WaitAtTheStart() {
    Season season;
    std::vector<double> waits;
    for (int i = 0; i < 9; ++i) {
        season.Start();
        waits.push_back(season.WaitedForServer());
    }
    return Median(waits);
}

// Returns by how much the slowest frame of an upload is slower than the slowest of as many other frames.
double FrameDelayedByUpload() {
    Season season;
    for (int i = 0; i < 120; ++i) season.Frame();
    std::vector<double> with, without;
    for (int i = 0; i < 40; ++i) {
        double slowest = 0, usual = 0;
        int frames = 0;
        std::string code;
        ArchiveSender::Instance().Send(
            [&](const SentArchive& sent) { code = sent.code + sent.message + "!"; });
        for (; code.empty(); ++frames) slowest = std::max(slowest, season.Frame());
        if (code != "200!") throw std::runtime_error("the upload failed: " + code);
        for (; frames > 0; --frames) usual = std::max(usual, season.Frame());
        with.push_back(slowest);
        without.push_back(usual);
    }
    return Median(with) - Median(without);
}

double OpeningOfAChest() {
    Season season;
    HuntingChest chest = *Row<HuntingChest>(120101);
    chest.pondCards1 = 10;
    std::vector<double> openings;
    for (int i = 0; i < 40; ++i) {
        const auto begin = Clock::now();
        Chests().OpenChest(chest);
        openings.push_back(Since(begin));
        // The game now reports the chest and uploads the profile, which isn't measured here.
        for (int frame = 0; frame < 5; ++frame) season.Frame();
    }
    return Median(openings);
}

} // namespace

static const Figure kWait("waiting at the start for a server on this machine", 150, WaitAtTheStart);
static const Figure kUpload("by how much an upload lengthens a frame", 1, FrameDelayedByUpload);
static const Figure kChest("opening a chest of ten cards and saving them", 6, OpeningOfAChest);
