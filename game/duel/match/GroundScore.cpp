#include "game/battle/GroundScore.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "game/battle/Settlement.h"
#include "game/core/FormatText.h"
#include "game/data/config/WorldTables.h"

namespace game {

void ShowGroundScore(const HuntingGround& ground, const Ref<Text>& winText, const Ref<Text>& lossText,
                     const Ref<Text>& scoreText) {
    // An old score may exceed the ground's maximum, if that was lowered since. It is shown as a full bar.
    const int currentScore = std::min(ScoreOn(ground), ground.MaxScore),
              gainedScore = std::min(ground.MaxScore - currentScore, ground.GetScore),
              scoreChangeOnLoss = LossOn(ground);
    winText->text = gainedScore == 0 ? "0" : "+" + std::to_string(gainedScore);
    lossText->text = std::to_string(scoreChangeOnLoss);
    lossText->object->Parent()->SetActive(scoreChangeOnLoss != 0);
    scoreText->text = Grouped(currentScore) + "/" + Grouped(ground.MaxScore);
}

} // namespace game
