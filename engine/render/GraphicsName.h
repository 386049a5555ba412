// The OpenGL name of a texture, buffer or program. It becomes invalid when its display closes, for example
// when a phone takes the surface away. An invalid name reads as 0; its object has to be created again.
#pragma once

#include <cstdint>

namespace engine {

class GraphicsName {
  public:
    GraphicsName() = default;
    GraphicsName& operator=(unsigned name) {
        glName_ = name;
        displayId_ = currentDisplayId;
        return *this;
    }
    operator unsigned() const { return displayId_ == currentDisplayId ? glName_ : 0; }
    const unsigned* Address() const {
        return &glName_;
    } // for the glDelete functions, while the name is valid

  private:
    friend class Display;
    static inline uint32_t currentDisplayId = 0; // rises when a display opens or closes
    unsigned glName_ = 0;
    uint32_t displayId_ = 0;
};

} // namespace engine
