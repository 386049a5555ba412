// Shows a species that lives on a ground: with its points and health before the first turn, and smaller
// during the search for a rival.
#pragma once

#include <memory>
#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

struct HuntingGround;
struct HuntingPrey;

class HudUI_Hunt_AnimalsCell : public Component {
  public:
    Ref<Image> Icon, Ground;
    Ref<Text> TextName;
    MaybeRef<Text> TextHuntScore, TextHuntHP;

    static std::vector<std::shared_ptr<HuntingPrey>> PreyOf(const HuntingGround& ground);
    // Shows one species in each cell, and hides the remaining cells.
    static void ShowPrey(const HuntingGround& ground, const std::vector<Ref<HudUI_Hunt_AnimalsCell>>& cells);

    REFLECT(HudUI_Hunt_AnimalsCell, Component, Icon, Ground, TextName, TextHuntScore, TextHuntHP)

  private:
    void Show(const HuntingPrey& prey, const HuntingGround& ground); // shows this species
};

} // namespace game
