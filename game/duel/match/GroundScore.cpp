#include "game/battle/GroundScore.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "game/battle/Settlement.h"
#include "game/core/FormatText.h"
#include "game/data/config/WorldTables.h"

namespace game {

void ShowGroundScore(const HuntingGround& ground, const Ref<Text>& win, const Ref<Text>& loss,
                     const Ref<Text>& score) {
    // An old score may exceed the ground's maximum, if that was lowered since. It is shown as a full bar.
    const int current = std::min(ScoreOn(ground), ground.MaxScore),
              gain = std::min(ground.MaxScore - current, ground.GetScore), taken = LossOn(ground);
    win->text = gain == 0 ? "0" : "+" + std::to_string(gain);
    loss->text = std::to_string(taken);
    loss->object->Parent()->SetActive(taken != 0);
    score->text = Grouped(current) + "/" + Grouped(ground.MaxScore);
}

} // namespace game
