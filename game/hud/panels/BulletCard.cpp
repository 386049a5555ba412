#include "game/hud/panels/BulletCard.h"

#include "game/core/LanguageController.h"
#include "game/core/Percent.h"
#include "game/data/config/ArsenalTables.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

void BulletCard::Fill(const HunterBullet& kind) const {
    name->text = Words(kind.BulletName);
    count->text = std::to_string(kind.bulletNum);
    penetrate->text = ToText(kind.Penetration) + "m";
    damageAdd->text = Percent(kind.DamageBonus);
    scoreAdd->text = Percent(kind.killBonus);
    for (size_t i = 0; i < slots.size(); ++i) {
        Ref<Image> frame = slots[i]->object->Parent()->Get<Image>();
        Appear(slots[i], true); // a shot in an earlier turn may have hidden it
        for (const Ref<Image>& place : {frame, slots[i]}) ShowPicture(place, kBulletPictures.Of(kind.icon));
        frame->object->SetActive(static_cast<int>(i) < kind.bulletNum);
    }
}

} // namespace game
