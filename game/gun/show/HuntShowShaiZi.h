// A die that is thrown onto a table and lands on the number that the match has rolled.
#pragma once

#include <memory>

#include "engine/animation/StateMachine.h"
#include "engine/frame/Routine.h"
#include "engine/render/Camera.h"
#include "game/core/Common.h"

namespace game {

class HuntShowShaiZi : public Component {
  public:
    Ref<Camera> diceCamera;
    Ref<SceneObject> Shaizi;
    Ref<StateMachine> ShaoziAnim;

    std::shared_ptr<RenderTexture> ShowShaizi(int ThrowNum); // returns the same texture until `Hide`
    void Hide();
    void WarmUp(); // draws the table and the die in advance

    void OnStarted() override;
    void OnDestroyed() override { Hide(); }
    REFLECT(HuntShowShaiZi, Component, diceCamera, Shaizi, ShaoziAnim)

  private:
    Routine IEShow(int ThrowNum); // throws the die, which lands on `ThrowNum`
    std::shared_ptr<RenderTexture> dicePicture_;
    RoutineHandle _CorShow; // the throw in progress
};

} // namespace game
