#include "engine/render/shaders/Shaders.h"

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

namespace engine {

namespace {

constexpr std::pair<const char*, Shaders::Kind> kNames[] = {
    {"Lit", Shaders::Lit},          {"Grass", Shaders::Grass},       {"Unlit", Shaders::Unlit},
    {"Water", Shaders::Water},      {"Mirrored", Shaders::Mirrored}, {"Sky", Shaders::Sky},
    {"Ghost", Shaders::Ghost},      {"Additive", Shaders::Additive}, {"Shadow", Shaders::Shadow},
    {"Basic/Pbr", Shaders::Glossy}, {"Basic/Diffuse", Shaders::Lit}, // for rifles
};

// Light and air are computed at the corners; only the shadow is looked up at each pixel. So a corner hands on
// two colours: `still`, which is there in the shadow too, and `sunny`, which the sun adds. All are as
// displayed.
const char* const kVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 uv;

uniform mat4 toClip;  // from the world
uniform mat4 place;   // of the object
uniform mat3 turn;    // of its normals
uniform vec3 eye;

#ifdef BONES
layout(location = 4) in uvec4 joint;
layout(location = 5) in vec4 weight;
uniform vec4 joints[3 * MOST_JOINTS]; // rows

mat3x4 Joint(uint index) {
    int row = int(index) * 3;
    return mat3x4(joints[row], joints[row + 1], joints[row + 2]);
}
#endif

uniform vec4 tint;
uniform vec3 glow;
uniform float flash;

uniform vec3 earth, sky, sun, toSun;
uniform vec3 around; // the share of earth and sky that is seen from here

uniform int fogKind; // as the enumeration Fog
uniform vec3 fogNear, fogMiddle, fogFar;
uniform vec3 fogRange; // start, end, density
uniform vec3 mist;     // strength, base, height
uniform vec3 water;

uniform mat4 toShadow;
uniform float shadowLift; // keeps a surface out of its own shadow
out vec3 shadowPoint;

uniform vec4 wind;   // its way, how strong, how far clouds have drifted
uniform vec3 fill;   // of the second sun, for what moves
uniform float shade; // of clouds at their darkest
uniform float time;
uniform vec3 glowing, toDisc; // of sun or moon

out vec4 still;
#ifdef TEXTURED
uniform vec4 texturePlace;
out vec2 texturePoint;
out vec3 air; // what the texture has no part in
#endif
#ifdef LIT
out vec3 sunny;
#endif
#ifdef DISSOLVING
out vec3 grain, solid; // the place on the mesh, and in the world
#endif
#ifdef ROUGH
out vec3 spot; // where its small forms are found, and how much of them is seen
#endif
#ifdef WATER
out vec3 stream;   // the place on the surface, and how clear the air is up to there
out vec3 mirrored; // the way that a look takes from there
#endif
#if defined(WAVERING) || defined(PLAIN)
uniform vec4 bands[16]; // of the sky, each 2.5 degrees high; none where they are black

// The sky there, from band to band without a step.
vec3 SkyAt(vec3 way) {
    float up = clamp(way.y / length(way.xz) * 22.9, 0.0, 14.0);
    return mix(bands[int(up)].rgb, bands[int(up) + 1].rgb, fract(up));
}
#endif
#ifdef WADING
uniform float surface; // of the water
out float dry;         // metres above it
#endif
#ifdef SKY
out vec3 sight;
#endif

// Still water lies 0.75 below the land.
float FromWater(vec3 point) {
    return abs(point.y - mist.y + 0.75);
}

float FogAt(vec3 point, float away) {
    if (fogKind == 1) {
        float up = FromWater(point) - 0.75; // what water mirrors, it mirrors with its air
        float thick = 1.0 + mist.x * exp(-max(up, 0.0) / (mist.z + 0.03 * away));
        float fog = 0.86 * (1.0 - exp(-max(away - fogRange.x, 0.0) * fogRange.z * thick));
        // Thin sheets lie on the water and in hollows; they form and dissolve.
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

// Air shines around sun and moon, before the ridges too.
vec3 FogColor(vec3 point, float away) {
    if (fogKind != 1) return fogNear;
    vec3 air = mix(mix(fogNear, fogMiddle, smoothstep(250.0, 1300.0, away)), fogFar, smoothstep(1300.0, 4200.0, away));
    return max(air, mix(air, glowing, 0.45 * exp((dot(point - eye, toDisc) / away - 1.0) * 30.0)));
}

// How hard the wind blows there: gusts run over the land with it.
float GustAt(vec2 at) {
    float along = dot(at, wind.xy), across = dot(at, vec2(-wind.y, wind.x));
    float gust = 0.5 + 0.5 * sin(along * 0.11 - time * 0.9 + 1.3 * sin(across * 0.05 + time * 0.13));
    return gust * gust;
}

// The shadow of clouds that travels over the land.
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
    mat3x4 bone = Joint(joint.x) * weight.x + Joint(joint.y) * weight.y + Joint(joint.z) * weight.z +
                  Joint(joint.w) * weight.w;
    vec3 point = vec4(position, 1.0) * bone;
    vec3 facing = vec4(normal.xyz, 0.0) * bone;
#else
    vec3 point = (place * vec4(position, 1.0)).xyz;
    vec3 facing = turn * normal.xyz;
#endif
    vec3 rest = point; // without wind: shadows stay where they are
#ifdef WADING
    dry = point.y - surface;
#endif
#if defined(LIT) && !defined(BONES)
    float blown = GustAt(point.xz), gust = blown * normal.w;
    float stir = sin(time * 2.6 + point.x * 1.3 + point.z * 0.9) * (0.1 * normal.w + 0.2 * gust);
    point.xz += (wind.xy * (gust * 0.75 + stir) + vec2(-wind.y, wind.x) * stir * 0.4) * wind.z;
#endif

#ifdef WAVERING
    // Waves run through what water shows. The higher that stands, the wider they throw it to the sides.
    float deep = sqrt(FromWater(point));
    point.xz += normalize(vec2(point.z - eye.z, eye.x - point.x)) * sin(8.0 * deep - time * 1.6 + point.x * 0.3) * 0.045 * deep;
#endif

#ifdef SKY
    // Around the camera, and behind everything.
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
    // Blades turn their pale side up, and so does the meadow between them.
    float meadow = smoothstep(0.85, 0.97, normalize(facing).y) * smoothstep(12.0, 30.0, away);
    own.rgb *= 1.0 + (blown - 0.3) * wind.z * max(min(normal.w, 0.2), 0.16 * meadow);
    #endif
    float fog = FogAt(point, away);
    #ifdef BONES
    fog *= 0.45; // mist lies behind an animal more than before it: a duck would drown in it
    #endif
    vec3 lit = own.rgb;
    vec3 beyond = vec3(0.0);
    #ifdef LIT
    vec3 upright = normalize(facing);
    #ifdef BAKED
    // Light without direction comes from the map.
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
    // A low sun would turn brown fur red, and who looks for a bear doesn't look for that.
    shining = mix(sun, vec3(dot(sun, vec3(0.3, 0.59, 0.11))), 0.55 * smoothstep(2.0, 10.0, away));
    #endif
    sunny = own.rgb * shining * direct * (1.0 - fog) * (1.0 - flash);
    #ifdef GLOSSY
    // Steel and lacquer throw back the sun and the sky, each facet in its turn.
    vec3 back = reflect(normalize(point - eye), upright);
    sunny += sun * 0.55 * pow(max(dot(back, toSun), 0.0), 12.0);
    lit += sky * 0.12 * smoothstep(0.2, 1.0, back.y);
    #endif
    #ifdef BONES
    // What moves has a second, weak sun half way to the viewer, and a rim where it turns away. Hands need neither.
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
    // Ripples mix what stands high with the sky behind it.
    float mixed = bands[0].a * 0.5 * smoothstep(1.5, 7.0, FromWater(point));
    lit = mix(lit, SkyAt(vec3(point.x - eye.x, eye.y - mist.y + 0.75 + FromWater(point), point.z - eye.z)), mixed);
    sunny *= 1.0 - mixed;
    beyond *= 1.0 - mixed;
    #endif
    lit = mix(lit, vec3(1.0), flash) + glow * (1.0 - fog);
    beyond *= 1.0 - flash;
    #ifdef TEXTURED
    still = vec4(lit, own.a);
    air = beyond;
    #else
    still = vec4(lit + beyond, own.a);
    #endif
#endif

#if defined(LIT) && defined(SHADOWED)
    shadowPoint = (toShadow * vec4(rest + upright * shadowLift, 1.0)).xyz;
#else
    shadowPoint = vec3(0.0);
#endif
#ifdef TEXTURED
    texturePoint = uv * texturePlace.xy + texturePlace.zw;
#endif
#ifdef DISSOLVING
    grain = position;
    solid = rest;
#endif
#ifdef ROUGH
    // Laid on as the eye sees the land: along a facet that it sees from the side, they would be drawn out to streaks.
    vec3 way = (rest - eye) / away;
    float steep = smoothstep(0.8, 0.6, upright.y);
    spot = vec3(way.xy / (1.0 + way.z) * vec2(18.0, 30.0), (1.0 - fog) * smoothstep(8.0, 25.0, away) * mix(0.18, 0.35, steep));
#endif
}
)";

const char* const kFragment = R"(
in vec4 still;
in vec3 shadowPoint;
#ifdef LIT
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
    // Through a scope, single pixels of the map would be seen: as a saw, where the sun is low.
    return 0.5 * (textureOffset(shadow, place, ivec2(0, -1)) + textureOffset(shadow, place, ivec2(0, 1)));
    #else
    return texture(shadow, place);
    #endif
}
#endif
#ifdef DISSOLVING
in vec3 grain, solid;
uniform float dissolved;
uniform vec4 hole; // its middle and radius; without one, all of it dissolves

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

// The sky's bands, bent by the waves. The flatter a look meets the water, the more of them it sees.
vec4 Mirrored(float wave) {
    float steep = mirrored.y / length(mirrored.xz), flat_ = 1.0 - min(steep, 1.0);
    vec4 above = bands[int(clamp(steep * 22.9 + 1.0 + 2.2 * wave, 0.0, 15.0))];
    return vec4(above.rgb, above.a * 0.5 * flat_ * flat_ * flat_ * flat_);
}

// Bright ripples that drift. Too far away they would only flicker.
float Ripples(float wave) {
    float size = fwidth(stream.x) + fwidth(stream.y);
    return smoothstep(0.62, 0.7, wave) * stream.z * clamp(1.6 - size * 2.0, 0.0, 1.0);
}

#ifdef GLINTING
uniform vec3 glowing, toDisc;

// Small waves throw the sun or the moon to the viewer, the more the nearer they lie below it. Far ones are only a shimmer.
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
#ifdef SKY
in vec3 sight;
uniform vec3 glowing, toDisc;
#endif
#ifdef WADING
in float dry;
#endif
uniform float opacity;
out vec4 seen;

#ifdef BAKED
in vec2 lightPoint;
in vec3 unlit, faces;
uniform sampler2D lightMap, lightWays, lightMask;
uniform float directed;

// Where most of it comes from one side, what faces that is brighter.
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
#ifdef LIT
    vec3 sunlit = sunny;
    #ifdef SHADOWED
    sunlit *= SunAt(shadowPoint);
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
    color.a += (1.0 - color.a) * 0.3 * smoothstep(0.0, 0.6, wave); // waves cut what still water mirrors
    #ifdef GLINTING
    float glint = Glints(wave);
    color.rgb = mix(color.rgb, glowing * 1.1, glint);
    color.a = max(color.a, glint);
    #endif
#endif
#ifdef SKY
    color.rgb += glowing * 0.22 * exp((dot(normalize(sight), toDisc) - 1.0) * 30.0) * (1.0 - color.rgb);
    // So soft a glow would show the steps of its colours.
    color.rgb += (fract(52.983 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))) - 0.5) / 255.0;
