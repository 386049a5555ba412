// Points of a level that is being built. They are seen while `Marker::areShown` and the game's log are on.
#pragma once

#include <string>
#include <vector>

#include "game/core/Common.h"
#include "game/data/levels/LevelInfo.h"

#include "engine/scene/Component.h"

namespace game {

REFLECT_ENUM(PointItemType, Create, Attack, Hide, Flee, Patrol, PlayerMovePath, CameraMovePath)
REFLECT_ENUM(PointOwner, Enemy, Friend, Neutral, Player, PlayerCamera, Prop)

class Marker : public Component {
  public:
    static inline bool areShown = false;
    void OnUpdate() override {
        if (areShown) Draw();
    }
    virtual void Draw() const {}
    REFLECT(Marker, Component)

  protected:
    void DrawBall(float radius, Color color) const;
};

class PointItem : public Marker {
  public:
    PointItemType type{};
    PointOwner pointOwner{};
    std::vector<PointEvent> pointEvents;
    Color GetOwnerColor() const;
    Color GetPointColor() const;
    void Draw() const override { DrawBall(0.5f, GetOwnerColor()); }
    REFLECT(PointItem, Marker, type, pointOwner, pointEvents)
};

// Its children are a way, in their order.
class PointLine : public Marker {
  public:
    PointOwner pointOwner{};
    Color GetColor() const;
    void Draw() const override;
    REFLECT(PointLine, Marker, pointOwner)
};

class EditorPointItem : public Marker {
  public:
    float radius = 0;
    Color color{1, 0, 0, 1};
    void Draw() const override { DrawBall(radius, color); }
    REFLECT(EditorPointItem, Marker, radius, color)
};

} // namespace game
