// One animal of a turn: its last moment, the rings of the shots, and what they brought.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "game/battle/HuntRecords.h"

namespace game {

struct HuntingPrey;

inline bool IsKill(E_ShootEvaluate evaluate) {
    return evaluate != E_ShootEvaluate::Miss && evaluate != E_ShootEvaluate::Hurt;
}

class BattleRoundEndCell : public engine::Component {
  public:
    Ref<Text> PreyName, RoundRing, AverageRing;
    // Add: by bullet and rifle.
    Ref<Text> KillScore, KillScoreAdd, KillScoreLess, PrecisionScore, PrecisionScoreAdd, TotalScore;
    Ref<Text> RifleShare, RingWorth; // how precision follows from the rings
    Ref<SceneObject> Rings, Scores, NoPoints;
    Ref<SceneObject> LeftForm; // the sum, stamped on a little later

    Ref<Text> KillText; // the verdict, with a sign on a coloured plate
    Ref<Image> KillImage, KillPlate, Paper;
    std::shared_ptr<Sprite> PerfectKill, OneShootKill, Kill, NotKill;
    std::vector<Color> PlateColors; // in the same order
    std::vector<Color> PaperColors; // of an animal that was killed, and of one that wasn't
    std::vector<Color> TotalColors; // the player's, the rival's, and of nothing

    Ref<game::RawImage> RawImage; // the kill
    Ref<Image> FailIamge;         // the animal that got away

    void Show(const AiHitShootInfo& info);

    REFLECT(BattleRoundEndCell, engine::Component, PreyName, RoundRing, AverageRing, KillScore, KillScoreAdd,
            KillScoreLess, PrecisionScore, PrecisionScoreAdd, TotalScore, RifleShare, RingWorth, Rings,
            Scores, NoPoints, LeftForm, KillText, KillImage, KillPlate, Paper, PerfectKill, OneShootKill,
            Kill, NotKill, PlateColors, PaperColors, TotalColors, RawImage, FailIamge)

  private:
    void ShowRings(const std::vector<HuntShootScore>& shots);
    void ShowPrecision(const AiHitShootInfo& info, const HuntingPrey& prey);
    void ShowVerdict(E_ShootEvaluate evaluate);
    Routine Stamp();
};

} // namespace game
