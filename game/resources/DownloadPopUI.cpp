#include "game/resources/DownloadPopUI.h"

#include "game/ui/UIController.h"

namespace game {

REGISTER_COMPONENT(DownloadPopUI)

void DownloadPopUI::CloseButtonClick() {
    UIController::Instance().CloseWin(WinName::DownloadPopUI);
}

} // namespace game
