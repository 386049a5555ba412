#include "game/hud/GroundPicture.h"

#include "engine/assets/Assets.h"
#include "engine/ui/Image.h"
#include "game/battle/BattleHuntController.h"

namespace game {

std::shared_ptr<Sprite> PictureOf(const HuntingGround& ground) {
    return Assets::Load<Sprite>("Assets/HotRes/UI/Pictures/scenes/" + ground.Pic);
}

namespace {

// Shows the ground that is hunted on; in the tutorial, which has none, what the layout says.
class GroundPicture : public Component {
  public:
    void OnEnabled() override {
        if (const auto& ground = Hunt().HuntingGround) Get<Image>()->sprite = PictureOf(*ground);
    }

    REFLECT(GroundPicture, Component)
};

REGISTER_COMPONENT(GroundPicture)

} // namespace
} // namespace game
