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
    Ref<UIHud_Hunt> OpenHud() {
        UIController::Instance().Get(WinName::HudUI)->ChangeView("HudUI_Hunt");
        auto hud = Open<UIHud_Hunt>(WinName::HudUI);
        EXPECT_TRUE(Shows(WinName::HudUI));
        hud->GamePanel->object->SetActive(true);
        hud->GamePanel->AIBullet->SetActive(true);
        hud->WeaponTipsPanel->object->SetActive(true);
        return hud;
    }
    void OpenLayoutEditor() {
        Open<UIViewBase>(WinName::HunterSetting);
        ASSERT_TRUE(Shows(WinName::HunterSetting));
        Picture("settings");
        Play("tap LayoutBtn");
        ASSERT_TRUE(Shows(WinName::CustomViewPopUI));
        Wait(0.5);
    }
    static Vector2 CentreOf(const Ref<SceneObject>& node) { return Vector2(node->transform->Position()); }
    void Drag(const std::string& controlName, Vector2 offset) {
        Ref<SceneObject> node;
        for (const auto& each :
             UIController::Instance().currentUI()->viewBase()->object->AllBelow<RectTransform>())
            if (each->object->Path().ends_with(controlName)) node = each->object;
        const Vector2 from = CentreOf(node), to = from + offset;
        Play(fmt::format("drag {} {} {} {} 0.3", from.x, from.y, to.x, to.y));
    }
    static std::string SavedLayout(const char* settingName = "CustomAllInfo") {
        return Preferences().Text(settingName + Player::player->UID);
    }
    static Ref<SceneObject> FindControl(const std::string& name) {
        for (const auto& each :
             UIController::Instance().currentUI()->viewBase()->object->AllBelow<CustomPlace>())
            if (each->object->name == name) return each->object;
        return nullptr;
    }
};

TEST_F(HuntLayout, AHuntUsesTheSavedLayout) {
    auto hud = OpenHud();
    const std::vector<Ref<SceneObject>> controls{
        hud->GamePanel->PlayerBullet, hud->GamePanel->AIBullet, hud->WeaponTipsPanel->object,
        hud->InputContent->FirstBelow<SniperGunInputPart>(true)->Zoomed};
    std::vector<Vector2> oldCentres;
    for (const auto& each : controls) oldCentres.push_back(CentreOf(each));
    EXPECT_TRUE(hud->object->AllBelow<CustomPlace>(true).empty()) << "nobody moved anything yet";

    OpenLayoutEditor();
    Picture("layout");
    EXPECT_EQ(CentreOf(FindControl("BulletNumber_Cus")), oldCentres[0])
        << "the editor must show it where the hunt does";
    Drag("BulletNumber_Cus", {1500, 800}); // towards the save button
    const Vector2 offset = CentreOf(FindControl("BulletNumber_Cus")) - oldCentres[0];
    EXPECT_GT(offset.x, 300);
    Play("tap saveBtn");
    Wait(0.3);
    Picture("layout-saved");
    Wait(2);
    Play("tap backBtn");
    EXPECT_TRUE(Shows(WinName::HunterSetting));

    hud = OpenHud();
    for (size_t i = 0; i < controls.size(); ++i)
        EXPECT_LT(glm::distance(CentreOf(controls[i]), oldCentres[i] + (i < 2 ? offset : Vector2(0))), 0.1f)
            << i;
    hud->OnGamePlace(E_RunPlace::Normal, [] {});
    Wait(4);
    Picture("layout-hunt");
}

