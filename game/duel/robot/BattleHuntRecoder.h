// Plays the robot's turn: the recorded touches go through the input that the player's finger uses, each once
// its animal has come as far on its route as it had then.
//
// It can also write down the player's turns in the same form, for whoever asks by `SaveData`.
#pragma once

#include <functional>
#include <optional>

#include "engine/frame/Routine.h"
#include "game/battle/BattleController.h"
#include "game/battle/RecordedPlays.h"
#include "game/data/config/WorldTables.h"

namespace game {

class AimInput;

class BattleHuntRecoder : public IBattleCtrl {
  public:
    ~BattleHuntRecoder() override { Stop(); }

    // ---- Told by the match, of both sides ----
    void OnBattleStart(bool isPlayer, const NodeInfo& node); // a turn begins
    void OnPlayerShoot(const HuntShootMath& math, const HuntShootScore& score);
    void OnPlayerEnd(const std::vector<AiHitShootInfo>& animals); // it is over
    void OnRestart(const LevelInfo& level) override;
    void OnExit(OutGameStation) override { Stop(); }

    // Nothing is left of the robot's recorded turn.
    bool HasShotAll() const { return promised_ && shotsLeft_ == 0; }

    std::function<void(const BattleRecoderInfo&)> SaveData;

  private:
    void Stop();
    static Routine Play(BattleRecoderInfo turn);
    static Routine AimHimself(HuntingAiLevel level);

    void BeginRecord(const NodeInfo& node);
    void OnRecordDragDown(Vector2 at);
    void OnRecordDrag(Vector2 at) { Note(at, false); }
    void OnRecordDragFire(Vector2 at);
    void OnRecordDragCancle(Vector2);
    void Note(Vector2 at, bool always); // where the crosshair is, on the time of each animal's route
    BRShootInfo TakeShot(const Ref<AIBase>& animal);

    int level_ = 0;
    RoutineHandle playing_;
    std::optional<int> promised_; // what the robot's turn scored when it was recorded
    std::ptrdiff_t shotsLeft_ = 0;

    std::optional<BattleRecoderInfo> record_; // of the player's turn
    Ref<AimInput> input_;
    using Samples = std::vector<std::vector<double>>;
    std::vector<std::pair<Ref<AIBase>, Samples>> touch_; // the one under way, for each animal
    Vector2 last_{0};
    float zoom_ = 0;     // of the scope, in degrees
    bool flies_ = false; // its bullet
};

} // namespace game
