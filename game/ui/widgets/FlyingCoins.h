// Shows coins that fly from where money was won to the number that it increases.
#pragma once

#include <functional>
#include <vector>

#include "engine/ui/Image.h"
#include "game/core/Common.h"

namespace game {

class FlyingCoins : public Component {
  public:
    Ref<Image> GetEffect; // template of a coin; hidden

    // The coins have the sprite of `from`. Calls `onArrived` for each coin that arrives.
    void Fly(const Ref<Image>& from, const Ref<Transform>& to, std::function<void()> onArrived = {});

    void OnDisabled() override;
    REFLECT(FlyingCoins, Component, GetEffect)

  private:
    std::vector<Ref<Image>> flyingCoins_;
};

} // namespace game
