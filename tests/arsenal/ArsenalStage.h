// Test fixture for the windows of rifles and bullets. The player is in mid-game.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollArea.h"
#include "engine/ui/controls/Toggle.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "tests/hud/HuntStage.h"

using namespace game;

constexpr int kFaithful = 619901, kMoorKeeper = 629901, kRidgeline = 639901, kFrostwhisper = 649901;

struct ArsenalStage : HuntStage {
    // Old Faithful is equipped. There are enough pieces for Moor Keeper's next two levels, and to unlock
    // Ridgeline 7.
    ArsenalStage() {
        Hunter().UpdateHunterCurrency(12480);
        Hunter().UpdateHunterDiamond(346);
        Rifles().UpdateHunterWeaponDebris(kMoorKeeper, 10);
        Rifles().HunterUnlockWeapon(kMoorKeeper);
        Rifles().UpdateHunterWeaponDebris(kMoorKeeper, 34);
        Rifles().UpdateHunterWeaponDebris(kRidgeline, 20);
        Rifles().UpdateHunterWeaponDebris(kFrostwhisper, 7);
    }

    static UIController& Windows() { return UIController::Instance(); }
    static HunterWeaponInfo* Rifle(int id) { return Rifles().GetWeapon(id); }

    bool OpenWindow(WinName window, const WinArgs& args = {}) {
        Windows().OpenWin(window, OpenFlag::MoveIndex, args);
        const bool isOpen = Shows(window);
        Wait(0.4); // until the window's animations have ended, so that pictures show it complete
        return isOpen;
    }
    Ref<SceneObject> FindElement(const std::string& path) {
        Ref<UIViewBase> view = Windows().currentUI()->viewBase();
        for (const auto& rect : view->object->AllBelow<RectTransform>(true))
            if (rect->object->Path().ends_with("/" + path)) return rect->object;
        ADD_FAILURE() << "no " << path;
        return view->object;
    }
    // Clicks the button even if something covers it.
    void Tap(const std::string& path) { FindElement(path)->FirstBelow<Button>(true)->Click(); }
    void SetSortKey(const std::string& key, bool isOn) { FindElement(key)->Get<Toggle>()->Set(isOn); }

    std::string ListedInitials() { // of the listed rifles or bullets
        Wait(0.2);
        std::string initials;
        for (const auto& text : Windows().currentUI()->viewBase()->object->AllBelow<Text>())
            if (text->object->name == "Name") initials += text->text[0];
        return initials;
    }
};
