// Places its children one below the other.
#pragma once

#include "engine/ui/layout/LineGroup.h"

namespace engine {

class VerticalGroup final : public LineGroup {
  public:
    REFLECT(VerticalGroup, LineGroup)

  protected:
    int LineAxis() const override { return 1; }
};

} // namespace engine
