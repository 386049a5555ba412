// Scales in the scope that tell where to aim, so that fall and wind bring the bullet where it is wanted. Both
// are off until somebody switches them on.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(RulerDir, V_Down, H_Right, H_Left)

// One scale with its marks, which stand the further apart the closer the scope looks.
class AimRulerItem : public engine::Component {
  public:
    float Range1 = 5000; // what the whole scale stands for, in a view of 45 degrees
    // From so much on, a mark each …
    std::vector<Vector2> mutlValues{{1000, 1000}, {400, 400}, {150, 200}, {0, 100}};
    RulerDir rulerDir{};
    Vector2 showPositionRange{0, 1e9f}; // canvas units along the scale
    std::vector<Ref<SceneObject>> mark;
    std::vector<int> rulerScale; // what the marks say

    Vector2 DistanceToPoint(float value) const; // from the middle of the scope
    void OnSliderChanged(float wideness);       // 1: the view of 45 degrees
    // Whether a mark says so much, or a little less.
    bool isInRulerGravity(float distance) const { return IsMarked(distance, 50); }
    bool isInRulerWind(float wind) const { return IsMarked(wind, 5); }

    REFLECT(AimRulerItem, engine::Component, Range1, mutlValues, rulerDir, showPositionRange, mark)

  private:
    bool IsMarked(float value, int more) const;
    float Length() const;
    Vector2 Along(float way) const;
    float currentRulerDistace = 0; // what the whole scale stands for now
};

class AimRuler : public engine::Component {
  public:
    Ref<AimRulerItem> distanceRuler, windRuler;
    Ref<Text> currentDistanceText, currentWindText;
    Ref<SceneObject> right, left; // where the wind blows
    Ref<Image> GravityAndWindAimPoint;

    // ---- Set these after `Init` ----
    bool activeDistance = false, activeWind = false;
    float maxWind = 50, magnification = 0; // what a metre counts
    int windValue = 0;                     // below 0: to the left
    // Lessons: where to aim is only shown while a mark of the scale says the same; else a sign asks for it.
    bool isGuideGravity = false, isGuideWind = false;
    MaybeRef<SceneObject> disJinatou, windTipsObj;
    bool IsShowGravityAimPoint() const { return isGuideGravity; }
    bool IsShowWindAimPoint() const { return isGuideWind; }
    static bool IsShowGravityAndWindAimPoint() { return false; } // no lesson has both
    void Init();

    float curDistance = -1;    // -1: nothing is there
    Vector2 GetOffset() const; // where to aim, from the middle
    bool isGreen = false;      // somebody who lives would be hit there

    void OnPhysicsStep() override;
    REFLECT(AimRuler, engine::Component, distanceRuler, windRuler, currentDistanceText, currentWindText,
            right, left, GravityAndWindAimPoint, disJinatou, windTipsObj)

  private:
    void OnCameraFovChanged(float degrees);
    void Judge();
    void Teach();
    float fov_ = 60;
};

} // namespace game
