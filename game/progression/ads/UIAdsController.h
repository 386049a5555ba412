// Videos that are watched for a reward.
#pragma once

#include "game/core/Singleton.h"

namespace game {

class UIAdsController : public Singleton<UIAdsController> {
  public:
    void Init() {}
};

} // namespace game
