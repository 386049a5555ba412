// The .glsl files of this folder. The program holds them all, so that it needs none of them where it runs.
#pragma once

#include <string>
#include <string_view>

namespace engine {

class ShaderFiles {
  public:
    // The text with each line `#include "bones.glsl"` replaced by that file.
    static std::string Include(std::string_view text);

    // For who changes them and watches: takes over what is new in that folder. Shaders made in an earlier
    // edition are made anew at their next use.
    static void Refresh(const std::string& folder);
    static int Edition();
};

} // namespace engine
