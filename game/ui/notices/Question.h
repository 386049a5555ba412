// Base class of the windows that show a text and two answers.
//
//     PopupWin(WinName::MessagePopUI, OpenFlag::Popup, QuestionArgs{.title = title, .confirm = Delete});
#pragma once

#include <optional>
#include <string>

#include "engine/ui/Text.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

struct QuestionArgs {
    std::string title = {}, text = {};
    Action cancel = {}, confirm = {};
    // Labels of the buttons, if the window lets the caller choose them.
    std::string cancelWord = {}, confirmWord = {};
    bool canClose = false; // shows a close button, if the window has one
};

// Argument of the windows that ask about money.
struct PriceQuestionArgs {
    std::string text = {}, title = {};
    std::optional<int64_t> amount = {};
    int money = -1; // the kind of money, as an index into the window's `MoneySprite`
    std::string hint = {}, okWord = {};
    Action ok = {};
};

class Question : public UIViewBase {
  public:
    Ref<UIBtnBase> confirm;
    Ref<Text> title, describe;

    void Confirm() { CloseWithAnswer(question.confirm); }
    void Cancel() { CloseWithAnswer(question.cancel); }
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override { CloseSelf(); } // closes without an answer

    REFLECT(Question, UIViewBase, confirm, title, describe, Confirm, Cancel)

  protected:
    void CloseWithAnswer(Action callback);
    QuestionArgs question;
};

} // namespace game
