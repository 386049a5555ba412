// Sample values for the controls in the layout editor: those of the player's equipped rifle and bullets.
#include "game/hud/panels/BulletCard.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"

namespace game {
namespace {

// False in the viewer, which shows the layout's own texts.
bool HasPlayerData() {
    return CultivateSystem::Instance().hunterWeaponSystem != nullptr;
}

class SampleBullets : public Component {
  public:
    Ref<Text> BattleName, BulletCount, BulletPenetrate, BulletDamageAdd, BulletScoreAdd;
    Ref<Text> Hud_Shot_Cus_CurValue, Hud_Shot_Cus_MaxValue;
    std::vector<Ref<Image>> Bullet;

    void OnEnabled() override {
        if (!HasPlayerData() || !Bullets().currentBullet) return;
        const HunterBullet& bullet = *Bullets().currentBullet->hunterBullet;
        BulletCard{BattleName, BulletCount, BulletPenetrate, BulletDamageAdd, BulletScoreAdd, Bullet}.Fill(
            bullet);
        Hud_Shot_Cus_CurValue->text = Hud_Shot_Cus_MaxValue->text = BulletCount->text;
    }
    REFLECT(SampleBullets, Component, BattleName, BulletCount, BulletPenetrate, BulletDamageAdd,
            BulletScoreAdd, Hud_Shot_Cus_CurValue, Hud_Shot_Cus_MaxValue, Bullet)
};
REGISTER_COMPONENT(SampleBullets)

class SampleZoom : public Component {
  public:
    Ref<Text> Zoom;

    void OnEnabled() override {
        const HunterWeaponInfo* rifle = HasPlayerData() ? Rifles().currentWeapon : nullptr;
        if (rifle && rifle->HunterWeaponUpgrade)
            Zoom->text = "X" + std::to_string(rifle->HunterWeaponUpgrade->zoom);
    }
    REFLECT(SampleZoom, Component, Zoom)
};
REGISTER_COMPONENT(SampleZoom)

} // namespace
} // namespace game
