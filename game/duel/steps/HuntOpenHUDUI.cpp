// Opens the HUD in the first turn. In every turn, announces who shoots now.
#include "game/battle/HuntHud.h"
#include "game/core/WinName.h"
#include "game/duel/steps/Steps.h"
#include "game/ui/windows/UIController.h"

namespace game {

Routine HuntOpenHUDUI(HuntMatch&, const NodeInfo&, E_RunPlace turnPosition) {
    UIController& windows = UIController::Instance();
    if (IsFirstTurn(turnPosition)) {
        windows.Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
        auto isHudOpen = std::make_shared<bool>(false);
        windows.OpenWin(WinName::HudUI)->OnStartCallBack([isHudOpen](UIModel&) { *isHudOpen = true; });
        co_await Until([isHudOpen] { return *isHudOpen; });
    }
    // Shared with the callback, which may come after this routine has ended.
    auto isBannerDone = std::make_shared<bool>(false);
    if (auto hud = windows.GetView<HuntHud>(WinName::HudUI)) {
        hud->OnGamePlace(turnPosition, [isBannerDone] { *isBannerDone = true; });
        if (!*isBannerDone) co_await Until([isBannerDone] { return *isBannerDone; });
    }
}

} // namespace game
