// Components for the objects in cut scenes, and for those around them.
#pragma once

#include "engine/base/Curve.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

// Hides its object while any cut scene plays.
class NodeEvent : public Component {
  public:
    void OnStarted() override;
    void OnDestroyed() override;
    REFLECT(NodeEvent, Component)

  private:
    void HideObject(const std::string& sceneKey);
    void ShowObjectIfNoSceneRuns(const std::string& sceneKey);
};

// Sets the game back to its normal speed when the timeline on the same object stops.
class PlayableTime : public Component {
  public:
    Curve mCurve;      // unused
    float maxTime = 0; // length of the timeline in seconds
    void OnCreated() override;
    void OnDestroyed() override { ResetGameSpeed(); }
    REFLECT(PlayableTime, Component, mCurve)

  private:
    void ResetGameSpeed();
};

// Puts the player's own blade on the scene's tracks for a katana. Does nothing if the player has none.
class SetKatana : public Component {
  public:
    void OnStarted() override;
    REFLECT(SetKatana, Component)
};

// Adds the player's own gun: the weapon of this battle or, in a duel, the rifle.
class TimelineWeaponLoader : public Component {
  public:
    void OnStarted() override;
    REFLECT(TimelineWeaponLoader, Component)
};

void ChangeLayer(SceneObject& object, const std::string& layerName); // also of all objects below it

} // namespace game
