// Small tools for windows and scenes of level builders: a long press that shows a panel, a switch for any
// node, and an object that flies past.
#pragma once

#include <string>

#include "engine/ui/Text.h"
#include "engine/ui/controls/InputField.h"
#include "game/core/Common.h"
#include "game/ui/widgets/UIBtnBase.h"

namespace game {

class LongClick : public Component {
  public:
    float Ping = 0; // seconds that a press must last; 0: never shows anything
    bool IsAI = false;
    Ref<SceneObject> Info, AiInfo; // `IsAI` chooses which one to show
    void LongPress(bool isStart);
    void UPClick();
    void OnUpdate() override;
    void OnDisabled() override;
    REFLECT(LongClick, Component, Ping, IsAI, Info, AiInfo, LongPress, UPClick)

  private:
    double pressStartTime_ = -1; // negative: not pressed
};

class HideTool : public Component {
  public:
    MaybeRef<Transform> root; // where paths start
    Ref<InputField> inputFiled;
    Ref<UIBtnBase> button;
    Ref<Text> buttonText;
    void OnStarted() override;
    void OnEndEdit(std::string path);
    void OnClick();
    REFLECT(HideTool, Component, root, inputFiled, button, buttonText)

  private:
    void UpdateButtonText();
    Ref<SceneObject> chosenObject_;
};

class MoveForward : public Component { // destroys its object after a second
  public:
    MaybeRef<Transform> target, startPos;
    int32_t MoveSpeed = 10; // metres per second
    void OnStarted() override;
    void OnPhysicsStep() override;
    REFLECT(MoveForward, Component, target, startPos, MoveSpeed)
};

class TestMoveChangeFov : public Component { // only holds a value
  public:
    float FOV = 60;
    REFLECT(TestMoveChangeFov, Component, FOV)
};

} // namespace game
