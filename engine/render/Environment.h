// The light, air and sky of a place at one time of day. Colours are as displayed (sRGB), not linear.
//
// Light comes from the ground, the sky and one sun, which casts shadows. By default, the air is a mist that
// lies in the valley and thins with height, so that ridges are pale at the foot and clear at the crest. `fog`
// can select a plain fog instead.
#pragma once

#include <memory>

#include "engine/assets/Assets.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/render/Material.h"
#include "engine/render/land/PaintedSky.h"
#include "engine/render/light/LightProbes.h"

namespace engine {

class Extras;
class SceneObject;

REFLECT_ENUM(Fog, None, Valley, Linear, Exponential, ExponentialSquared)

class Environment : public Asset {
  public:
    // The environment of all cameras that don't have their own.
    static std::shared_ptr<Environment> Current();

    // Reads the light of this time of day from the place's model, and shows the sky that belongs to it. The
    // model has nodes such as "light_dusk" and "sky_dusk". Returns false if it has no such light.
    bool Use(Ref<SceneObject> model, std::string_view timeOfDay);
    void Read(const Extras& settings);

    // ---- Sun ----
    float heading = 0;                     // where the place faces, in degrees to the right of the z axis
    float sunAzimuth = 72, sunHeight = 30; // degrees to the right of `heading`, and above the horizon
    Color sun{1, 0.886f, 0.706f, 1};
    float sunStrength = 0.95f;
    Vector3 ToSun() const;
    void SetSunDirection(Vector3 lightDirection);

    // ---- Ambient light ----
    Color sky{0.604f, 0.647f, 0.682f, 1}, earth{0.416f, 0.404f, 0.369f, 1};
    std::shared_ptr<LightProbes> probes; // null: the same everywhere

    // ---- Makes animals easier to spot. Meshes near the camera, such as hands, stay as they are ----
    float fill = 0; // strength of a second, weak sun on the viewer's side
    // How much of the sun's colour is replaced by grey, 0 to 1. A low sun would make brown fur red.
    float paleness = 0.55f;
    float veil = 0.45f; // fraction of the fog that covers animals; all of it would hide a duck

    // ---- Air. All fogs except `Valley` have the colour `fogNear` ----
    Fog fog = Fog::Valley;
    Color fogNear{0.729f, 0.796f, 0.784f, 1}, fogMiddle{0.776f, 0.824f, 0.8f, 1},
        fogFar{0.867f, 0.851f, 0.784f, 1};
    float fogStart = 150, fogEnd = 300, fogDensity = 0.0009f; // only linear fog uses `fogEnd`
    // The mist in the valley: its strength, the height (y) of its densest part, and how many metres further
    // up only a third of it is left.
    float mist = 18, mistBase = -9, mistHeight = 9;

    Color water{0.835f, 0.886f, 0.871f, 1};   // tints surfaces of water
    Color horizon{0.596f, 0.706f, 0.761f, 1}; // behind everything, where no sky is drawn

    PaintedSky paintedSky; // of the current place

    // A sky for places whose model has none, with the shader "Sky". It is drawn on a sphere around the
    // camera. The texture goes around it once, and its middle is in the direction of the z axis.
    std::shared_ptr<Material> skyMaterial;

    // ---- Wind: plants bend, clouds drift, their shadows travel ----
    // The azimuth is measured like the sun's. Strength: how many metres the top of the tallest tree bends.
    float windAzimuth = 60, windStrength = 0;
    float cloudShade = 0;            // fraction of the sunlight that a cloud blocks
    Vector4 Wind(double time) const; // direction (x and z), strength, drift of the clouds in radians

    // ---- Surface details of the land, which are only drawn through a scope ----
    float closeView = 10; // drawn if the field of view is smaller than this, in degrees

    // ---- Shadows. They fall in a square around `shadowCentre`, `shadowSize` metres wide ----
    bool shadows = true;
    Vector3 shadowCentre{0, 0, 95};
    float shadowSize = 250;

    REFLECT(Environment, void, heading, sunAzimuth, sunHeight, sun, sunStrength, sky, earth, probes, fog,
            fogNear, fogMiddle, fogFar, fogStart, fogEnd, fogDensity, mist, mistBase, mistHeight, water,
            horizon, skyMaterial, fill, paleness, veil, closeView, windAzimuth, windStrength, cloudShade,
            shadows, shadowCentre, shadowSize)
};

} // namespace engine
