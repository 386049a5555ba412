#include "game/hud/panels/HudUI_Hunt_AnimalsCell.h"

#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

REGISTER_COMPONENT(HudUI_Hunt_AnimalsCell)

std::vector<std::shared_ptr<HuntingPrey>> HudUI_Hunt_AnimalsCell::PreyOf(const HuntingGround& ground) {
    std::vector<std::shared_ptr<HuntingPrey>> species;
    const std::string preyIds = ground.HuntingPrey;
    for (std::string_view id : Util::Split(preyIds, '|'))
        if (auto row = Row<HuntingPrey>(Util::ToInt(id))) species.push_back(row);
    return species;
}

void HudUI_Hunt_AnimalsCell::ShowPrey(const HuntingGround& ground,
                                      const std::vector<Ref<HudUI_Hunt_AnimalsCell>>& cells) {
    const auto species = PreyOf(ground);
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i]->object->SetActive(i < species.size());
        if (i < species.size()) cells[i]->Show(*species[i], ground);
    }
}

void HudUI_Hunt_AnimalsCell::Show(const HuntingPrey& prey, const HuntingGround& ground) {
    ShowPicture(Icon, kPreyPictures.Of(prey.Pic));
    ShowPicture(Ground, kGroundPictures.Of(ground.Pic));
    TextName->text = Words(prey.Name);
    if (TextHuntScore) TextHuntScore->text = std::to_string(prey.MaxScore);
    if (TextHuntHP) TextHuntHP->text = Grouped(prey.HP);
}

} // namespace game
