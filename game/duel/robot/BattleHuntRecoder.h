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
    ~BattleHuntRecoder() override { Stop(); }

    // ---- Called by the match, for both sides ----
    void OnBattleStart(bool isPlayer, const NodeInfo& node); // a turn begins
    void OnPlayerShoot(const HuntShootMath& math, const HuntShootScore& score);
    void OnPlayerEnd(const std::vector<AiHitShootInfo>& animals); // the turn is over
    void OnRestart(const LevelInfo& level) override;
    void OnExit(OutGameStation) override { Stop(); }

    // Returns whether the rival has fired all shots of its recorded turn.
    bool HasShotAll() const { return recordedScore_ && shotsLeft_ == 0; }

    std::function<void(const BattleRecoderInfo&)> SaveData;

  private:
    void Stop();
    static Routine Play(BattleRecoderInfo turn);
    static Routine AimWithoutRecording(HuntingAiLevel level);

    void BeginRecord(const NodeInfo& node);
    void OnRecordDragDown(Vector2 at);
    void OnRecordDrag(Vector2 at) { Note(at, false); }
    void OnRecordDragFire(Vector2 at);
    void OnRecordDragCancle(Vector2);
    void Note(Vector2 at, bool always); // records the crosshair; `always`: even after a short move
    BRShootInfo TakeShot(const Ref<AIBase>& animal);

    int level_ = 0;
    RoutineHandle playing_;
    std::optional<int> recordedScore_; // what the rival's turn scored when it was recorded
    std::ptrdiff_t shotsLeft_ = 0;

    std::optional<BattleRecoderInfo> record_; // the player's turn
    Ref<AimInput> input_;
    using Samples = std::vector<std::vector<double>>;
    // The current touch, with the times of each animal's route.
    std::vector<std::pair<Ref<AIBase>, Samples>> touch_;
    Vector2 last_{0};
    float zoom_ = 0;     // field of view of the scope, in degrees
    bool flies_ = false; // the touch has fired, and its bullet is flying
};

} // namespace game
