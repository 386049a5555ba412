#include "game/ui/notices/Question.h"

namespace game {

void Question::OnChildStart() {
    UIViewBase::OnChildStart();
    confirm->AddListener([this] { Answer(confirmCallback); });
    cancel->AddListener([this] { Answer(cancelCallback); });
}

void Question::Ask(const WinArgs& args, size_t confirmAt, size_t cancelAt) {
    title->text = args.Text(0);
    describe->text = args.Text(1);
    confirmCallback = args.Callback(confirmAt);
    cancelCallback = args.Callback(cancelAt);
}

void Question::Answer(const Action& callback) {
    const Action standing = callback; // it may ask the next question in this window
    CloseSelf();
    if (standing) standing();
}

} // namespace game
