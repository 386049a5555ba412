// Converts vectors and rotations to the types of the physics library.
#pragma once

#include <LinearMath/btQuaternion.h>

#include "engine/base/Math.h"

namespace engine {

inline btVector3 Bt(Vector3 v) {
    return {v.x, v.y, v.z};
}
inline btQuaternion Bt(Quaternion q) {
    return {q.x, q.y, q.z, q.w};
}

} // namespace engine
