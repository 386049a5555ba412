// A typeface, and those that stand in for characters it lacks.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"

namespace engine {

class Font : public Asset {
  public:
    ~Font() override;

    std::vector<std::shared_ptr<Font>> fallbacks; // asked in this order

    // "strong" or "text", as the look calls them; from the package, or the system's own files while
    // developing.
    static std::shared_ptr<Font> Named(const std::string& name);
    // From the bytes of a font file. Throws AssetError when they are none.
    static std::shared_ptr<Font> FromBytes(std::string bytes, int face = 0);

    // Heights of a line at size 1, above and below the base line.
    float Ascent() const;
    float Descent() const;

    struct Face;
    Face& Inner() const { return *face_; }

  private:
    std::unique_ptr<Face> face_;
};

} // namespace engine
