// What the windows with a text and two answers have in common. Each has its own order of arguments.
#pragma once

#include "engine/ui/Text.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

class Question : public UIViewBase {
  public:
    Ref<UIBtnBase> confirm, cancel;
    Ref<Text> title, describe;

    void OnChildStart() override;
    void OnPhysicalBack() override { CloseSelf(); } // no answer at all

    REFLECT(Question, UIViewBase, confirm, cancel, title, describe)

  protected:
    void Ask(const WinArgs& args, size_t confirmAt, size_t cancelAt); // [0] title, [1] text

  private:
    void Answer(const Action& callback);
    Action confirmCallback, cancelCallback;
};

} // namespace game
