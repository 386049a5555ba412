// Light and fog are computed per vertex; only the shadow is looked up per pixel. So each vertex outputs two
// colours: `baseColor`, which is also visible in the shadow, and `sunLight`, which the sun adds. Colours are
// as displayed (sRGB), not linear.
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 uv;

uniform mat4 toClip;       // from the world
uniform mat4 localToWorld; // of the object
uniform mat3 normalMatrix; // for its normals
uniform vec3 eye;

#ifdef BONES
#include "bones.glsl"
#endif

uniform vec4 tint;
uniform vec3 glow;
uniform float flash;

uniform vec3 earth, sky, sun, toSun;
uniform vec3 ambientLight; // fraction of the ambient light that reaches the object

uniform int fogKind; // a value of the enumeration `Fog`
uniform vec3 fogNear, fogMiddle, fogFar;
uniform vec3 fogRange; // start, end, density
uniform vec3 mist;     // strength, base, height
uniform vec3 water;

uniform mat4 worldToShadow;
uniform float shadowLift; // keeps a surface from shadowing itself
out vec4 shadowPoint;

uniform vec4 wind;            // direction (x and z), strength, drift of the clouds in radians
uniform vec3 fill;            // colour of the second sun, which only lights animals
uniform float paleness, veil; // for animals; see Environment.h
uniform float cloudShade;     // fraction of the sunlight that a cloud blocks
uniform float time;
uniform vec3 discGlow, toDisc; // colour of the glow around the sun or the moon, and its direction

out vec4 baseColor;
#ifdef TEXTURED
uniform vec4 textureTransform;
out vec2 texturePoint;
out vec3 addedFog; // the colour that the fog adds, which the texture must not change
#endif
#if defined(SHADOWED) || defined(BAKED)
out vec3 sunLight;
#endif
#ifdef DISSOLVING
out vec3 meshPoint, worldPoint; // the position on the mesh, and in the world
#endif
#ifdef ROUGH
out vec3 reliefPoint; // position in the texture with the surface details, and their strength
#endif
#ifdef WATER
out vec3 waterPoint;     // position on the surface (x and z), and how clear the air is up to there
out vec3 reflectedSight; // direction of the reflected line of sight
#endif
#if defined(WAVERING) || defined(PLAIN)
uniform vec4 skyBands[16]; // colours of the sky, each for 2.5 degrees of height; alpha is 0 if there are none

// Returns the sky's colour in this direction, blended between the bands.
vec3 SkyColor(vec3 direction) {
    float band = clamp(direction.y / length(direction.xz) * 22.9, 0.0, 14.0);
    return mix(skyBands[int(band)].rgb, skyBands[int(band) + 1].rgb, fract(band));
}
#endif
#ifdef WADING
uniform float waterLevel;   // height of the water
out float heightAboveWater; // metres above the water
#endif
#ifdef SKY
out vec3 skyDirection;
#endif

// Returns the distance from the water's surface, which is 0.75 metres below the base of the mist.
float DistanceFromWater(vec3 point) {
    return abs(point.y - mist.y + 0.75);
}

float FogAt(vec3 point, float eyeDistance) {
    if (fogKind == 1) {
        float height = DistanceFromWater(point) - 0.75; // a reflection gets the same fog as the object
        float thickness = 1.0 + mist.x * exp(-max(height, 0.0) / (mist.z + 0.03 * eyeDistance));
        float fog = 0.86 * (1.0 - exp(-max(eyeDistance - fogRange.x, 0.0) * fogRange.z * thickness));
        // Thin sheets of fog form and dissolve over the water and in hollows.
        float sheetDensity = 0.5 + 0.5 * sin(point.x * 0.045 + time * 0.11 +
                                           2.0 * sin(point.z * 0.031 - time * 0.07));
        float lowness = exp(-max(height + 0.5, 0.0) / 0.6);
        float sheetFog = mist.x * 0.036 * sheetDensity * lowness * smoothstep(25.0, 90.0, eyeDistance);
        return 1.0 - (1.0 - fog) * (1.0 - sheetFog);
    }
    if (fogKind == 2) return clamp((eyeDistance - fogRange.x) / max(fogRange.y - fogRange.x, 0.001), 0.0, 1.0);
    if (fogKind == 3) return 1.0 - exp(-eyeDistance * fogRange.z);
    if (fogKind == 4) return 1.0 - exp(-eyeDistance * eyeDistance * fogRange.z * fogRange.z);
    return 0.0;
}

