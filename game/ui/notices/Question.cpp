#include "game/ui/notices/Question.h"

namespace game {

void Question::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    asked = args.As<Asked>();
    title->text = asked.title;
    describe->text = asked.text;
}

void Question::Answer(Action callback) { // its own: it may ask the next question in this window
    CloseSelf();
    if (callback) callback();
}

} // namespace game
