// Rules for the names of players. Letters outside ASCII count as two columns, and so does a question mark.
#pragma once

#include <string>

namespace game::NameRules {

constexpr int kMaxWidth = 15;

int Width(const std::string& name);
// Removes emoji, asterisks and characters that fonts don't draw. Cuts the name at `maxWidth` columns.
std::string Clean(const std::string& name, int maxWidth = kMaxWidth);
std::string Trimmed(const std::string& name); // without spaces at both ends

} // namespace game::NameRules
