// Money flies from where it was won to the number that it raises.
#pragma once

#include <functional>
#include <vector>

#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

class FlyingCoins : public engine::Component {
  public:
    Ref<Image> GetEffect; // one coin, hidden

    // They look like the image that they leave; `arrived` is called for each.
    void Fly(const Ref<Image>& from, const Ref<Transform>& to, std::function<void()> arrived = {});

    void OnDisabled() override;
    REFLECT(FlyingCoins, engine::Component, GetEffect)

  private:
    std::vector<Ref<Image>> flying_;
};

} // namespace game
