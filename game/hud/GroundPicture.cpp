#include "game/hud/GroundPicture.h"

#include "engine/assets/Assets.h"
#include "engine/ui/Image.h"
#include "game/battle/BattleHuntController.h"

namespace game {

std::shared_ptr<Sprite> PictureOf(const HuntingGround& ground) {
    return Assets::Load<Sprite>("Assets/HotRes/UI/Pictures/scenes/" + ground.Pic);
}

namespace {

// Shows the picture of the current ground. The tutorial has no ground, so the layout's picture stays.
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
