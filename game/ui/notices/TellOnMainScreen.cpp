#include "game/ui/notices/TellOnMainScreen.h"

#include "game/core/FormatText.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/ui/notices/GeneralTipWindowUI.h"
#include "game/ui/windows/PopWinCtrl.h"
#include "game/ui/windows/UIController.h"

namespace game {

bool IsMainScreenFree() {
    const UIController& windows = UIController::Instance();
    return windows.IsInFront(WinName::HunterMainUI) || windows.IsInFront(WinName::HunterGuideStart);
}

static Routine ShowNoticeWhenFree(std::function<std::string()> makeText) {
    co_await Until(IsMainScreenFree);
    const std::string text = makeText();
    if (!text.empty())
        PopWinCtrl::Instance().PushPopWinRepeat(UIController::Instance().GetLastWinName(),
                                                WinName::GeneralTipWindowUI, Notice{text});
}

void TellOnMainScreen(std::function<std::string()> makeText) {
    if (GamePlay::Instance()) StartOnRoot(ShowNoticeWhenFree(std::move(makeText)));
}

std::string SumLine(const char* textKey, int count) {
    if (count == 0) return "";
    return "\n" + Words(textKey) + (count > 0 ? " +" : " ") + Grouped(count);
}

} // namespace game
