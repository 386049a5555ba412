// What the device says of itself. Reports and the choice of a quality level go by it.
#pragma once

#include <string>

namespace engine {

struct Hardware {
    std::string model, name, type, identifier; // the identifier stays the same from run to run
    std::string system, systemVersion;
    std::string processor;
    int processors = 1, processorMegahertz = 0;
    // A desktop draws out of common memory, so both are generous there: the game chooses its looks by them.
    int memoryMegabytes = 0, graphicsMemoryMegabytes = 0;
    std::string graphicsApi, graphicsName, graphicsVendor; // filled by the renderer

    static Hardware& This();
};

} // namespace engine
