#include "game/battle/GroundScore.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "game/battle/Settlement.h"
#include "game/core/FormatText.h"
#include "game/data/config/WorldTables.h"

namespace game {

void ShowGroundScore(const HuntingGround& ground, const Ref<Text>& win, const Ref<Text>& loss,
                     const Ref<Text>& score) {
    win->text = ForWin(ground);
    loss->text = ForLoss(ground);
    loss->object->Parent()->SetActive(loss->text != "0");
    // Who hunted there when the ground gave more keeps it, and reads a full bar.
    score->text = Grouped(std::min(ScoreOn(ground), ground.MaxScore)) + "/" + Grouped(ground.MaxScore);
}

} // namespace game
