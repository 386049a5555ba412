// For who knows early that an image will be shown: to make and send a large picture takes longer than a
// frame.
#pragma once

namespace engine {

class Image;

// Once a frame, until it is false.
bool Prepare(const Image& image);

} // namespace engine
