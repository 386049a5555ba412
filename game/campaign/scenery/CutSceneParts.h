// What stands in cut scenes and round them.
#pragma once

#include "engine/base/Curve.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

// Its object is hidden while a cut scene plays, whichever it is.
class NodeEvent : public Component {
  public:
    void OnStarted() override;
    void OnDestroyed() override;
    REFLECT(NodeEvent, Component)

  private:
    void Hide(const std::string& key);
    void Show(const std::string& key);
};

// Beside a timeline: the game runs at its normal speed once that has stopped, however it did.
class PlayableTime : public Component {
  public:
    engine::Curve mCurve; // carried along, and changes nothing
    float maxTime = 0;    // seconds of the timeline
    void OnCreated() override;
    void OnDestroyed() override { GiveBack(); }
    REFLECT(PlayableTime, Component, mCurve)

  private:
    void GiveBack();
};

// The player's own blade, on the tracks of a scene that wait for one. Without one the scene has none.
class SetKatana : public Component {
  public:
    void OnStarted() override;
    REFLECT(SetKatana, Component)
};

// The player's own gun: the one of this battle or, in a duel, his rifle.
class TimelineWeaponLoader : public Component {
  public:
    void OnStarted() override;
    REFLECT(TimelineWeaponLoader, Component)
};

void ChangeLayer(SceneObject& object, const std::string& layer); // with all below it

} // namespace game