#endif
#ifdef DISSOLVING
    // A glowing edge runs ahead of what has gone.
    float left = hole.w > 0.0 ? distance(solid, hole.xyz) / hole.w - 1.2 * min(dissolved, 1.0) : -dissolved;
    if (!gl_FrontFacing) color.rgb *= vec3(0.34, 0.17, 0.15); // the inside of what lies behind
    if (left < 0.07) { // elsewhere nothing comes of it
        left += (Noise(grain * 26.0) * 0.6 + Noise(grain * 70.0) * 0.4) * (hole.w > 0.0 ? 0.35 : 1.0);
        if (left < 0.0) discard;
        color.rgb = mix(vec3(1.0, 0.72, 0.36), color.rgb, smoothstep(0.0, 0.07, left));
    }
#endif
    color.a *= opacity;
    seen = color;
}
)";

// What the sun sees: only distances.
const char* const kShadowVertex = R"(
layout(location = 0) in vec3 position;
uniform mat4 toClip;
uniform mat4 place;
#ifdef BONES
layout(location = 4) in uvec4 joint;
layout(location = 5) in vec4 weight;
uniform vec4 joints[3 * MOST_JOINTS];
mat3x4 Joint(uint index) {
    int row = int(index) * 3;
    return mat3x4(joints[row], joints[row + 1], joints[row + 2]);
}
#endif
void main() {
#ifdef BONES
    mat3x4 bone = Joint(joint.x) * weight.x + Joint(joint.y) * weight.y + Joint(joint.z) * weight.z +
                  Joint(joint.w) * weight.w;
    gl_Position = toClip * vec4(vec4(position, 1.0) * bone, 1.0);
#else
    gl_Position = toClip * (place * vec4(position, 1.0));
#endif
}
)";
const char* const kShadowFragment = "void main() {}\n";

} // namespace

