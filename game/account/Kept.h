// What is remembered from one run to the next.
#pragma once

#include "engine/services/Kept.h"

namespace game {

using engine::Kept;

inline const Kept<std::string> kSentSaves{"CloudSaveSent"}; // " 1766490000 1766490060"

} // namespace game
