// Light and fog are computed per vertex; only the shadow is looked up per pixel. So each vertex outputs two
// colours: `still`, which is also visible in the shadow, and `sunny`, which the sun adds. Colours are as
// displayed (sRGB), not linear.
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 uv;

uniform mat4 toClip;  // from the world
uniform mat4 place;   // of the object
uniform mat3 turn;    // for its normals
uniform vec3 eye;

#ifdef BONES
#include "bones.glsl"
#endif

uniform vec4 tint;
uniform vec3 glow;
uniform float flash;

uniform vec3 earth, sky, sun, toSun;
uniform vec3 around; // fraction of the ambient light that reaches the object

uniform int fogKind; // a value of the enumeration `Fog`
uniform vec3 fogNear, fogMiddle, fogFar;
uniform vec3 fogRange; // start, end, density
uniform vec3 mist;     // strength, base, height
uniform vec3 water;

uniform mat4 toShadow;
uniform float shadowLift; // keeps a surface from shadowing itself
out vec4 shadowPoint;

uniform vec4 wind;   // direction (x and z), strength, drift of the clouds in radians
uniform vec3 fill;   // colour of the second sun, which only lights animals
uniform float paleness, veil; // for animals; see Environment.h
uniform float shade; // fraction of the sunlight that a cloud blocks
uniform float time;
uniform vec3 glowing, toDisc; // colour of the glow around the sun or the moon, and its direction

out vec4 still;
#ifdef TEXTURED
uniform vec4 texturePlace;
out vec2 texturePoint;
out vec3 air; // the colour that the fog adds, which the texture must not change
#endif
#if defined(SHADOWED) || defined(BAKED)
out vec3 sunny;
#endif
#ifdef DISSOLVING
out vec3 grain, solid; // the position on the mesh, and in the world
#endif
#ifdef ROUGH
out vec3 spot; // position in the texture with the surface details, and their strength
#endif
#ifdef WATER
out vec3 stream;   // position on the surface (x and z), and how clear the air is up to there
out vec3 mirrored; // direction of the reflected line of sight
#endif
#if defined(WAVERING) || defined(PLAIN)
uniform vec4 bands[16]; // colours of the sky, each for 2.5 degrees of height; alpha is 0 if there are none

// Returns the sky's colour in this direction, blended between the bands.
vec3 SkyAt(vec3 way) {
    float up = clamp(way.y / length(way.xz) * 22.9, 0.0, 14.0);
    return mix(bands[int(up)].rgb, bands[int(up) + 1].rgb, fract(up));
}
#endif
#ifdef WADING
uniform float surface; // height of the water
out float dry;         // metres above the water
#endif
#ifdef SKY
out vec3 sight;
#endif

// Returns the distance from the water's surface, which is 0.75 metres below the base of the mist.
float FromWater(vec3 point) {
    return abs(point.y - mist.y + 0.75);
}

float FogAt(vec3 point, float away) {
    if (fogKind == 1) {
        float up = FromWater(point) - 0.75; // a reflection gets the same fog as the object
        float thick = 1.0 + mist.x * exp(-max(up, 0.0) / (mist.z + 0.03 * away));
        float fog = 0.86 * (1.0 - exp(-max(away - fogRange.x, 0.0) * fogRange.z * thick));
        // Thin sheets of fog form and dissolve over the water and in hollows.
        float breath = 0.5 + 0.5 * sin(point.x * 0.045 + time * 0.11 + 2.0 * sin(point.z * 0.031 - time * 0.07));
        float low = exp(-max(up + 0.5, 0.0) / 0.6);
        float sheet = mist.x * 0.036 * breath * low * smoothstep(25.0, 90.0, away);
        return 1.0 - (1.0 - fog) * (1.0 - sheet);
    }
    if (fogKind == 2) return clamp((away - fogRange.x) / max(fogRange.y - fogRange.x, 0.001), 0.0, 1.0);
    if (fogKind == 3) return 1.0 - exp(-away * fogRange.z);
    if (fogKind == 4) return 1.0 - exp(-away * away * fogRange.z * fogRange.z);
    return 0.0;
}

