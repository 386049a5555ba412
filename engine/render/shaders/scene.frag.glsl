// scene.vert.glsl explains the inputs.
in vec4 still;
in vec4 shadowPoint;
#if defined(SHADOWED) || defined(BAKED)
in vec3 sunny;
#endif
#ifdef TEXTURED
uniform sampler2D picture;
in vec2 texturePoint;
in vec3 air;
#endif
#ifdef SHADOWED
uniform sampler2DShadow shadow;

float SunAt(vec3 place) {
    #ifdef SOFT
    return 0.2 * (texture(shadow, place) +
                  textureOffset(shadow, place, ivec2(-2, 1)) + textureOffset(shadow, place, ivec2(1, 2)) +
                  textureOffset(shadow, place, ivec2(2, -1)) + textureOffset(shadow, place, ivec2(-1, -2)));
    #elif defined(ROUGH)
    // Averages two pixels. Through a scope, single ones would be seen as a jagged edge when the sun is low.
    return 0.5 * (textureOffset(shadow, place, ivec2(0, -1)) + textureOffset(shadow, place, ivec2(0, 1)));
    #else
    return texture(shadow, place);
    #endif
}
#endif
#ifdef DISSOLVING
in vec3 grain, solid;
uniform float dissolved;
uniform vec4 hole; // its centre and radius; with a radius of 0, everything dissolves
uniform vec3 eye;

// Returns how far this point of the mesh is from the line between the centre of the hole and the eye.
float Beside() {
    vec3 away = solid - hole.xyz, sight = normalize(eye - hole.xyz);
    return length(away - sight * max(dot(away, sight), 0.0));
}

float Noise(vec3 at) {
    vec3 cell = floor(at), part = fract(at);
    part = part * part * (3.0 - 2.0 * part);
    vec4 low = vec4(0.0, 1.0, 57.0, 58.0) + dot(cell, vec3(1.0, 57.0, 113.0));
    vec4 near = fract(sin(low) * 43758.5453), far = fract(sin(low + 113.0) * 43758.5453);
    vec4 deep = mix(near, far, part.z);
    vec2 flat_ = mix(deep.xy, deep.zw, part.y);
    return mix(flat_.x, flat_.y, part.x);
}
#endif
#if defined(WATER) && !defined(PLAIN)
in vec3 stream, mirrored;
uniform float time;
uniform vec4 bands[16];

float Wave() {
    return sin(stream.x * 1.1 + 2.0 * sin(stream.y * 0.5 + time * 0.3)) *
           sin(stream.y * 2.3 - time * 0.7 + 1.5 * sin(stream.x * 0.7 - time * 0.2));
}

// Returns the reflection of the sky, distorted by the waves. It is stronger at flatter viewing angles.
vec4 Mirrored(float wave) {
    float steep = mirrored.y / length(mirrored.xz), flat_ = 1.0 - min(steep, 1.0);
    vec4 above = bands[int(clamp(steep * 22.9 + 1.0 + 2.2 * wave, 0.0, 15.0))];
    return vec4(above.rgb, above.a * 0.5 * flat_ * flat_ * flat_ * flat_);
}

// Bright ripples that drift. They fade out in the distance, where they would only flicker.
float Ripples(float wave) {
    float size = fwidth(stream.x) + fwidth(stream.y);
    return smoothstep(0.62, 0.7, wave) * stream.z * clamp(1.6 - size * 2.0, 0.0, 1.0);
}

#ifdef GLINTING
uniform vec3 glowing, toDisc;

// Small waves that reflect the sun or the moon, most of them directly below it. In the distance, they merge
// into a shimmer.
float Glints(float wave) {
    float aside = 1.0 - dot(normalize(mirrored.xz), normalize(toDisc.xz));
    float small = sin(stream.x * 3.9 + 1.7 * sin(stream.y * 0.9 - time * 0.5) + time * 0.4) *
                  sin(stream.y * 3.3 + time * 0.9 + 2.1 * sin(stream.x * 0.6 + time * 0.3));
    float far = smoothstep(0.5, 1.6, fwidth(stream.y));
    float lit = mix(smoothstep(0.35, 0.55, small * (0.7 + 0.5 * wave)), 0.3 + 0.4 * max(wave, 0.0), far);
    return lit * exp(-aside * 90.0) * stream.z;
}
#endif
#endif
#ifdef ROUGH
in vec3 spot;
uniform sampler2D relief;

