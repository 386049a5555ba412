#include "game/world/animals/PlayPreyAnim.h"

#include <charconv>

#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/world/animals/BattleHuntPreyAnimCtrl.h"

namespace game {

REGISTER_COMPONENT(PlayPreyAnim)

// The parent object's name is the ID of the route.
void PlayPreyAnim::ReadPath() {
    auto pathRow = object->Parent() ? Row<HuntingPath>(Util::ToInt(object->Parent()->name)) : nullptr;
    if (!pathRow) return;
    RoundTime = static_cast<float>(pathRow->PathTime);
    AimValue = pathRow->fovDefault;
    AimValueMin = pathRow->fovMin;
    AimValueMax = pathRow->fovMax;
}

template <class T>
static bool ParseNumber(std::string_view text, T& number) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

void PlayPreyAnim::PlayAnim(const std::string& signal) {
    std::vector<std::string_view> fields = Util::Split(signal, '|');
    int preyID = 0;
    float speed = 0;
    if (fields.size() < 3 || !ParseNumber(fields[0], preyID) || !ParseNumber(fields[1], speed)) return;
    constexpr float kDefaultFadeSeconds = 0.4f;
    if (IsTestMode) {
        const Ref<SceneObject> firstObject = object->Parent() ? object->Parent()->Child(0) : nullptr;
        ai = firstObject ? firstObject->FirstBelow<HuntAITransform>() : nullptr;
        if (ai) ai->PlayState(std::string(fields[2]), speed, kDefaultFadeSeconds);
        return;
    }
    if (preyID != CurPreyId || !ai) return;
    auto reaction = BattleHuntPreyAnimCtrl::GetHunterAnimationList(preyID, fields[2]);
    ai->PlayState(std::string(fields[2]), speed, reaction ? reaction->blendFrame : kDefaultFadeSeconds);
}

} // namespace game
