#include "game/spare/core/QELMConfig.h"

#include <algorithm>

namespace game {

REGISTER_DATA(QELMConfig)

const QELMinfo* QELMConfig::FindConfig(std::string_view ID) const {
    auto found = std::ranges::find(Info, ID, &QELMinfo::ID);
    return found == Info.end() ? nullptr : &*found;
}

} // namespace game
