// The dialog of the layout editor: a question with two answers and, if `canClose`, a close button.
#include "engine/scene/SceneObject.h"
#include "game/ui/notices/Question.h"

namespace game {
namespace {

class MessageCustomPopUI : public Question {
  public:
    Ref<SceneObject> close;
    Ref<Text> canceltxt, confirmtxt;

    void Refresh(const WinArgs& args) override {
        const std::string authoredTitle = title->text;
        Question::Refresh(args);
        title->text = authoredTitle;
        close->SetActive(question.canClose);
        canceltxt->text = question.cancelWord;
        confirmtxt->text = question.confirmWord;
    }
    REFLECT(MessageCustomPopUI, Question, close, canceltxt, confirmtxt)
};
REGISTER_COMPONENT(MessageCustomPopUI)

} // namespace
} // namespace game
