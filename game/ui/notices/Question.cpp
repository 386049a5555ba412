#include "game/ui/notices/Question.h"

namespace game {

void Question::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    question = args.As<QuestionArgs>();
    title->text = question.title;
    describe->text = question.text;
}

void Question::CloseWithAnswer(Action callback) { // by value, because it may open this window again
    CloseSelf();
    if (callback) callback();
}

} // namespace game