// Returns the fog's colour. It glows around the sun or the moon, in front of the ridges as well.
vec3 FogColor(vec3 point, float away) {
    if (fogKind != 1) return fogNear;
    vec3 air = mix(mix(fogNear, fogMiddle, smoothstep(250.0, 1300.0, away)), fogFar, smoothstep(1300.0, 4200.0, away));
    return max(air, mix(air, glowing, 0.45 * exp((dot(point - eye, toDisc) / away - 1.0) * 30.0)));
}

// Returns how hard the wind blows there, 0 to 1. Gusts move across the land.
float GustAt(vec2 at) {
    float along = dot(at, wind.xy), across = dot(at, vec2(-wind.y, wind.x));
    float gust = 0.5 + 0.5 * sin(along * 0.11 - time * 0.9 + 1.3 * sin(across * 0.05 + time * 0.13));
    return gust * gust;
}

// Returns how much the clouds shade this place. Their shadows move across the land.
float ShadeAt(vec2 at) {
    vec2 way = vec2(dot(at, wind.xy) * 0.019 - time * 0.11, dot(at, vec2(-wind.y, wind.x)) * 0.023);
    return shade * smoothstep(0.2, 0.8, sin(way.x + 1.2 * sin(way.y)) * cos(way.y * 0.7 + way.x * 0.4));
}

#ifdef BAKED
uniform vec4 lightMapPlace;
out vec2 lightPoint;
out vec3 unlit, faces;
#endif