bool Shaders::Exists(std::string_view name) {
    return std::ranges::any_of(kNames, [name](const auto& known) { return name == known.first; });
}

Shaders::Kind Shaders::Find(std::string_view name) {
    for (const auto& [known, kind] : kNames)
        if (name == known) return kind;
    return Lit;
}

ShaderProgram& Shaders::Program(Kind kind, unsigned variant) {
    static std::unique_ptr<ShaderProgram> programs[Count][1024];
    std::unique_ptr<ShaderProgram>& program = programs[kind][variant];
    if (program) return *program;

    static const char* const kKindDefines[] = {"LIT", "LIT",   "UNLIT",    "WATER", "LIT",
                                               "SKY", "GHOST", "ADDITIVE", "DEPTH", "LIT"};
    std::string head = std::string("#define ") + kKindDefines[kind] + "\n#define MOST_JOINTS " +
                       std::to_string(kMostJoints) + "\n";
    if (kind == Mirrored) head += "#define WAVERING\n";
    if (kind == Glossy) head += "#define GLOSSY\n";
    if (variant & Bones) head += "#define BONES\n";
    if (variant & Textured) head += "#define TEXTURED\n";
    if (variant & Dissolving) head += "#define DISSOLVING\n";
    if (variant & Shadowed) head += "#define SHADOWED\n";
    if (variant & Soft) head += "#define SOFT\n";
    if (variant & Rough) head += "#define ROUGH\n";
    if (variant & Wading) head += "#define WADING\n";
    if (variant & Plain) head += "#define PLAIN\n";
    if (variant & Glinting) head += "#define GLINTING\n";
    if (variant & Baked) head += "#define BAKED\n";
    program =
        std::make_unique<ShaderProgram>(kNames[kind].first, head + (kind == Shadow ? kShadowVertex : kVertex),
                                        head + (kind == Shadow ? kShadowFragment : kFragment));
    return *program;
}

} // namespace engine
