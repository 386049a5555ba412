// The result of a turn for one animal: the replay of its kill, the rings of the shots, and the points.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "game/battle/HuntRecords.h"

namespace game {

struct HuntingPrey;

inline bool IsKill(E_ShootEvaluate verdict) {
    return verdict != E_ShootEvaluate::Miss && verdict != E_ShootEvaluate::Hurt;
}

class BattleRoundEndCell : public Component {
  public:
    Ref<Text> PreyName, RoundRing, AverageRing;
    // The texts with `Add` show the bonuses of bullet and rifle.
    Ref<Text> KillScore, KillScoreAdd, KillScoreLess, PrecisionScore, PrecisionScoreAdd, TotalScore;
    Ref<Text> RifleShare, RingWorth; // explain how the rings give the precision points
    Ref<SceneObject> Rings, Scores, NoPoints;
    Ref<SceneObject> LeftForm; // the total, which appears a little later

    Ref<Text> KillText; // the verdict, such as "Perfect kill"; its icon is on a coloured plate
    Ref<Image> KillImage, KillPlate, Paper;
    std::shared_ptr<Sprite> PerfectKill, OneShootKill, Kill, NotKill;
    std::vector<Color> PlateColors; // of `KillPlate`, in the same order as the four sprites above
    std::vector<Color> PaperColors; // for animals that were killed, and for others
    std::vector<Color> TotalColors; // for the player, for the rival, and for 0 points

    Ref<game::RawImage> RawImage; // the kill replay
    Ref<Image> FailIamge;         // picture of an animal that escaped

    void Show(const AiHitShootInfo& animalRecord);

    REFLECT(BattleRoundEndCell, Component, PreyName, RoundRing, AverageRing, KillScore, KillScoreAdd,
            KillScoreLess, PrecisionScore, PrecisionScoreAdd, TotalScore, RifleShare, RingWorth, Rings,
            Scores, NoPoints, LeftForm, KillText, KillImage, KillPlate, Paper, PerfectKill, OneShootKill,
            Kill, NotKill, PlateColors, PaperColors, TotalColors, RawImage, FailIamge)

  private:
    void ShowRings(const std::vector<HuntShootScore>& shots);
    void ShowPrecision(const AiHitShootInfo& animalRecord, const HuntingPrey& prey);
    void ShowVerdict(E_ShootEvaluate verdict);
    Routine ShowTotalAfterDelay();
};

} // namespace game