void main() {
#ifdef BONES
    mat3x4 bone = Bone();
    vec3 point = vec4(position, 1.0) * bone;
    vec3 facing = vec4(normal.xyz, 0.0) * bone;
#else
    vec3 point = (place * vec4(position, 1.0)).xyz;
    vec3 facing = turn * normal.xyz;
#endif
    vec3 rest = point; // without the wind, which doesn't move shadows
#ifdef WADING
    dry = point.y - surface;
#endif
#if defined(LIT) && !defined(BONES)
    float blown = GustAt(point.xz), gust = blown * normal.w;
    float stir = sin(time * 2.6 + point.x * 1.3 + point.z * 0.9) * (0.1 * normal.w + 0.2 * gust);
    point.xz += (wind.xy * (gust * 0.75 + stir) + vec2(-wind.y, wind.x) * stir * 0.4) * wind.z;
#endif

#ifdef WAVERING
    // Distorts a reflection with waves. They are stronger for points that are higher above the water.
    float deep = sqrt(FromWater(point));
    point.xz += normalize(vec2(point.z - eye.z, eye.x - point.x)) * sin(8.0 * deep - time * 1.6 + point.x * 0.3) * 0.045 * deep;
#endif

#ifdef SKY
    // The sky is around the camera and behind everything.
    float drift = wind.w * normal.w;
    sight = mat3(place) * position;
    sight.xz = mat2(cos(drift), -sin(drift), sin(drift), cos(drift)) * sight.xz;
    gl_Position = (toClip * vec4(sight + eye, 1.0)).xyww;
    still = color * tint;
    #ifdef TEXTURED
    air = vec3(0.0);
    #endif
#else
    gl_Position = toClip * vec4(point, 1.0);
    vec4 own = color * tint;
    float away = distance(point, eye);
    #if defined(LIT) && !defined(BONES)
    // Gusts make grass brighter, because its blades show their pale side. The ground between the blades gets
    // brighter as well.
    float meadow = smoothstep(0.85, 0.97, normalize(facing).y) * smoothstep(12.0, 30.0, away);
    own.rgb *= 1.0 + (blown - 0.3) * wind.z * max(min(normal.w, 0.2), 0.16 * meadow);
    #endif
    float fog = FogAt(point, away);
    #ifdef BONES
    fog *= veil;
    #endif
    vec3 lit = own.rgb, sunlit = vec3(0.0);
    vec3 beyond = vec3(0.0);
    #ifdef LIT
    vec3 upright = normalize(facing);
    #ifdef BAKED
    // The ambient light comes from the light map.
    lightPoint = uv * lightMapPlace.xy + lightMapPlace.zw;
    faces = upright;
    unlit = lit * (1.0 - fog) * (1.0 - flash);
    lit = vec3(0.0);
    #else
    lit *= mix(earth, sky, upright.y * 0.5 + 0.5) * around;
    #endif
    float direct = max(dot(upright, toSun), 0.0) * (1.0 - ShadeAt(point.xz));
    vec3 shining = sun;
    #ifdef BONES
    shining = mix(sun, vec3(dot(sun, vec3(0.3, 0.59, 0.11))), paleness * smoothstep(2.0, 10.0, away));
    #endif
    sunlit = own.rgb * shining * direct * (1.0 - fog) * (1.0 - flash);
    #ifdef GLOSSY
    // Steel and lacquer reflect the sun and the sky.
    vec3 back = reflect(normalize(point - eye), upright);
    sunlit += sun * 0.55 * pow(max(dot(back, toSun), 0.0), 12.0);
    lit += sky * 0.12 * smoothstep(0.2, 1.0, back.y);
    #endif
    #ifdef BONES
    // Animals get a second, weak sun halfway between the sun and the viewer, and a bright rim. The player's
    // hands, which are closer, get neither.
    vec3 toEye = normalize(eye - point);
    float lean = max(dot(upright, normalize(toSun + toEye)) - direct, 0.0);
    float rim = pow(1.0 - clamp(dot(upright, toEye), 0.0, 1.0), 3.0) * clamp(dot(upright, toSun) + 0.4, 0.0, 1.0);
    lit += fill * ((own.rgb + 0.12) * lean + rim * 0.5) * smoothstep(2.0, 10.0, away);
    #endif
    #endif
    #ifdef WATER
    lit *= water;
    fog *= 0.6;
    stream = vec3(point.xz, 1.0 - fog);
    mirrored = (point - eye) * vec3(1.0, -1.0, 1.0);
    #ifdef PLAIN
    float level = 1.0 - min(mirrored.y / length(mirrored.xz), 1.0);
    lit = mix(lit, SkyAt(mirrored), bands[0].a * 0.5 * level * level * level * level);
    #endif
    #endif
    #ifdef ADDITIVE
    lit *= 1.0 - fog;
    #else
    beyond = FogColor(point, away) * fog;
    lit *= 1.0 - fog;
    #endif
    #ifdef WAVERING
    // Ripples blend the reflections of high objects with that of the sky.
    float mixed = bands[0].a * 0.5 * smoothstep(1.5, 7.0, FromWater(point));
    lit = mix(lit, SkyAt(vec3(point.x - eye.x, eye.y - mist.y + 0.75 + FromWater(point), point.z - eye.z)), mixed);
    sunlit *= 1.0 - mixed;
    beyond *= 1.0 - mixed;
    #endif
    lit = mix(lit, vec3(1.0), flash) + glow * (1.0 - fog);
    beyond *= 1.0 - flash;
    #if defined(SHADOWED) || defined(BAKED)
    sunny = sunlit;
    #else
    lit += sunlit;
    #endif
    #ifdef TEXTURED
    still = vec4(lit, own.a);
    air = beyond;
    #else
    still = vec4(lit + beyond, own.a);
    #endif
#endif

#if defined(LIT) && defined(SHADOWED)
    // A scope's shadow map is finer near the eye, so it needs less of an offset there.
    float coarse = dot(vec4(toShadow[0].w, toShadow[1].w, toShadow[2].w, toShadow[3].w), vec4(rest, 1.0));
    shadowPoint = toShadow * vec4(rest + upright * (shadowLift * coarse * coarse), 1.0);
#else
    shadowPoint = vec4(0.0);
#endif
#ifdef TEXTURED
    texturePoint = uv * texturePlace.xy + texturePlace.zw;
#endif
#ifdef DISSOLVING
    grain = position;
    solid = rest;
#endif
#ifdef ROUGH
    // Surface details are projected from the eye. Otherwise they would be stretched to streaks on facets that
    // are seen from the side.
    vec3 way = (rest - eye) / away;
    float steep = smoothstep(0.8, 0.6, upright.y);
    spot = vec3(way.xy / (1.0 + way.z) * vec2(18.0, 30.0), (1.0 - fog) * smoothstep(8.0, 25.0, away) * mix(0.18, 0.35, steep));
#endif
}
