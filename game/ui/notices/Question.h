// What the windows with a text and two answers have in common.
//
//     PopupWin(WinName::MessagePopUI, OpenFlag::Popup, Asked{.title = title, .confirm = Delete});
#pragma once

#include <optional>
#include <string>

#include "engine/ui/Text.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

struct Asked {
    std::string title = {}, text = {};
    Action cancel = {}, confirm = {};
    std::string cancelWord = {}, confirmWord = {}; // where the window has none of its own
    bool canClose = false;                         // without an answer, where the window leaves it open
};

// What a question about money is opened with.
struct PriceAsked {
    std::string text = {}, title = {};
    std::optional<int64_t> amount = {};
    int money = -1; // of which kind: the place of its picture
    std::string hint = {}, okWord = {};
    Action ok = {};
};

class Question : public UIViewBase {
  public:
    Ref<UIBtnBase> confirm;
    Ref<Text> title, describe;

    void Confirm() { Answer(asked.confirm); }
    void Cancel() { Answer(asked.cancel); }
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override { CloseSelf(); } // no answer at all

    REFLECT(Question, UIViewBase, confirm, title, describe, Confirm, Cancel)

  protected:
    void Answer(Action callback);
    Asked asked;
};

} // namespace game
