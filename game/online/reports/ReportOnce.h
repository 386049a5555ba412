// Reports a step of the tutorial when the player reaches it for the first time.
#pragma once

namespace game {

void ReportOnce(const char* guideId);

} // namespace game
