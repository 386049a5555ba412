// What one tab of the shop shows: the goods of one kind.
#pragma once

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class GfitSubContentBase : public engine::Component {
  public:
    virtual void Refresh() = 0;
    REFLECT(GfitSubContentBase, engine::Component)
};

} // namespace game
