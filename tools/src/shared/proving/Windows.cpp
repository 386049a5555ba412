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
    constexpr int kBestRifle = 629901;
    const HunterWeaponInfo& rifle = *Rifles().GetWeapon(kBestRifle);
    buttons.RefreshBuyButton(kBestRifle);
    buttons.object->Child("WeaponName")->Get<Text>()->text = Words(rifle.weaponInfo.name);
    const auto rows = buttons.object->AllBelow<HunterWeaponPro_Buying>();
    for (size_t i = 0; i < kRifleValues.size(); ++i) {
        const float scale = kRifleValues[i].isFraction ? 100 : 1;
        rows[i]->SetValue(kRifleValues[i].valueAt(*RifleLevel(rifle).current) * scale,
                          kRifleValues[i].maxOf(rifle) * scale);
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
    int index = 0;
    for (const MaybeRef<SetBonus>& bonusPanel : {hud.mainBonus1, hud.mainBonus2, hud.mainBonus3}) {
        bonusPanel->Set(index, 0, {bonuses[static_cast<size_t>(index)]}, hud.discription, {});
        ++index;
    }
}

Ref<SceneObject> openNotice; // what `ShowNotice` has opened; destroyed when the next window opens

// Shows a part of the interface that isn't a window. Returns false if there is none with that name.
bool ShowNotice(const std::string& name) {
    auto noticeTemplate =
        AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(UIController::GetUIPrefabPath(name));
    if (!noticeTemplate) return false;
    openNotice = Instantiate(noticeTemplate, UIController::Instance().commpont()->m_topParent);
    UIAnimationBase::OpenAll(*openNotice);
    for (const auto& buttons : openNotice->AllBelow<HunterBuyButtons>()) {
        FillBuyButtons(*buttons);
        // Otherwise, an open shop window would cover these buttons.
        openNotice->SetParent(UIController::Instance().currentUI()->viewBase()->object);
    }
    for (const auto& hud : openNotice->AllBelow<HudUIBonus>()) ShowBonuses(*hud);
    for (const auto& effect : openNotice->AllBelow<UIEffect>()) effect->Play();
    return true;
}

Routine OpenWindow(Program&, const Script::Step& step) {
    co_await EndBattleAndTutorial(step);
    long long enumValue = 0;
    if (openNotice) Destroy(std::exchange(openNotice, nullptr));
    if (!DescribeEnum(WinName{}).Find(step.name, enumValue)) {
        if (!ShowNotice(step.name)) throw ScriptError(step.where + ": there is no such window");
        co_return;
    }
    const auto name = static_cast<WinName>(enumValue);
    UIController& windows = UIController::Instance();
    if (windows.GetPanelType(name) == PanelType::Popup)
        // A popup keeps the window below it open.
        windows.PopupWin(name, OpenFlag::Popup, ArgumentsOf(name));
    else
        windows.OpenWin(name, OpenFlag::Ignore, ArgumentsOf(name));
    co_await Script::KeepTrying(step, [name] {
        const UIModel* window = UIController::Instance().currentUI();
        return window && window->winName() == name && RealGame::IsAtRest() ? "" : "the window doesn't open";
    });
}

[[maybe_unused]] const bool areWindowsRegistered = Script::Register("open", 0, OpenWindow);

} // namespace
} // namespace proving
