// Places its children side by side.
#pragma once

#include "engine/ui/layout/LineGroup.h"

namespace engine {

class HorizontalGroup final : public LineGroup {
  public:
    REFLECT(HorizontalGroup, LineGroup)

  protected:
    int LineAxis() const override { return 0; }
};

} // namespace engine
