// A question with one or two answers, in the caller's own words.
//
// Arguments: [0] title, [1] text, [2] what Cancel does, [3] what Confirm does; then the words on [4] the
// cancel and [5] the confirm button. Without [3] there is nothing to confirm, and only Cancel is shown.
#pragma once

#include "engine/ui/Text.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

class UniversalPopWin : public UIViewBase {
  public:
    Ref<UIBtnBase> confirm, cancel;
    Ref<Text> title, describe, cancelText, confirmText;

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override; // the same as Cancel

    REFLECT(UniversalPopWin, UIViewBase, confirm, cancel, title, describe, cancelText, confirmText)

  private:
    Action cancelCallback, confirmCallback;
};

} // namespace game
