// The player's mailbox. So far, it only contains the letter that everybody gets.
#include "game/core/WinName.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

class MailUI : public UIViewBase {
  public:
    void OnPhysicalBack() override { UIController::Instance().OpenWin(WinName::HunterMainUI); }

    REFLECT(MailUI, UIViewBase)
};

REGISTER_COMPONENT(MailUI)

} // namespace
} // namespace game
