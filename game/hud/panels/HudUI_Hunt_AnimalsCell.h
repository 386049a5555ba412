// A kind of animal that a ground may have: before the hunt with what it is worth, and smaller while a rival
// is being found.
#pragma once

#include <memory>
#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

struct HuntingGround;
struct HuntingPrey;

class HudUI_Hunt_AnimalsCell : public engine::Component {
  public:
    Ref<Image> Icon, Ground;
    Ref<Text> TextName;
    MaybeRef<Text> TextHuntScore, TextHuntHP;

    static std::vector<std::shared_ptr<HuntingPrey>> PreyOf(const HuntingGround& ground);
    // A cell each, and hides those that are left.
    static void ShowPrey(const HuntingGround& ground, const std::vector<Ref<HudUI_Hunt_AnimalsCell>>& cells);

    REFLECT(HudUI_Hunt_AnimalsCell, engine::Component, Icon, Ground, TextName, TextHuntScore, TextHuntHP)

  private:
    void Show(const HuntingPrey& prey, const HuntingGround& ground);
};

} // namespace game