// Returns the fog's colour. It glows around the sun or the moon, in front of the ridges as well.
vec3 FogColor(vec3 point, float eyeDistance) {
    if (fogKind != 1) return fogNear;
    vec3 color = mix(mix(fogNear, fogMiddle, smoothstep(250.0, 1300.0, eyeDistance)), fogFar,
                     smoothstep(1300.0, 4200.0, eyeDistance));
    return max(color, mix(color, discGlow, 0.45 * exp((dot(point - eye, toDisc) / eyeDistance - 1.0) * 30.0)));
}

// Returns how hard the wind blows there, 0 to 1. Gusts move across the land.
float GustAt(vec2 point) {
    float alongWind = dot(point, wind.xy), acrossWind = dot(point, vec2(-wind.y, wind.x));
    float gust = 0.5 + 0.5 * sin(alongWind * 0.11 - time * 0.9 + 1.3 * sin(acrossWind * 0.05 + time * 0.13));
    return gust * gust;
}

// Returns how much the clouds shade this place. Their shadows move across the land.
float CloudShadeAt(vec2 point) {
    vec2 cloudPoint = vec2(dot(point, wind.xy) * 0.019 - time * 0.11,
                           dot(point, vec2(-wind.y, wind.x)) * 0.023);
    return cloudShade * smoothstep(0.2, 0.8, sin(cloudPoint.x + 1.2 * sin(cloudPoint.y)) *
                                             cos(cloudPoint.y * 0.7 + cloudPoint.x * 0.4));
}

#ifdef BAKED
uniform vec4 lightMapPlace;
out vec2 lightMapPoint;
out vec3 bakedTint, surfaceNormal;
#endif

