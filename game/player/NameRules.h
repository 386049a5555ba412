// What a hunter may be called. Letters outside ASCII are wide, and so is a question mark.
#pragma once

#include <string>

namespace game::NameRules {

constexpr int kWidest = 15;

int Width(const std::string& name);
// Without what fonts don't draw, and without emoji and stars; cut where it gets wider than that.
std::string Clean(const std::string& name, int widest = kWidest);
std::string Trimmed(const std::string& name); // no blanks around it

} // namespace game::NameRules
