// The picture behind the panels of a hunt: of the ground that is hunted on.
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "game/battle/BattleHuntController.h"
#include "game/data/config/WorldTables.h"

namespace game {
namespace {

class GroundPicture : public Component {
  public:
    std::vector<std::shared_ptr<Sprite>> Grounds; // in their order; the tutorial takes place on the first

    void OnEnabled() override {
        const auto& ground = Hunt().HuntingGround;
        const size_t index = ground ? static_cast<size_t>(ground->ID - 1) : 0;
        if (index < Grounds.size()) Get<Image>()->sprite = Grounds[index];
    }

    REFLECT(GroundPicture, Component, Grounds)
};

REGISTER_COMPONENT(GroundPicture)

} // namespace
} // namespace game
