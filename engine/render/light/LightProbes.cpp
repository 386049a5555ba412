#include "engine/render/light/LightProbes.h"

namespace engine {

REGISTER_DATA(LightProbes)

// The average of all probes; nearer ones count more.
Vector3 LightProbes::At(Vector3 point) const {
    Vector3 weightedLight(0);
    float weightSum = 0;
    for (const LightProbe& probe : probes) {
        Vector3 toProbe = probe.position - point;
        float weight = 1 / (glm::dot(toProbe, toProbe) + 0.01f);
        weightedLight += Vector3(probe.light.r, probe.light.g, probe.light.b) * weight;
        weightSum += weight;
    }
    return weightSum > 0 ? weightedLight / weightSum : Vector3(1);
}

} // namespace engine
