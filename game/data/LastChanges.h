// What a killed game leaves beside the player's file: SQLite's log of the last changes, from which the next
// start takes them. SQLite leaves out what lies behind damage there, and says nothing.
#pragma once

#include <string>

namespace game::LastChanges {

// A hunt keeps a copy of the log, behind the name of the player's file: first the sum of that file as it
// stands all the time, then the log.
constexpr const char* kCopy = "-copy";
std::string SumOf(const std::string& path);

// For a file that isn't open. Where its log is damaged, both are kept under a name of their own, and the log
// says so; then the copy takes its place, if there is one that knows more.
void Mend(const std::string& path);

} // namespace game::LastChanges
