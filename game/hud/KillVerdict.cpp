#include "game/hud/KillVerdict.h"

#include "game/core/LanguageController.h"

namespace game {

REGISTER_COMPONENT(KillVerdict)

void KillVerdict::Show(E_ShootEvaluate evaluate) {
    const struct {
        const std::shared_ptr<Sprite>& sign;
        const char* words;
    } verdicts[] = {
        {PerfectKill, "hunt_026"}, {OneShootKill, "hunt_027"}, {Kill, "hunt_032"}, {NotKill, "hunt_033"}};
    const size_t which = evaluate == E_ShootEvaluate::OnRedKill      ? 0
                         : evaluate == E_ShootEvaluate::OnYellowKill ? 1
                         : evaluate == E_ShootEvaluate::Kill         ? 2
                                                                     : 3;
    KillImage->sprite = verdicts[which].sign;
    KillText->text = Words(verdicts[which].words);
    if (which < PlateColors.size()) KillPlate->color = PlateColors[which];
}

} // namespace game
