// What the device says of itself. Reports and the choice of a quality level go by it.
#pragma once

#include <string>

namespace engine {

struct Hardware {
    std::string model, name, type, identifier; // the identifier stays the same from run to run
    std::string system, systemVersion;
    std::string processor;
    int processors = 1, processorMegahertz = 0;
    int memoryMegabytes = 0;
    // Told by the display when it opens.
    std::string graphicsApi, graphicsName, graphicsVendor;
    int graphicsMemoryMegabytes = 0; // what the card can draw from; 0 where the processor draws
    bool processorDraws = false;

    static Hardware& This();
};

} // namespace engine
