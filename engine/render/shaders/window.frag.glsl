// Draws the UI.
in vec2 uv;
in vec4 tint;
in vec4 effects; // x: how much of the picture's colour is removed; y: 1 if its alpha isn't multiplied in yet
in vec2 point;   // position on the canvas
uniform sampler2D picture;
#ifdef MASKED
uniform int shapes; // number of sprite masks
uniform sampler2D shape0, shape1, shape2;
uniform vec3 shapeU[3], shapeV[3]; // from a canvas point to 0..1 of the mask's rectangle
uniform vec4 shapePlace[3];        // the mask in its texture: x, y, width, height
float MaskAlpha(int index, sampler2D mask) {
    vec2 maskPoint = vec2(dot(shapeU[index], vec3(point, 1.0)), dot(shapeV[index], vec3(point, 1.0)));
    if (any(lessThan(maskPoint, vec2(0.0))) || any(greaterThan(maskPoint, vec2(1.0)))) return 0.0;
    return texture(mask, shapePlace[index].xy + maskPoint * shapePlace[index].zw).a;
}
#endif
out vec4 result;
void main() {
#ifdef PLAIN
    vec4 textureColor = vec4(1.0);
#else
    vec4 textureColor = texture(picture, uv);
#endif
#ifdef EFFECTS
    textureColor.rgb *= mix(1.0, textureColor.a, effects.y);
    textureColor.rgb = mix(textureColor.rgb, vec3(dot(textureColor.rgb, vec3(0.3, 0.59, 0.11))), effects.x);
#endif
    result = textureColor * tint;
#ifdef MASKED
    result *= MaskAlpha(0, shape0);
    if (shapes > 1) result *= MaskAlpha(1, shape1);
    if (shapes > 2) result *= MaskAlpha(2, shape2);
#endif
}
