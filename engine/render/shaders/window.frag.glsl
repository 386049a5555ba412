in vec2 uv;
in vec4 tint;
in vec4 how;
in vec2 point;
uniform sampler2D picture;
#ifdef MASKED
uniform int shapes;
uniform sampler2D shape0, shape1, shape2;
uniform vec3 shapeU[3], shapeV[3];
uniform vec4 shapePlace[3];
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
