// Plays the robot's turn: the recorded touches go through the input that the player's finger uses, each once
// its animal has come as far on its route as it had then.
//
// It can also write down the player's turns in the same form, for whoever asks by `SaveData`.
#pragma once

#include <functional>

#include "game/battle/BattleController.h"
#include "game/battle/RecordedPlays.h"

namespace game {

class AimInput;

class BattleHuntRecoder : public IBattleCtrl {
  public:
    // ---- Told by the match, of both sides ----
    void OnBattleStart(bool isPlayer, const NodeInfo& node); // a turn begins
    void OnPlayerShoot(const HuntShootMath& math, const HuntShootScore& score);
    void OnPlayerEnd(const std::vector<AiHitShootInfo>& animals); // it is over
    void OnRestart(const LevelInfo& level) override;
    void OnExit(OutGameStation station) override;

    std::function<void(const BattleRecoderInfo&)> SaveData;
};

} // namespace game
