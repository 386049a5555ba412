// Tests that the player can arrange the hunt's controls, and that a hunt shows them that way.
#include <fmt/format.h>

#include "engine/services/Preferences.h"
#include "engine/ui/CanvasGroup.h"
#include "game/core/WinName.h"
#include "game/hud/CustomPlace.h"
#include "game/hud/UIHud_Hunt.h"
#include "game/hud/aim/FreePlace.h"
#include "game/hud/aim/SniperGunInputPart.h"
#include "game/player/Player.h"
#include "tests/hud/HuntStage.h"

using namespace game;

namespace {

struct HuntLayout : HuntStage {
    Ref<UIHud_Hunt> Hud() {
        UIController::Instance().Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
        auto hud = Open<UIHud_Hunt>(WinName::HudUI);
        EXPECT_TRUE(Shows(WinName::HudUI));
        hud->GamePanel->object->SetActive(true);
        hud->GamePanel->AIBullet->SetActive(true);
        hud->WeaponTipsPanel->object->SetActive(true);
        return hud;
    }
    void Edit() {
        Open<UIViewBase>(WinName::HunterSetting);
        ASSERT_TRUE(Shows(WinName::HunterSetting));
        Picture("settings");
        Play("tap LayoutBtn");
        ASSERT_TRUE(Shows(WinName::CustomViewPopUI));
        Wait(0.5);
    }
    static Vector2 Middle(const Ref<SceneObject>& node) { return Vector2(node->transform->Position()); }
    void Drag(const std::string& name, Vector2 way) {
        Ref<SceneObject> node;
        for (const auto& each :
             UIController::Instance().currentUI()->viewBase()->object->AllBelow<RectTransform>())
            if (each->object->Path().ends_with(name)) node = each->object;
        const Vector2 from = Middle(node), to = from + way;
        Play(fmt::format("drag {} {} {} {} 0.3", from.x, from.y, to.x, to.y));
    }
    static std::string Saved(const char* set = "CustomAllInfo") {
        return Preferences().Text(set + Player::player->UID);
    }
    static Ref<SceneObject> Control(const std::string& name) {
        for (const auto& each :
             UIController::Instance().currentUI()->viewBase()->object->AllBelow<CustomPlace>())
            if (each->object->name == name) return each->object;
        return nullptr;
    }
};

TEST_F(HuntLayout, AHuntUsesTheSavedLayout) {
    auto hud = Hud();
    const std::vector<Ref<SceneObject>> controls{
        hud->GamePanel->PlayerBullet, hud->GamePanel->AIBullet, hud->WeaponTipsPanel->object,
        hud->InputContent->FirstBelow<SniperGunInputPart>(true)->Zoomed};
    std::vector<Vector2> drawn;
    for (const auto& each : controls) drawn.push_back(Middle(each));
    EXPECT_TRUE(hud->object->AllBelow<CustomPlace>(true).empty()) << "nobody moved anything yet";

    Edit();
    Picture("layout");
    EXPECT_EQ(Middle(Control("BulletNumber_Cus")), drawn[0]) << "the editor must show it where the hunt does";
    Drag("BulletNumber_Cus", {1500, 800}); // towards the save button
    const Vector2 moved = Middle(Control("BulletNumber_Cus")) - drawn[0];
    EXPECT_GT(moved.x, 300);
    Play("tap saveBtn");
    Wait(0.3);
    Picture("layout-saved");
    Wait(2);
    Play("tap backBtn");
    EXPECT_TRUE(Shows(WinName::HunterSetting));

    hud = Hud();
    for (size_t i = 0; i < controls.size(); ++i)
        EXPECT_LT(glm::distance(Middle(controls[i]), drawn[i] + (i < 2 ? moved : Vector2(0))), 0.1f) << i;
    hud->OnGamePlace(E_RunPlace::Normal, [] {});
    Wait(4);
    Picture("layout-hunt");
}

TEST_F(HuntLayout, NoControlCoversTheHuntersCards) {
    std::string high; // positions that older versions could save
    for (const char* subject : {"Magnification_Cus", "Shot_Cus", "BulletNumber_Cus"})
        high += fmt::format(R"({}{{"posX":"390","posY":"2000","pellucidity":100,"size":100,"subject":"{}"}})",
                            high.empty() ? "" : ",", subject);
    Preferences().SetText("CustomAllInfo" + Player::player->UID, "[" + high + "]");
    PlayerSetting::playerSetting->InitAllCustom();
    auto hud = Hud();
    auto aim = hud->InputContent->FirstBelow<SniperGunInputPart>(true);
    float cards = 0;
    for (const auto& each : hud->GamePanel->object->AllBelow<RectTransform>())
        if (each->object->name == "Plate" && each->object->Parent()->name == "Player")
            cards = OnCanvas(*each).Min().y;
    ASSERT_GT(cards, 0);
    auto top = [](const Ref<SceneObject>& node) { return OnCanvas(*RectOf(node.Get())).Max().y; };
    for (const auto& control : {aim->Zoomed, aim->CloseScope, hud->GamePanel->PlayerBullet})
        EXPECT_LT(top(control), cards) << control->name;
    const float turn = OnCanvas(*RectOf(hud->GamePanel->BlackFlyTip.Get())).Min().y;
    const Ref<SceneObject> zoom = aim->Zoomed;
    zoom->Parent()->Get<CustomPlace>()->SetCustom({"1035", "2000", 100, 100, "Magnification_Cus"}, false);
    for (const auto& control : {hud->GamePanel->AIBullet, zoom})
        EXPECT_LT(top(control), turn) << control->name << " and the notice of the rival's turn would overlap";
    hud->OnGamePlace(E_RunPlace::Normal, [] {});
    Wait(4);
    Picture("layout-high");

    Edit();
    Drag("Magnification_Cus", {0, 500});
    Picture("layout-high-edited");
    EXPECT_LT(top(Control("Magnification_Cus")), cards) << "the editor must show it where the hunt does";
}

TEST_F(HuntLayout, AnUnsavedLayoutIsDiscarded) {
    Edit();
    const Vector2 zoom = Middle(Control("Magnification_Cus"));
    Play("tap exchangeBtn\ntap exchangeBtn\ntap Magnification_Cus\ntap Shot_Cus\ntap backBtn");
    ASSERT_TRUE(Shows(WinName::HunterSetting)) << "nothing has changed, so there is no question";

    Edit();
    Drag("Magnification_Cus", {1700, -150});
    Drag("btnScale/Handle", {150, 0});
    Wait(0.3);
    Picture("layout-moved");
    Ref<SceneObject> control = Control("Magnification_Cus");
    EXPECT_LT(control->transform->LocalScale().x, -1.1f) << "it is mirrored, to face the edge";
    EXPECT_GT(control->FirstBelow<Text>()->transform->LossyScale().x, 1.1f) << "its text isn't mirrored";
    Play("key back");
    ASSERT_TRUE(Shows(WinName::MessageCustomPopUI)) << "like the back button";
    Picture("layout-question");
    Play("tap canceltxt");
    ASSERT_TRUE(Shows(WinName::HunterSetting));
    EXPECT_EQ(Saved(), "");

    Edit();
    EXPECT_EQ(Middle(Control("Magnification_Cus")), zoom);
    Play("tap exchangeBtn\ntap Magnification_Cus\ntap rightBtn\ntap exchangeBtn");
    ASSERT_TRUE(Shows(WinName::MessageCustomPopUI));
    Play("tap confirmtxt");
    ASSERT_TRUE(Shows(WinName::CustomViewPopUI));
    EXPECT_EQ(Middle(Control("Magnification_Cus")), zoom) << "the default again";
    EXPECT_EQ(Saved(), "");
    EXPECT_NE(Saved("CustomAllInfoPVP"), "");
    Play("tap showHide\nwait 0.3");
    Picture("layout-folded");
}

} // namespace
