// Stacks packages: `Assets` takes each file from the topmost package that has it.
#pragma once

#include <string>

namespace engine {

// Opens a package and its built-in resources, on top of the packages that are already open. While one of its
// files isn't downloaded yet, the file of a package below is used instead. Returns false and logs an error if
// the manifest can't be read.
bool AddPackage(const std::string& folder);

} // namespace engine