void main() {
#ifdef BONES
    mat3x4 skinMatrix = SkinMatrix();
    vec3 point = vec4(position, 1.0) * skinMatrix;
    vec3 scaledNormal = vec4(normal.xyz, 0.0) * skinMatrix;
#else
    vec3 point = (localToWorld * vec4(position, 1.0)).xyz;
    vec3 scaledNormal = normalMatrix * normal.xyz;
#endif
    vec3 calmPoint = point; // without the wind, which doesn't move shadows
#ifdef WADING
    heightAboveWater = point.y - waterLevel;
#endif
#if defined(LIT) && !defined(BONES)
    float gustStrength = GustAt(point.xz), gustBend = gustStrength * normal.w;
    float flutter = sin(time * 2.6 + point.x * 1.3 + point.z * 0.9) * (0.1 * normal.w + 0.2 * gustBend);
    point.xz += (wind.xy * (gustBend * 0.75 + flutter) + vec2(-wind.y, wind.x) * flutter * 0.4) * wind.z;
#endif

#ifdef WAVERING
    // Distorts a reflection with waves. They are stronger for points that are higher above the water.
    float waveSize = sqrt(DistanceFromWater(point));
    point.xz += normalize(vec2(point.z - eye.z, eye.x - point.x)) *
                sin(8.0 * waveSize - time * 1.6 + point.x * 0.3) * 0.045 * waveSize;
#endif

#ifdef SKY
    // The sky is around the camera and behind everything.
    float cloudDrift = wind.w * normal.w;
    skyDirection = mat3(localToWorld) * position;
    skyDirection.xz = mat2(cos(cloudDrift), -sin(cloudDrift), sin(cloudDrift), cos(cloudDrift)) * skyDirection.xz;
    gl_Position = (toClip * vec4(skyDirection + eye, 1.0)).xyww;
    baseColor = color * tint;
    #ifdef TEXTURED
    addedFog = vec3(0.0);
    #endif
#else
    gl_Position = toClip * vec4(point, 1.0);
    vec4 surfaceColor = color * tint;
    float eyeDistance = distance(point, eye);
    #if defined(LIT) && !defined(BONES)
    // Gusts make grass brighter, because its blades show their pale side. The ground between the blades gets
    // brighter as well.
    float meadowFraction = smoothstep(0.85, 0.97, normalize(scaledNormal).y) * smoothstep(12.0, 30.0, eyeDistance);
    surfaceColor.rgb *= 1.0 + (gustStrength - 0.3) * wind.z * max(min(normal.w, 0.2), 0.16 * meadowFraction);
    #endif
    float fog = FogAt(point, eyeDistance);
    #ifdef BONES
    fog *= veil;
    #endif
    vec3 litColor = surfaceColor.rgb, sunlitColor = vec3(0.0);
    vec3 fogColor = vec3(0.0);
    #ifdef LIT
    vec3 worldNormal = normalize(scaledNormal);
    #ifdef BAKED
    // The ambient light comes from the light map.
    lightMapPoint = uv * lightMapPlace.xy + lightMapPlace.zw;
    surfaceNormal = worldNormal;
    bakedTint = litColor * (1.0 - fog) * (1.0 - flash);
    litColor = vec3(0.0);
    #else
    litColor *= mix(earth, sky, worldNormal.y * 0.5 + 0.5) * ambientLight;
    #endif
    float sunExposure = max(dot(worldNormal, toSun), 0.0) * (1.0 - CloudShadeAt(point.xz));
    vec3 sunTint = sun;
    #ifdef BONES
    sunTint = mix(sun, vec3(dot(sun, vec3(0.3, 0.59, 0.11))), paleness * smoothstep(2.0, 10.0, eyeDistance));
    #endif
    sunlitColor = surfaceColor.rgb * sunTint * sunExposure * (1.0 - fog) * (1.0 - flash);
    #ifdef GLOSSY
    // Steel and lacquer reflect the sun and the sky.
    vec3 reflection = reflect(normalize(point - eye), worldNormal);
    sunlitColor += sun * 0.55 * pow(max(dot(reflection, toSun), 0.0), 12.0);
    litColor += sky * 0.12 * smoothstep(0.2, 1.0, reflection.y);
    #endif
    #ifdef BONES
    // Animals get a second, weak sun halfway between the sun and the viewer, and a bright rim. The player's
    // hands, which are closer, get neither.
    vec3 toEye = normalize(eye - point);
    float fillExposure = max(dot(worldNormal, normalize(toSun + toEye)) - sunExposure, 0.0);
    float rim = pow(1.0 - clamp(dot(worldNormal, toEye), 0.0, 1.0), 3.0) *
                clamp(dot(worldNormal, toSun) + 0.4, 0.0, 1.0);
    litColor += fill * ((surfaceColor.rgb + 0.12) * fillExposure + rim * 0.5) * smoothstep(2.0, 10.0, eyeDistance);
    #endif
    #endif
    #ifdef WATER
    litColor *= water;
    fog *= 0.6;
    waterPoint = vec3(point.xz, 1.0 - fog);
    reflectedSight = (point - eye) * vec3(1.0, -1.0, 1.0);
    #ifdef PLAIN
    float flatness = 1.0 - min(reflectedSight.y / length(reflectedSight.xz), 1.0);
    litColor = mix(litColor, SkyColor(reflectedSight),
                   skyBands[0].a * 0.5 * flatness * flatness * flatness * flatness);
    #endif
    #endif
    #ifdef ADDITIVE
    litColor *= 1.0 - fog;
    #else
    fogColor = FogColor(point, eyeDistance) * fog;
    litColor *= 1.0 - fog;
    #endif
    #ifdef WAVERING
    // Ripples blend the reflections of high objects with that of the sky.
    float skyMix = skyBands[0].a * 0.5 * smoothstep(1.5, 7.0, DistanceFromWater(point));
    vec3 mirroredSight = vec3(point.x - eye.x, eye.y - mist.y + 0.75 + DistanceFromWater(point), point.z - eye.z);
    litColor = mix(litColor, SkyColor(mirroredSight), skyMix);
    sunlitColor *= 1.0 - skyMix;
    fogColor *= 1.0 - skyMix;
    #endif
    litColor = mix(litColor, vec3(1.0), flash) + glow * (1.0 - fog);
    fogColor *= 1.0 - flash;
    #if defined(SHADOWED) || defined(BAKED)
    sunLight = sunlitColor;
    #else
    litColor += sunlitColor;
    #endif
    #ifdef TEXTURED
    baseColor = vec4(litColor, surfaceColor.a);
    addedFog = fogColor;
    #else
    baseColor = vec4(litColor + fogColor, surfaceColor.a);
    #endif
#endif

#if defined(LIT) && defined(SHADOWED)
    // A scope's shadow map is finer near the eye, so it needs less of an offset there.
    float coarseness = dot(vec4(worldToShadow[0].w, worldToShadow[1].w, worldToShadow[2].w, worldToShadow[3].w),
                           vec4(calmPoint, 1.0));
    shadowPoint = worldToShadow * vec4(calmPoint + worldNormal * (shadowLift * coarseness * coarseness), 1.0);
#else
    shadowPoint = vec4(0.0);
#endif
#ifdef TEXTURED
    texturePoint = uv * textureTransform.xy + textureTransform.zw;
#endif
#ifdef DISSOLVING
    meshPoint = position;
    worldPoint = calmPoint;
#endif
#ifdef ROUGH
    // Surface details are projected from the eye. Otherwise they would be stretched to streaks on facets that
    // are seen from the side.
    vec3 sightLine = (calmPoint - eye) / eyeDistance;
    float steepness = smoothstep(0.8, 0.6, worldNormal.y);
    reliefPoint = vec3(sightLine.xy / (1.0 + sightLine.z) * vec2(18.0, 30.0),
                       (1.0 - fog) * smoothstep(8.0, 25.0, eyeDistance) * mix(0.18, 0.35, steepness));
#endif
}
