// Opens the HUD in the first turn. In every turn, announces who shoots now.
#include "game/battle/HuntHud.h"
#include "game/core/WinName.h"
#include "game/duel/steps/Steps.h"
#include "game/ui/windows/UIController.h"

namespace game {

Routine HuntOpenHUDUI(HuntMatch&, const NodeInfo&, E_RunPlace place) {
    UIController& windows = UIController::Instance();
    if (IsFirstTurn(place)) {
        windows.Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
        auto isOpen = std::make_shared<bool>(false);
        windows.OpenWin(WinName::HudUI)->OnStartCallBack([isOpen](UIModel&) { *isOpen = true; });
        co_await Until([isOpen] { return *isOpen; });
    }
    // Shared with the callback, which may come after this routine has ended.
    auto isDone = std::make_shared<bool>(false);
    if (auto hud = windows.GetView<HuntHud>(WinName::HudUI)) {
        hud->OnGamePlace(place, [isDone] { *isDone = true; });
        if (!*isDone) co_await Until([isDone] { return *isDone; });
    }
}

} // namespace game
