// Prepares large images before they are shown, because scaling one and sending it to the graphics card takes
// longer than a frame.
#pragma once

namespace engine {

class Image;

// Does a part of the work. Call it once per frame until it returns false.
bool Prepare(const Image& image);

} // namespace engine