float Roughness() {
    return 1.0 + (texture(relief, spot.xy).r * 2.0 - 1.0) * spot.z;
}
#endif
#if defined(SKY) && defined(GLINTING)
in vec3 sight;
uniform vec3 glowing, toDisc;
#endif
#ifdef WADING
in float dry;
#endif
#ifdef GHOST
uniform float opacity;
#endif
out vec4 seen;

#ifdef BAKED
in vec2 lightPoint;
in vec3 unlit, faces;
uniform sampler2D lightMap, lightWays, lightMask;
uniform float directed;

// Returns the light from the light map. If it has a main direction, surfaces that face it are brighter.
vec3 BakedLight() {
    vec4 side = texture(lightWays, lightPoint);
    float faced = (dot(normalize(faces), side.xyz - 0.5) + 0.5) / max(side.w, 0.0001);
    return texture(lightMap, lightPoint).rgb * mix(1.0, faced, directed) * 2.0;
}
#endif

void main() {
#ifdef WADING
    if (dry < 0.0) discard;
#endif
    vec4 color = still;
#ifdef BAKED
    color.rgb += unlit * BakedLight();
#endif
#if defined(SHADOWED) || defined(BAKED)
    vec3 sunlit = sunny;
    #ifdef SHADOWED
    sunlit *= SunAt(shadowPoint.xyz / shadowPoint.w);
    #endif
    #ifdef BAKED
    sunlit *= texture(lightMask, lightPoint).r;
    #endif
    color.rgb += sunlit;
#endif
#ifdef ROUGH
    color.rgb *= Roughness();
#endif
#ifdef TEXTURED
    color *= texture(picture, texturePoint);
    #ifndef SKY
    color.rgb += air;
    #endif
#endif
#if defined(WATER) && !defined(PLAIN)
    float wave = Wave();
    vec4 above = Mirrored(wave);
    color.rgb = mix(color.rgb, above.rgb, above.a * stream.z);
    color.rgb += color.rgb * Ripples(wave) * 0.22;
    color.a += (1.0 - color.a) * 0.3 * smoothstep(0.0, 0.6, wave); // wave crests hide part of the reflections
    #ifdef GLINTING
    float glint = Glints(wave);
    color.rgb = mix(color.rgb, glowing * 1.1, glint);
    color.a = max(color.a, glint);
    #endif
#endif
#if defined(SKY) && defined(GLINTING)
    color.rgb += glowing * 0.22 * exp((dot(normalize(sight), toDisc) - 1.0) * 30.0) * (1.0 - color.rgb);
    // Adds noise. Without it, the steps between the colours of such a soft glow would be visible.
    color.rgb += (fract(52.983 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))) - 0.5) / 255.0;
#endif
#ifdef DISSOLVING
    // What is left glows along its edge.
    float left = hole.w > 0.0 ? Beside() / hole.w - 1.2 * min(dissolved, 1.0) : -dissolved;
    if (!gl_FrontFacing) color.rgb *= vec3(0.34, 0.17, 0.15); // the inside of the mesh, seen through the hole
    // Above 0.07, nothing dissolves or glows. The noise only adds to `left`, so it isn't needed there.
    if (left < 0.07) {
        left += (Noise(grain * 26.0) * 0.6 + Noise(grain * 70.0) * 0.4) * (hole.w > 0.0 ? 0.35 : 1.0);
        if (left < 0.0) discard;
        color.rgb = mix(vec3(1.0, 0.72, 0.36), color.rgb, smoothstep(0.0, 0.07, left));
    }
#endif
#ifdef GHOST
    color.a *= opacity;
#endif
    seen = color;
}
