// Markers for building levels. They are drawn while `Marker::areShown` is set and the game's log is on.
// `MapPoint` and `MapProps` belong to older levels: those in the format from before `LevelInfo`.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/core/Common.h"
#include "game/data/levels/LevelInfo.h"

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
    void DrawBall(float radius, Color color, float heightOffset = 0) const;
    void DrawCube(float edgeLength, Color color) const;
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

// A path through its children, in their order.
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

// ---- For older levels ----

REFLECT_ENUM(MapPointType, Creat, Attack, Hide, Retreat, Patro, Props, Born)
REFLECT_ENUM(PointFunctionName, None, PointAction_WaitSecond, PointAction_Attack, PointAction_Detonate,
             PointAction_DetonateSelf, PointAction_Evacuate, PointAction_Give, PointAction_Idle,
             PointAction_Recive, PointAction_Vigilance)

struct MapPointFunction {
    PointFunctionName function{};
    std::string arg1, arg2;
    MapPointFunction() = default;
    MapPointFunction(const std::string& functionName, std::string firstArgument, std::string secondArgument);
    REFLECT(MapPointFunction, void, function, arg1, arg2)
};

class MapPoint : public Marker {
  public:
    game::AIType AiType{};
    MapPointType PointType{};
    bool isPlayer = false, showLabel = true;
    std::vector<MapPointFunction> functions;
    void Draw() const override; // the colour says whose point it is, the shape its purpose
    REFLECT(MapPoint, Marker, AiType, PointType, isPlayer, showLabel, functions)

  private:
    Color ColorOfOwner() const;
};

class MapProps : public Marker {
  public:
    MaybeRef<MapProps> target; // a line is drawn to it
    Color lineColor{0, 1, 0, 1};
    bool showLabel = true;
    void Draw() const override;
    REFLECT(MapProps, Marker, target, lineColor, showLabel)
};

} // namespace game
