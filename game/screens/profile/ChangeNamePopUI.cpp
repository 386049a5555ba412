// Lets the player change their name.

#include <limits>

#include "engine/ui/controls/InputField.h"
#include "game/core/LanguageController.h"
#include "game/player/NameRules.h"
#include "game/player/Player.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

class ChangeNamePopUI : public UIViewBase {
  public:
    Ref<InputField> inputlabel;
    Ref<Text> Limit;
    Color FullColor{1}; // of `Limit` after the player has typed more than fits

    void OnChildStart() override {
        UIViewBase::OnChildStart();
        normalLimitColor_ = Limit->color;
        inputlabel->onChanged.Add(this, &ChangeNamePopUI::OnValueChanged);
        inputlabel->onEndEdit.Add(this, &ChangeNamePopUI::OnEndEdit);
        inputlabel->onEnter.Add(this, &ChangeNamePopUI::ChangeName);
    }

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        inputlabel->WriteSilently("");
        Limit->color = normalLimitColor_;
    }
    void OnOpenComplete() override {
        UIViewBase::OnOpenComplete();
        inputlabel->Focus();
    }

    void ChangeName() {
        const std::string name = NameRules::Trimmed(inputlabel->Written());
        const int nameWidth = NameRules::Width(name);
        if (nameWidth == 0 || nameWidth > NameRules::kMaxWidth) {
            inputlabel->Focus();
            return BlackFlyTipSpawner::Show(Words(nameWidth == 0 ? "hunt_283" : "hunt_282"));
        }
        Player::player->ChangeName(name);
        Close();
    }
    void Close() { CloseSelf(); }
    void OnPhysicalBack() override { Close(); }

    REFLECT(ChangeNamePopUI, UIViewBase, inputlabel, Limit, FullColor, ChangeName, Close)

  private:
    void OnValueChanged(std::string text) {
        const std::string cleanText = NameRules::Clean(text);
        if (cleanText != text) inputlabel->WriteSilently(cleanText);
        const bool isTextCut = cleanText != NameRules::Clean(text, std::numeric_limits<int>::max());
        Limit->color = isTextCut ? FullColor : normalLimitColor_;
    }
    void OnEndEdit(std::string text) { inputlabel->WriteSilently(NameRules::Trimmed(text)); }

    Color normalLimitColor_{1};
};

REGISTER_COMPONENT(ChangeNamePopUI)

} // namespace
} // namespace game
