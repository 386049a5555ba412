#include "game/world/animals/HuntPreyAnim.h"

namespace game {

REGISTER_COMPONENT(HuntPreyAnim)

std::shared_ptr<AnimationClip> HuntPreyAnim::GetAnimClip(std::string_view state) const {
    const Field* field = RecordOf<HuntPreyAnim>().FindField(state);
    if (!field || field->type != &TypeOf<std::shared_ptr<AnimationClip>>()) return Run;
    return *static_cast<const std::shared_ptr<AnimationClip>*>(field->In(this));
}

} // namespace game
