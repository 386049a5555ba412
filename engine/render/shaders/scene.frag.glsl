// scene.vert.glsl explains the inputs.
in vec4 baseColor;
in vec4 shadowPoint;
#if defined(SHADOWED) || defined(BAKED)
in vec3 sunLight;
#endif
#ifdef TEXTURED
uniform sampler2D picture;
in vec2 texturePoint;
in vec3 addedFog;
#endif
#ifdef SHADOWED
uniform sampler2DShadow shadow;

float SunFraction(vec3 mapPoint) {
    #ifdef SOFT
    return 0.2 * (texture(shadow, mapPoint) +
                  textureOffset(shadow, mapPoint, ivec2(-2, 1)) + textureOffset(shadow, mapPoint, ivec2(1, 2)) +
                  textureOffset(shadow, mapPoint, ivec2(2, -1)) + textureOffset(shadow, mapPoint, ivec2(-1, -2)));
    #elif defined(ROUGH)
    // Averages two pixels. Through a scope, single ones would be seen as a jagged edge when the sun is low.
    return 0.5 * (textureOffset(shadow, mapPoint, ivec2(0, -1)) + textureOffset(shadow, mapPoint, ivec2(0, 1)));
    #else
    return texture(shadow, mapPoint);
    #endif
}
#endif
#ifdef DISSOLVING
in vec3 meshPoint, worldPoint;
uniform float dissolved;
uniform vec4 hole; // its centre and radius; with a radius of 0, everything dissolves
uniform vec3 eye;

// Returns how far this point of the mesh is from the line between the centre of the hole and the eye.
float DistanceFromSightLine() {
    vec3 fromHole = worldPoint - hole.xyz, sightLine = normalize(eye - hole.xyz);
    return length(fromHole - sightLine * max(dot(fromHole, sightLine), 0.0));
}

float Noise(vec3 point) {
    vec3 cell = floor(point), fraction = fract(point);
    fraction = fraction * fraction * (3.0 - 2.0 * fraction);
    vec4 cornerSeeds = vec4(0.0, 1.0, 57.0, 58.0) + dot(cell, vec3(1.0, 57.0, 113.0));
    vec4 frontValues = fract(sin(cornerSeeds) * 43758.5453),
         backValues = fract(sin(cornerSeeds + 113.0) * 43758.5453);
    vec4 faceValues = mix(frontValues, backValues, fraction.z);
    vec2 edgeValues = mix(faceValues.xy, faceValues.zw, fraction.y);
    return mix(edgeValues.x, edgeValues.y, fraction.x);
}
#endif
#if defined(WATER) && !defined(PLAIN)
in vec3 waterPoint, reflectedSight;
uniform float time;
uniform vec4 skyBands[16];

float WaveHeight() {
    return sin(waterPoint.x * 1.1 + 2.0 * sin(waterPoint.y * 0.5 + time * 0.3)) *
           sin(waterPoint.y * 2.3 - time * 0.7 + 1.5 * sin(waterPoint.x * 0.7 - time * 0.2));
}

// Returns the reflection of the sky, distorted by the waves. It is stronger at flatter viewing angles.
vec4 SkyReflection(float waveHeight) {
    float steepness = reflectedSight.y / length(reflectedSight.xz), flatness = 1.0 - min(steepness, 1.0);
    vec4 skyColor = skyBands[int(clamp(steepness * 22.9 + 1.0 + 2.2 * waveHeight, 0.0, 15.0))];
    return vec4(skyColor.rgb, skyColor.a * 0.5 * flatness * flatness * flatness * flatness);
}

// Bright ripples that drift. They fade out in the distance, where they would only flicker.
float RippleStrength(float waveHeight) {
    float pixelSize = fwidth(waterPoint.x) + fwidth(waterPoint.y);
    return smoothstep(0.62, 0.7, waveHeight) * waterPoint.z * clamp(1.6 - pixelSize * 2.0, 0.0, 1.0);
}

#ifdef GLINTING
uniform vec3 discGlow, toDisc;

// Small waves that reflect the sun or the moon, most of them directly below it. In the distance, they merge
// into a shimmer.
float GlintStrength(float waveHeight) {
    float deviation = 1.0 - dot(normalize(reflectedSight.xz), normalize(toDisc.xz));
    float smallWaves = sin(waterPoint.x * 3.9 + 1.7 * sin(waterPoint.y * 0.9 - time * 0.5) + time * 0.4) *
                       sin(waterPoint.y * 3.3 + time * 0.9 + 2.1 * sin(waterPoint.x * 0.6 + time * 0.3));
    float shimmer = smoothstep(0.5, 1.6, fwidth(waterPoint.y));
    float brightness = mix(smoothstep(0.35, 0.55, smallWaves * (0.7 + 0.5 * waveHeight)),
                           0.3 + 0.4 * max(waveHeight, 0.0), shimmer);
    return brightness * exp(-deviation * 90.0) * waterPoint.z;
}
#endif
#endif
#ifdef ROUGH
in vec3 reliefPoint;
uniform sampler2D relief;

