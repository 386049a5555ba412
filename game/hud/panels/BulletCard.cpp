#include "game/hud/panels/BulletCard.h"

#include "game/core/LanguageController.h"
#include "game/core/Percent.h"
#include "game/data/config/ArsenalTables.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

void BulletCard::Fill(const HunterBullet& bullet) const {
    name->text = Words(bullet.BulletName);
    count->text = std::to_string(bullet.bulletNum);
    penetrate->text = ToText(bullet.Penetration) + "m";
    damageAdd->text = Percent(bullet.DamageBonus);
    scoreAdd->text = Percent(bullet.killBonus);
    for (size_t i = 0; i < slots.size(); ++i) {
        Ref<Image> paleImage = slots[i]->object->Parent()->Get<Image>();
        Appear(slots[i], true); // a shot in an earlier turn may have hidden it
        for (const Ref<Image>& image : {paleImage, slots[i]})
            ShowPicture(image, kBulletPictures.Of(bullet.icon));
        paleImage->object->SetActive(static_cast<int>(i) < bullet.bulletNum);
    }
}

} // namespace game
