#include "game/world/animals/PlayPreyAnim.h"

#include <charconv>

#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/world/animals/BattleHuntPreyAnimCtrl.h"

namespace game {

REGISTER_COMPONENT(PlayPreyAnim)

// The parent object's name is the ID of the route.
void PlayPreyAnim::ReadPath() {
    auto path = object->Parent() ? Row<HuntingPath>(Util::ToInt(object->Parent()->name)) : nullptr;
    if (!path) return;
    RoundTime = static_cast<float>(path->PathTime);
    AimValue = path->fovDefault;
    AimValueMin = path->fovMin;
    AimValueMax = path->fovMax;
}

template <class T>
static bool Reads(std::string_view text, T& number) {
    auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    return fault == std::errc() && end == text.data() + text.size();
}

void PlayPreyAnim::PlayAnim(const std::string& signal) {
    std::vector<std::string_view> fields = Util::Split(signal, '|');
    int prey = 0;
    float speed = 0;
    if (fields.size() < 3 || !Reads(fields[0], prey) || !Reads(fields[1], speed)) return;
    constexpr float kFade = 0.4f;
    if (IsTestMode) {
        const Ref<SceneObject> first = object->Parent() ? object->Parent()->Child(0) : nullptr;
        ai = first ? first->FirstBelow<HuntAITransform>() : nullptr;
        if (ai) ai->PlayState(std::string(fields[2]), speed, kFade);
        return;
    }
    if (prey != CurPreyId || !ai) return;
    auto known = BattleHuntPreyAnimCtrl::GetHunterAnimationList(prey, fields[2]);
    ai->PlayState(std::string(fields[2]), speed, known ? known->blendFrame : kFade);
}

} // namespace game
