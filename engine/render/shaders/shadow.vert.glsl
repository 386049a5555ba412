// Draws the shadow map, which only needs depth.
layout(location = 0) in vec3 position;
uniform mat4 toClip;
uniform mat4 localToWorld;
#ifdef BONES
#include "bones.glsl"
#endif
void main() {
#ifdef BONES
    gl_Position = toClip * vec4(vec4(position, 1.0) * SkinMatrix(), 1.0);
#else
    gl_Position = toClip * (localToWorld * vec4(position, 1.0));
#endif
}
