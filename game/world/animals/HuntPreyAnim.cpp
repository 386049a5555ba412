#include "game/world/animals/HuntPreyAnim.h"

namespace game {

REGISTER_COMPONENT(HuntPreyAnim)

std::shared_ptr<engine::AnimationClip> HuntPreyAnim::GetAnimClip(std::string_view state) const {
    const engine::Field* field = engine::RecordOf<HuntPreyAnim>().FindField(state);
    if (!field || field->type != &engine::TypeOf<std::shared_ptr<engine::AnimationClip>>()) return Run;
    return *static_cast<const std::shared_ptr<engine::AnimationClip>*>(field->In(this));
}

} // namespace game