float ReliefBrightness() {
    return 1.0 + (texture(relief, reliefPoint.xy).r * 2.0 - 1.0) * reliefPoint.z;
}
#endif
#if defined(SKY) && defined(GLINTING)
in vec3 skyDirection;
uniform vec3 discGlow, toDisc;
#endif
#ifdef WADING
in float heightAboveWater;
#endif
#ifdef GHOST
uniform float opacity;
#endif
out vec4 fragmentColor;

#ifdef BAKED
in vec2 lightMapPoint;
in vec3 bakedTint, surfaceNormal;
uniform sampler2D lightMap, lightDirections, shadowMask;
uniform float hasDirections;

// Returns the light from the light map. If it has a main direction, surfaces that face it are brighter.
vec3 BakedLight() {
    vec4 mainLight = texture(lightDirections, lightMapPoint);
    float exposure = (dot(normalize(surfaceNormal), mainLight.xyz - 0.5) + 0.5) / max(mainLight.w, 0.0001);
    return texture(lightMap, lightMapPoint).rgb * mix(1.0, exposure, hasDirections) * 2.0;
}
#endif

void main() {
#ifdef WADING
    if (heightAboveWater < 0.0) discard;
#endif
    vec4 color = baseColor;
#ifdef BAKED
    color.rgb += bakedTint * BakedLight();
#endif
#if defined(SHADOWED) || defined(BAKED)
    vec3 sunlit = sunLight;
    #ifdef SHADOWED
    sunlit *= SunFraction(shadowPoint.xyz / shadowPoint.w);
    #endif
    #ifdef BAKED
    sunlit *= texture(shadowMask, lightMapPoint).r;
    #endif
    color.rgb += sunlit;
#endif
#ifdef ROUGH
    color.rgb *= ReliefBrightness();
#endif
#ifdef TEXTURED
    color *= texture(picture, texturePoint);
    #ifndef SKY
    color.rgb += addedFog;
    #endif
#endif
#if defined(WATER) && !defined(PLAIN)
    float waveHeight = WaveHeight();
    vec4 reflection = SkyReflection(waveHeight);
    color.rgb = mix(color.rgb, reflection.rgb, reflection.a * waterPoint.z);
    color.rgb += color.rgb * RippleStrength(waveHeight) * 0.22;
    // Wave crests hide part of the reflections.
    color.a += (1.0 - color.a) * 0.3 * smoothstep(0.0, 0.6, waveHeight);
    #ifdef GLINTING
    float glint = GlintStrength(waveHeight);
    color.rgb = mix(color.rgb, discGlow * 1.1, glint);
    color.a = max(color.a, glint);
    #endif
#endif
#if defined(SKY) && defined(GLINTING)
    color.rgb += discGlow * 0.22 * exp((dot(normalize(skyDirection), toDisc) - 1.0) * 30.0) * (1.0 - color.rgb);
    // Adds noise. Without it, the steps between the colours of such a soft glow would be visible.
    color.rgb += (fract(52.983 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))) - 0.5) / 255.0;
#endif
#ifdef DISSOLVING
    // What is left glows along its edge.
    float edgeDistance = hole.w > 0.0 ? DistanceFromSightLine() / hole.w - 1.2 * min(dissolved, 1.0) : -dissolved;
    if (!gl_FrontFacing) color.rgb *= vec3(0.34, 0.17, 0.15); // the inside of the mesh, seen through the hole
    // Above 0.07, nothing dissolves or glows. The noise only adds to `edgeDistance`, so it isn't needed there.
    if (edgeDistance < 0.07) {
        edgeDistance += (Noise(meshPoint * 26.0) * 0.6 + Noise(meshPoint * 70.0) * 0.4) *
                        (hole.w > 0.0 ? 0.35 : 1.0);
        if (edgeDistance < 0.0) discard;
        color.rgb = mix(vec3(1.0, 0.72, 0.36), color.rgb, smoothstep(0.0, 0.07, edgeDistance));
    }
#endif
#ifdef GHOST
    color.a *= opacity;
#endif
    fragmentColor = color;
}
