// A question of the window that arranges the hunt's controls, with two answers and sometimes a way out.
// [0] text, [1] whether there is one, [2] what Cancel does, [3] what Confirm does, [4], [5] their words
#include "engine/scene/SceneObject.h"
#include "game/ui/notices/Question.h"

namespace game {
namespace {

class MessageCustomPopUI : public Question {
  public:
    Ref<SceneObject> close;
    Ref<Text> canceltxt, confirmtxt;

    void Refresh(const WinArgs& args) override {
        Question::Refresh(args);
        Ask({std::string(title->text), args.Text(0), args.Callback(2), args.Callback(3)}, 3, 2);
        const bool* canClose = args.Get<bool>(1);
        close->SetActive(canClose && *canClose);
        canceltxt->text = args.Text(4);
        confirmtxt->text = args.Text(5);
    }
    REFLECT(MessageCustomPopUI, Question, close, canceltxt, confirmtxt)
};
REGISTER_COMPONENT(MessageCustomPopUI)

} // namespace
} // namespace game
