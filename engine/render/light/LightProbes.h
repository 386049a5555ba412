// How much ambient light reaches different places: less under trees and in hollows. Skinned meshes, such as
// animals, are lit according to the probes around them.
#pragma once

#include <vector>

#include "engine/assets/DataObject.h"
#include "engine/base/Math.h"

namespace engine {

struct LightProbe {
    Vector3 position{0};
    Color light; // factor for the ambient light
    REFLECT(LightProbe, void, position, light)
};

class LightProbes : public DataObject {
  public:
    std::vector<LightProbe> probes;

    Vector3 At(Vector3 point) const;

    REFLECT(LightProbes, void, probes)
};

} // namespace engine
