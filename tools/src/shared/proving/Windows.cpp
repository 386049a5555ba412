// The script step `open`, which opens any window by its name, and also parts of the interface that aren't
// windows.
#include <map>

#include "engine/assets/ObjectTree.h"
#include "engine/reflect/Type.h"
#include "game/campaign/aim/HudUIBonus.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/config/GeneralTables.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/WeaponInfo.h"
#include "game/resources/ResMgr.h"
#include "game/screens/parts/RiflePanel.h"
#include "game/spare/screens/HunterBuyButtons.h"
#include "game/spare/ui/UIEffect.h"
#include "game/ui/widgets/UIAnimationBase.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/shared/RealGame.h"
#include "tools/src/shared/proving/Steps.h"
#include "tools/src/shared/proving/WindowArguments.h"

using namespace engine;
using namespace game;

namespace proving {
namespace {

// Fills the buttons with a rifle and its six values.
void OfferRifle(HunterBuyButtons& buttons) {
    constexpr int kBest = 629901;
    const HunterWeaponInfo& rifle = *Rifles().GetWeapon(kBest);
    buttons.RefreshBuyButton(kBest);
    buttons.object->Child("WeaponName")->Get<Text>()->text = Words(rifle.weaponInfo.name);
    const auto rows = buttons.object->AllBelow<HunterWeaponPro_Buying>();
    for (size_t i = 0; i < kRifleValues.size(); ++i) {
        const float scale = kRifleValues[i].isShare ? 100 : 1;
        rows[i]->SetValue(kRifleValues[i].of(*RifleLevel(rifle).now) * scale,
                          kRifleValues[i].full(rifle) * scale);
    }
}

// Shows three bonuses, as if one kill had earned them all.
void ShowBonuses(HudUIBonus& hud) {
    std::vector<Bonus> bonuses;
    for (const auto& way : Table<KillWayData>().tableList()) {
        bonuses.push_back(Bonus({way->name, way->bonus, way->order}));
        if (bonuses.size() == 3) break;
    }
    hud.OnAddBonus(bonuses, 0, {});
    int line = 0;
    for (const MaybeRef<SetBonus>& each : {hud.mainBonus1, hud.mainBonus2, hud.mainBonus3}) {
        each->Set(line, 0, {bonuses[static_cast<size_t>(line)]}, hud.discription, {});
        ++line;
    }
}

Ref<SceneObject> shown; // what `ShowNotice` has opened; destroyed when the next window opens

// Shows a part of the interface that isn't a window. Returns false if there is none with that name.
bool ShowNotice(const std::string& name) {
    auto notice = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(UIController::GetUIPrefabPath(name));
    if (!notice) return false;
    shown = Instantiate(notice, UIController::Instance().commpont()->m_topParent);
    UIAnimationBase::OpenAll(*shown);
    for (const auto& buttons : shown->AllBelow<HunterBuyButtons>()) {
        OfferRifle(*buttons);
        // Otherwise, an open shop window would cover these buttons.
        shown->SetParent(UIController::Instance().currentUI()->viewBase()->object);
    }
    for (const auto& hud : shown->AllBelow<HudUIBonus>()) ShowBonuses(*hud);
    for (const auto& effect : shown->AllBelow<UIEffect>()) effect->Play();
    return true;
}

Routine Open(Program&, const Script::Step& step) {
    co_await Arrive(step);
    long long window = 0;
    if (shown) Destroy(std::exchange(shown, nullptr));
    if (!DescribeEnum(WinName{}).Find(step.name, window)) {
        if (!ShowNotice(step.name)) throw ScriptError(step.where + ": there is no such window");
        co_return;
    }
    const auto name = static_cast<WinName>(window);
    UIController& windows = UIController::Instance();
    if (windows.GetPanelType(name) == PanelType::Popup)
        // A popup keeps the window below it open.
        windows.PopupWin(name, OpenFlag::Popup, ArgumentsOf(name));
    else
        windows.OpenWin(name, OpenFlag::Ignore, ArgumentsOf(name));
    co_await Script::KeepTrying(step, [name] {
        const UIModel* open = UIController::Instance().currentUI();
        return open && open->winName() == name && RealGame::IsAtRest() ? "" : "the window doesn't open";
    });
}

[[maybe_unused]] const bool knowsWindows = Script::Register("open", 0, Open);

} // namespace
} // namespace proving
