// The .glsl files of this folder. They are built into the program, which doesn't need the files when it runs.
#pragma once

#include <string>
#include <string_view>

namespace engine {

class ShaderFiles {
  public:
    // Returns the text with each `#include "bones.glsl"` or the like replaced by the contents of that file.
    static std::string Include(std::string_view text);

    // For editing shaders while the game runs: reads the changed files of that folder. This changes
    // `Edition`, and shaders of an older edition are compiled again when they are next used.
    static void Refresh(const std::string& folder);
    static int Edition();
};

} // namespace engine
