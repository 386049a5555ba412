// Light, air and sky of a place at one time of day. Colours are as displayed.
//
// Light comes from the earth below, the sky above and one sun with shadows. The air is mist that lies in the
// valley and thins upwards, so that ridges are pale at the foot and clear at the crest. Callers may ask for a
// plain fog instead.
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
    // The one that cameras use unless they have their own.
    static std::shared_ptr<Environment> Current();

    // A place's model carries a light for each time of day, "light_dusk", and a sky to it, "sky_dusk". Shows
    // that sky and takes over the light; false when the place has none of that name.
    bool Use(Ref<SceneObject> place, std::string_view timeOfDay);
    void Read(const Extras& settings);

    // ---- Sun: degrees to the right of `heading`, and above the horizon ----
    float heading = 0;
    float sunAzimuth = 72, sunHeight = 30;
    Color sun{1, 0.886f, 0.706f, 1};
    float sunStrength = 0.95f;
    Vector3 ToSun() const;
    void SetSunDirection(Vector3 fromTheSun);

    // ---- Light without direction ----
    Color sky{0.604f, 0.647f, 0.682f, 1}, earth{0.416f, 0.404f, 0.369f, 1};
    std::shared_ptr<LightProbes> probes; // none: the same everywhere

    // ---- What moves and stands far away, so that it is found: animals, not the hands ----
    float fill = 0; // strength of a second, weak sun from the viewer's side
    // Share of the sun's colour that it doesn't take on: a low sun makes brown fur red.
    float paleness = 0.55f;
    float veil = 0.45f; // share of the air's mist that lies before it: a duck would drown in all of it

    // ---- Air. Plain fogs are of the colour `fogNear` ----
    Fog fog = Fog::Valley;
    Color fogNear{0.729f, 0.796f, 0.784f, 1}, fogMiddle{0.776f, 0.824f, 0.8f, 1},
        fogFar{0.867f, 0.851f, 0.784f, 1};
    float fogStart = 150, fogEnd = 300, fogDensity = 0.0009f; // the end is for linear fog
    float mist = 18, mistBase = -9, mistHeight = 9;

    Color water{0.835f, 0.886f, 0.871f, 1};   // tints surfaces of water
    Color horizon{0.596f, 0.706f, 0.761f, 1}; // behind everything, where no sky is drawn

    PaintedSky painted; // of the place in use

    // Of the shader "Sky": drawn all around, for places whose model brings no sky. Its texture runs once
    // around from behind, and from the lowest point to the highest.
    std::shared_ptr<Material> skyMaterial;

    // ---- Wind: plants bend, clouds drift, their shadows travel ----
    // Azimuth: as the sun's. Strength: metres that it bends the top of the tallest tree.
    float windAzimuth = 60, windStrength = 0;
    float cloudShade = 0;            // share of the sun that a cloud takes away
    Vector4 Wind(double time) const; // as the shaders read it

    // ---- Small forms of the land, which only a scope shows ----
    float closeView = 10; // degrees: where a camera sees less, they are drawn

    // ---- Shadows: a square box around a point, seen from the sun ----
    bool shadows = true;
    Vector3 shadowCentre{0, 0, 95};
    float shadowSize = 250;

    REFLECT(Environment, void, heading, sunAzimuth, sunHeight, sun, sunStrength, sky, earth, probes, fog,
            fogNear, fogMiddle, fogFar, fogStart, fogEnd, fogDensity, mist, mistBase, mistHeight, water,
            horizon, skyMaterial, fill, paleness, veil, closeView, windAzimuth, windStrength, cloudShade,
            shadows, shadowCentre, shadowSize)
};

} // namespace engine
