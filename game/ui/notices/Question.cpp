#include "game/ui/notices/Question.h"

namespace game {

void Question::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    asked = args.As<Asked>();
    title->text = asked.title;
    describe->text = asked.text;
}

void Question::Answer(Action callback) { // by value, because it may open this window again
    CloseSelf();
    if (callback) callback();
}

} // namespace game
