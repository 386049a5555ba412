// What the graphics library calls a texture, buffer or program. Such names end with the display that they
// were made for, as when a phone takes the surface away; a name that reads 0 has to be made (again).
#pragma once

#include <cstdint>

namespace engine {

class GraphicsName {
  public:
    GraphicsName() = default;
    GraphicsName& operator=(unsigned name) {
        name_ = name;
        display_ = present;
        return *this;
    }
    operator unsigned() const { return display_ == present ? name_ : 0; }
    const unsigned* Address() const { return &name_; } // for deleting, when it isn't 0

  private:
    friend class Display;
    static inline uint32_t present = 0; // rises when a display opens or closes
    unsigned name_ = 0;
    uint32_t display_ = 0;
};

} // namespace engine
