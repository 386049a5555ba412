// How much of the light of sky and earth reaches a place: less under trees and in a hollow. What follows
// joints, such as an animal on its way, takes on the light of the probes around it.
#pragma once

#include <vector>

#include "engine/assets/DataObject.h"
#include "engine/base/Math.h"

namespace engine {

struct LightProbe {
    Vector3 position{0};
    Color light; // times the light that is everywhere
    REFLECT(LightProbe, void, position, light)
};

class LightProbes : public DataObject {
  public:
    std::vector<LightProbe> probes;

    Vector3 At(Vector3 point) const;

    REFLECT(LightProbes, void, probes)
};

} // namespace engine
