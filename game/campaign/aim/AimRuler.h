// Scales in the scope that show where to aim, to allow for the drop of the bullet and for the wind. Both are
// off until `activeDistance` and `activeWind` are set.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(RulerDir, V_Down, H_Right, H_Left)

// One scale with its marks. The marks move apart as the scope zooms in.
class AimRulerItem : public Component {
  public:
    float Range1 = 5000; // the value at the end of the scale, at a field of view of 45 degrees
    // Pairs of {limit, interval}: a scale that ends at `limit` or more has marks at this interval. The first
    // pair that fits applies.
    std::vector<Vector2> mutlValues{{1000, 1000}, {400, 400}, {150, 200}, {0, 100}};
    RulerDir rulerDir{};
    Vector2 showPositionRange{0, 1e9f}; // hides marks outside; canvas units along the scale
    std::vector<Ref<SceneObject>> mark;
    std::vector<int> rulerScale; // the values of the marks

    Vector2 DistanceToPoint(float scaleValue) const; // canvas units from the centre of the scope
    void OnSliderChanged(float relativeFov);         // the field of view; 1 = 45 degrees
    // Returns whether there is a mark at this value. A mark exactly 50 (wind: 5) below the value also counts.
    bool isInRulerGravity(float distance) const { return HasMarkAt(distance, 50); }
    bool isInRulerWind(float wind) const { return HasMarkAt(wind, 5); }

    REFLECT(AimRulerItem, Component, Range1, mutlValues, rulerDir, showPositionRange, mark)

  private:
    bool HasMarkAt(float scaleValue, int allowedExcess) const;
    float RulerLength() const;
    Vector2 PositionAlongRuler(float offset) const;
    float currentRulerDistace = 0; // the value at the end of the scale, at the current zoom
};

class AimRuler : public Component {
  public:
    Ref<AimRulerItem> distanceRuler, windRuler;
    Ref<Text> currentDistanceText, currentWindText;
    Ref<SceneObject> right, left; // show the direction of the wind
    Ref<Image> GravityAndWindAimPoint;

    // ---- Set these after `Init` ----
    bool activeDistance = false, activeWind = false;
    float maxWind = 50, magnification = 0; // `magnification`: factor from metres to the displayed distance
    int windValue = 0;                     // below 0: to the left
    // For tutorials: while the scale has no mark for the target's distance or for the wind, a hint replaces
    // the aim point. The player has to zoom, which changes the values of the marks.
    bool isGuideGravity = false, isGuideWind = false;
    MaybeRef<SceneObject> disJinatou, windTipsObj;
    bool IsShowGravityAimPoint() const { return isGuideGravity; }
    bool IsShowWindAimPoint() const { return isGuideWind; }
    static bool IsShowGravityAndWindAimPoint() { return false; } // no tutorial has both
    void Init();

    float curDistance = -1;    // -1: there is nothing in range
    Vector2 GetOffset() const; // the aim point, in canvas units from the centre
    bool isGreen = false;      // the aim point is on a living person or animal

    void OnPhysicsStep() override;
    REFLECT(AimRuler, Component, distanceRuler, windRuler, currentDistanceText, currentWindText, right, left,
            GravityAndWindAimPoint, disJinatou, windTipsObj)

  private:
    void OnCameraFovChanged(float degrees);
    void UpdateAimPoint();
    void UpdateHints();
    float cameraFov_ = 60;
};

} // namespace game
