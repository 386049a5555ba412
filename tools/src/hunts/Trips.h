// A game without pictures that goes hunting again and again, through the same windows as a player:
//
//     Trips trips(7);
//     Trip trip = trips.Hunt({.ground = 2, .hunter = HunterKind::Hasty, .skill = 40});
//
// What can't be done throws: a hunt that hangs, a window that doesn't come.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/duel/hunter/Hand.h"
#include "tools/src/shared/RealGame.h"

namespace game {
struct BattleRecoderInfo;
}

struct Plan {
    int ground = 1;
    int mission = 0; // 0: any of the ground's
    game::HunterKind hunter{};
    int skill = 50;
    engine::Vector2 slide{0}; // of a blind one's finger, always the same, in pixels of a picture 1280 wide
    float liftsWithin = 60;   // seconds at most until he lifts the rifle
    int rifle = 0;            // 0: the one in his hand
    bool paysFee = false;     // else he is given it
    std::function<void(const game::BattleRecoderInfo&)> record; // gets each of his turns
};

// What the player sees of the robot's turns, in his own time.
struct RobotsTurns {
    double seconds = 0, idle = 0, longest = 0; // idle: an empty view from the stand, rifle down
    void Look(double passed, bool isIdle);

  private:
    double idles_ = 0; // at this moment
};

struct Trip {
    int result = 0; // 1 won, 0 draw, -1 lost
    bool robotWasToWin = false;
    double seconds = 0; // of the game's clock
    int score = 0, robotScore = 0;
    float robotTarget = 0; // the score that it was to stay above or below
    int mission = 0;
    std::vector<int> turns, robotTurns; // what each of them scored
    bool playerWasLast = false;
    RobotsTurns robotsPace;
    int kills = 0, hearts = 0, brains = 0; // the last two: by one shot there
};

struct RobotsPlay {
    int place = 0; // by which the choice finds it
    int points = 0;
};

class Trips {
  public:
    explicit Trips(uint64_t seed, std::string pictures = "build/hunts-pictures");
    Trip Hunt(const Plan& plan);
    void GrantRifle(int id, int level);
    std::vector<RobotsPlay> RobotsPlays(int mission); // all matches that he can repeat there
    void Pass(double seconds);                        // on the main screen
    void Film(float every); // from now on: a picture every so many seconds in a scope

  private:
    void Until(const std::function<bool()>& over, const char* what);
    void Tap(const char* node);
    static engine::Routine TakePictures(engine::Program& program, float every);

    RobotsTurns robotsPace_; // in this hunt
    RealGame game_;
};
