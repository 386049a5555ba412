// Draws the UI.
in vec2 uv;
in vec4 tint;
in vec4 how;   // x: how much of the picture's colour is removed; y: 1 if its alpha isn't multiplied in yet
in vec2 point; // position on the canvas
uniform sampler2D picture;
#ifdef MASKED
uniform int shapes; // number of sprite masks
uniform sampler2D shape0, shape1, shape2;
uniform vec3 shapeU[3], shapeV[3]; // from a canvas point to 0..1 of the mask's rectangle
uniform vec4 shapePlace[3];        // the mask in its texture: x, y, width, height
float Seen(int i, sampler2D shape) {
    vec2 at = vec2(dot(shapeU[i], vec3(point, 1.0)), dot(shapeV[i], vec3(point, 1.0)));
    if (any(lessThan(at, vec2(0.0))) || any(greaterThan(at, vec2(1.0)))) return 0.0;
    return texture(shape, shapePlace[i].xy + at * shapePlace[i].zw).a;
}
#endif
out vec4 result;
void main() {
#ifdef PLAIN
    vec4 seen = vec4(1.0);
#else
    vec4 seen = texture(picture, uv);
#endif
#ifdef EFFECTS
    seen.rgb *= mix(1.0, seen.a, how.y);
    seen.rgb = mix(seen.rgb, vec3(dot(seen.rgb, vec3(0.3, 0.59, 0.11))), how.x);
#endif
    result = seen * tint;
#ifdef MASKED
    result *= Seen(0, shape0);
    if (shapes > 1) result *= Seen(1, shape1);
    if (shapes > 2) result *= Seen(2, shape2);
#endif
}
