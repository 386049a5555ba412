// Plays one hunt after another without drawing, through the same windows as a player:
//
//     HuntRunner runner(7);
//     HuntResult hunt = runner.Hunt({.ground = 2, .hunter = HunterKind::Hasty, .skill = 40});
//
// Throws if a hunt hangs or a window doesn't open.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "game/duel/hunter/Hand.h"
#include "tools/src/shared/RealGame.h"

namespace game {
struct BattleRecoderInfo;
}

struct HuntPlan {
    int ground = 1;
    int mission = 0; // 0 = a random one of the ground
    game::HunterKind hunter{};
    int skill = 50;
    engine::Vector2 slide{0};    // for `Blind`: how far the finger slides, in pixels of a screen 1280 wide
    float maxSecondsToLift = 60; // until the hunter raises the rifle
    float maxSecondsToAim = 60;  // in the scope, for each shot
    int rifle = 0;               // 0 = the equipped one
    bool paysFee = false;        // if false, the player is given the fee first
    std::function<void(const game::BattleRecoderInfo&)> onPlayerTurn;
};

// How long the rival's turns are for the player who watches them. In seconds, unaffected by slow motion. The
// rival is idle while its rifle is down; `longestIdleSeconds` is the longest idle time without a break.
struct RivalTurnTimes {
    std::map<int, double> secondsByNode;
    double idleSeconds = 0, longestIdleSeconds = 0;
    void Add(int node, double seconds, bool isIdle);

  private:
    double currentIdleSeconds_ = 0;
};

struct HuntResult {
    int result = 0; // 1 won, 0 draw, -1 lost
    bool rivalWasToWin = false;
    double seconds = 0; // of the game's clock
    int score = 0, rivalScore = 0;
    float rivalTarget = 0; // the rival's planned score: at least this if `rivalWasToWin`, else at most
    int mission = 0;
    std::vector<int> turnScores, rivalTurnScores;
    bool playerHadLastTurn = false;
    RivalTurnTimes rivalTurnTimes;
    int kills = 0, hearts = 0, brains = 0; // `hearts` and `brains`: kills by a hit in that organ
};

struct RivalPlay {
    int listedScore = 0; // by which the game finds this play; in plays for newcomers, it isn't the real one
    int score = 0;       // the real one
};

class HuntRunner {
  public:
    explicit HuntRunner(uint64_t seed, std::string pictureFolder = "build/hunts-pictures");
    HuntResult Hunt(const HuntPlan& plan);
    void GrantRifle(int id, int level);
    std::vector<RivalPlay> RivalPlays(int mission); // all matches that the rival can replay there
    void Wait(double seconds);                      // waits on the main screen
    void Film(float intervalSeconds);               // from now on, takes pictures through the scope

  private:
    void WaitUntil(const std::function<bool()>& isOver, const char* activity);
    void TapNode(const char* nodePath);
    static engine::Routine TakeScopePictures(engine::Program& program, float intervalSeconds);

    RivalTurnTimes rivalTurnTimes_; // in this hunt
    RealGame game_;
};
