#include "game/ui/notices/DownloadPopUI.h"

#include "game/core/WinName.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(DownloadPopUI)

void DownloadPopUI::CloseButtonClick() {
    UIController::Instance().CloseWin(WinName::DownloadPopUI);
}

} // namespace game
