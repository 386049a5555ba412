// Reports a step of the tutorial, the first time that a player comes there.
#pragma once

namespace game {

void ReportOnce(const char* guide);

} // namespace game
