// More than one package at a time: what `Assets` finds, it finds in the topmost one that has it.
#pragma once

#include <string>

namespace engine {

// Puts a package, with what is built in there, on top of what is open. One of its files that is listed, but
// hasn't been fetched yet, hides nothing. False, with a log line, when its list can't be read.
bool AddPackage(const std::string& folder);

} // namespace engine
