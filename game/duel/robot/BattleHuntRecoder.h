// Replays the rival's recorded turn through the input that the player's finger uses. Each touch comes when
// its animal has reached the same point of its route as in the recording.
//
// Also records the player's turns in the same format, if `SaveData` is set.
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
    ~BattleHuntRecoder() override { StopTurn(); }

    // ---- Called by the match, for both sides ----
    void OnBattleStart(bool isPlayersTurn, const NodeInfo& node); // a turn begins
    void OnPlayerShoot(const HuntShootMath& trajectory, const HuntShootScore& shotResult);
    void OnPlayerEnd(const std::vector<AiHitShootInfo>& animalRecords); // the turn is over
    void OnRestart(const LevelInfo& level) override;
    void OnExit(OutGameStation) override { StopTurn(); }

    // Returns whether the rival has fired all shots of its recorded turn.
    bool HasShotAll() const { return recordedScore_ && recordedShotsLeft_ == 0; }

    std::function<void(const BattleRecoderInfo&)> SaveData;

  private:
    void StopTurn();
    static Routine ReplayTurn(BattleRecoderInfo recordedTurn);
    static Routine AimWithoutRecording(HuntingAiLevel aiLevel);

    void BeginRecording(const NodeInfo& node);
    // Called by the events of the same names in `AimInput`: the player presses, moves, fires or cancels.
    void OnRecordDragDown(Vector2 position);
    void OnRecordDrag(Vector2 position) { RecordSample(position, false); }
    void OnRecordDragFire(Vector2 position);
    void OnRecordDragCancle(Vector2);
    // Records the crosshair; `isRequired`: even after a short move.
    void RecordSample(Vector2 position, bool isRequired);
    BRShootInfo EndTouch(const Ref<AIBase>& animal);

    int levelID_ = 0;
    RoutineHandle rivalTurnRoutine_;
    std::optional<int> recordedScore_; // what the rival's turn scored when it was recorded
    std::ptrdiff_t recordedShotsLeft_ = 0;

    std::optional<BattleRecoderInfo> recording_; // the player's turn
    Ref<AimInput> input_;
    using Samples = std::vector<std::vector<double>>;
    // The current touch, with the times of each animal's route.
    std::vector<std::pair<Ref<AIBase>, Samples>> touchSamplesByAnimal_;
    Vector2 lastCrosshairPosition_{0};
    float scopeFov_ = 0;          // field of view of the scope, in degrees
    bool isBulletFlying_ = false; // the touch has fired, and its bullet is flying
};

} // namespace game