TEST_F(HuntLayout, NoControlCoversTheHuntersCards) {
    std::string highPositions; // positions that older versions could save
    for (const char* controlName : {"Magnification_Cus", "Shot_Cus", "BulletNumber_Cus"})
        highPositions +=
            fmt::format(R"({}{{"posX":"390","posY":"2000","pellucidity":100,"size":100,"subject":"{}"}})",
                        highPositions.empty() ? "" : ",", controlName);
    Preferences().SetText("CustomAllInfo" + Player::player->UID, "[" + highPositions + "]");
    PlayerSetting::playerSetting->InitAllCustom();
    auto hud = OpenHud();
    auto aimInput = hud->InputContent->FirstBelow<SniperGunInputPart>(true);
    float cardsBottom = 0;
    for (const auto& each : hud->GamePanel->object->AllBelow<RectTransform>())
        if (each->object->name == "Plate" && each->object->Parent()->name == "Player")
            cardsBottom = OnCanvas(*each).Min().y;
    ASSERT_GT(cardsBottom, 0);
    auto topEdge = [](const Ref<SceneObject>& node) { return OnCanvas(*RectOf(node.Get())).Max().y; };
    for (const auto& control : {aimInput->Zoomed, aimInput->CloseScope, hud->GamePanel->PlayerBullet})
        EXPECT_LT(topEdge(control), cardsBottom) << control->name;
    const float noticeBottom = OnCanvas(*RectOf(hud->GamePanel->BlackFlyTip.Get())).Min().y;
    const Ref<SceneObject> zoomControl = aimInput->Zoomed;
    zoomControl->Parent()->Get<CustomPlace>()->SetCustom({"1035", "2000", 100, 100, "Magnification_Cus"},
                                                         false);
    for (const auto& control : {hud->GamePanel->AIBullet, zoomControl})
        EXPECT_LT(topEdge(control), noticeBottom)
            << control->name << " and the notice of the rival's turn would overlap";
    hud->OnGamePlace(E_RunPlace::Normal, [] {});
    Wait(4);
    Picture("layout-high");

    OpenLayoutEditor();
    Drag("Magnification_Cus", {0, 500});
    Picture("layout-high-edited");
    EXPECT_LT(topEdge(FindControl("Magnification_Cus")), cardsBottom)
        << "the editor must show it where the hunt does";
}

TEST_F(HuntLayout, AnUnsavedLayoutIsDiscarded) {
    OpenLayoutEditor();
    const Vector2 zoomCentre = CentreOf(FindControl("Magnification_Cus"));
    Play("tap exchangeBtn\ntap exchangeBtn\ntap Magnification_Cus\ntap Shot_Cus\ntap backBtn");
    ASSERT_TRUE(Shows(WinName::HunterSetting)) << "nothing has changed, so there is no question";

    OpenLayoutEditor();
    Drag("Magnification_Cus", {1700, -150});
    Drag("btnScale/Handle", {150, 0});
    Wait(0.3);
    Picture("layout-moved");
    Ref<SceneObject> control = FindControl("Magnification_Cus");
    EXPECT_LT(control->transform->LocalScale().x, -1.1f) << "it is mirrored, to face the edge";
    EXPECT_GT(control->FirstBelow<Text>()->transform->LossyScale().x, 1.1f) << "its text isn't mirrored";
    Play("key back");
    ASSERT_TRUE(Shows(WinName::MessageCustomPopUI)) << "like the back button";
    Picture("layout-question");
    Play("tap canceltxt");
    ASSERT_TRUE(Shows(WinName::HunterSetting));
    EXPECT_EQ(SavedLayout(), "");

    OpenLayoutEditor();
    EXPECT_EQ(CentreOf(FindControl("Magnification_Cus")), zoomCentre);
    Play("tap exchangeBtn\ntap Magnification_Cus\ntap rightBtn\ntap exchangeBtn");
    ASSERT_TRUE(Shows(WinName::MessageCustomPopUI));
    Play("tap confirmtxt");
    ASSERT_TRUE(Shows(WinName::CustomViewPopUI));
    EXPECT_EQ(CentreOf(FindControl("Magnification_Cus")), zoomCentre) << "the default again";
    EXPECT_EQ(SavedLayout(), "");
    EXPECT_NE(SavedLayout("CustomAllInfoPVP"), "");
    Play("tap showHide\nwait 0.3");
    Picture("layout-folded");
}

} // namespace
