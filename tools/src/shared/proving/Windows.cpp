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
void FillBuyButtons(HunterBuyButtons& buttons) {
    constexpr int kBestRifleID = 629901;
    const HunterWeaponInfo& rifle = *Rifles().GetWeapon(kBestRifleID);
    buttons.RefreshBuyButton(kBestRifleID);
    buttons.object->Child("WeaponName")->Get<Text>()->text = Words(rifle.weaponInfo.name);
    const auto valueRows = buttons.object->AllBelow<HunterWeaponPro_Buying>();
    for (size_t i = 0; i < kRifleValues.size(); ++i) {
        const float displayFactor = kRifleValues[i].isFraction ? 100 : 1;
        valueRows[i]->SetValue(kRifleValues[i].valueAt(*RifleLevel(rifle).current) * displayFactor,
                               kRifleValues[i].maxOf(rifle) * displayFactor);
    }
}

// Shows three bonuses, as if one kill had earned them all.
void ShowBonuses(HudUIBonus& hud) {
    std::vector<Bonus> bonuses;
    for (const auto& killWay : Table<KillWayData>().tableList()) {
        bonuses.push_back(Bonus({killWay->name, killWay->bonus, killWay->order}));
        if (bonuses.size() == 3) break;
    }
    hud.OnAddBonus(bonuses, 0, {});
    int bonusIndex = 0;
    for (const MaybeRef<SetBonus>& bonusPanel : {hud.mainBonus1, hud.mainBonus2, hud.mainBonus3}) {
        bonusPanel->Set(bonusIndex, 0, {bonuses[static_cast<size_t>(bonusIndex)]}, hud.discription, {});
        ++bonusIndex;
    }
}

Ref<SceneObject> shownInterfacePart; // by `ShowInterfacePart`; destroyed when the next window opens

// Shows a part of the interface that isn't a window. Returns false if there is none with that name.
bool ShowInterfacePart(const std::string& name) {
    auto partTemplate =
        AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(UIController::GetUIPrefabPath(name));
    if (!partTemplate) return false;
    shownInterfacePart = Instantiate(partTemplate, UIController::Instance().commpont()->m_topParent);
    UIAnimationBase::OpenAll(*shownInterfacePart);
    for (const auto& buttons : shownInterfacePart->AllBelow<HunterBuyButtons>()) {
        FillBuyButtons(*buttons);
        // Otherwise, an open shop window would cover these buttons.
        shownInterfacePart->SetParent(UIController::Instance().currentUI()->viewBase()->object);
    }
    for (const auto& hud : shownInterfacePart->AllBelow<HudUIBonus>()) ShowBonuses(*hud);
    for (const auto& effect : shownInterfacePart->AllBelow<UIEffect>()) effect->Play();
    return true;
}

Routine OpenWindow(Program&, const Script::Step& step) {
    co_await EndBattleAndTutorial(step);
    long long windowNumber = 0;
    if (shownInterfacePart) Destroy(std::exchange(shownInterfacePart, nullptr));
    if (!DescribeEnum(WinName{}).Find(step.name, windowNumber)) {
        if (!ShowInterfacePart(step.name)) throw ScriptError(step.where + ": there is no such window");
        co_return;
    }
    const auto windowName = static_cast<WinName>(windowNumber);
    UIController& windows = UIController::Instance();
    if (windows.GetPanelType(windowName) == PanelType::Popup)
        // A popup keeps the window below it open.
        windows.PopupWin(windowName, OpenFlag::Popup, ArgumentsOf(windowName));
    else
        windows.OpenWin(windowName, OpenFlag::Ignore, ArgumentsOf(windowName));
    co_await Script::KeepTrying(step, [windowName] {
        const UIModel* window = UIController::Instance().currentUI();
        return window && window->winName() == windowName && RealGame::IsAtRest() ? ""
                                                                                 : "the window doesn't open";
    });
}

[[maybe_unused]] const bool isWindowStepRegistered = Script::Register("open", 0, OpenWindow);

} // namespace
} // namespace proving
