// What windows and scenes of level builders carry: a long press that tells more, a switch for any node, and
// something that flies past.
#pragma once

#include <string>

#include "engine/ui/Text.h"
#include "engine/ui/controls/InputField.h"
#include "game/core/Common.h"
#include "game/ui/widgets/UIBtnBase.h"

namespace game {

class LongClick : public Component {
  public:
    float Ping = 0; // seconds that a press must last; 0: nothing is ever told
    bool IsAI = false;
    Ref<SceneObject> Info, AiInfo; // which of them it shows
    void LongPress(bool bStart);
    void UPClick();
    void OnUpdate() override;
    void OnDisabled() override;
    REFLECT(LongClick, Component, Ping, IsAI, Info, AiInfo, LongPress, UPClick)

  private:
    double pressedAt_ = -1; // below 0: nobody presses
};

class HideTool : public Component {
  public:
    MaybeRef<Transform> root; // paths lead from here
    Ref<engine::InputField> inputFiled;
    Ref<UIBtnBase> button;
    Ref<engine::Text> buttonText;
    void OnStarted() override;
    void OnEndEdit(std::string path);
    void OnClick();
    REFLECT(HideTool, Component, root, inputFiled, button, buttonText)

  private:
    void Tell();
    Ref<SceneObject> obj_;
};

class MoveForward : public Component { // gone after a second
  public:
    MaybeRef<Transform> target, startPos;
    int32_t MoveSpeed = 10; // metres a second
    void OnStarted() override;
    void OnPhysicsStep() override;
    REFLECT(MoveForward, Component, target, startPos, MoveSpeed)
};

class TestMoveChangeFov : public Component { // holds a value to look at
  public:
    float FOV = 60;
    REFLECT(TestMoveChangeFov, Component, FOV)
};

} // namespace game
