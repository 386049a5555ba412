// Components for debugging. Add them to scene objects by hand.
#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/PointerEvent.h"
#include "game/core/Common.h"

namespace game {

// Moves an object with the finger, and logs both positions each frame.
class test : public Component, public PointerDownHandler, public PointerUpHandler, public DragHandler {
  public:
    Ref<Camera> mainCamera;
    Vector3 pos{0};         // pixels
    Ref<SceneObject> m_obj; // the object that it moves

    void OnPointerDown(PointerEvent& event) override { StorePosition(event); }
    void OnPointerUp(PointerEvent& event) override { StorePosition(event); }
    void OnDrag(PointerEvent& event) override { StorePosition(event); }
    void OnUpdate() override;

    REFLECT(test, Component, mainCamera, pos, m_obj)

  private:
    void StorePosition(const PointerEvent& event) { pos = Vector3(event.position, 0); }
};

// Measures the smallest and the greatest distance between an animal and the hunter.
class TestMaxDisMinDis : public Component {
  public:
    Ref<Transform> Prey;
    bool IsStart = false;
    bool isShowLoge = false; // logs both distances once
    float min = 0, max = 0;  // metres
    std::string PathName;

    void Init(Ref<Transform> prey, const std::string& path);
    void OnUpdate() override;

    REFLECT(TestMaxDisMinDis, Component, Prey, IsStart, isShowLoge, min, max, PathName)
};

} // namespace game
