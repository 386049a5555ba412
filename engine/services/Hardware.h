// Describes the device. Used in reports and to choose the quality level.
#pragma once

#include <string>

namespace engine {

struct Hardware {
    std::string model, name, type, identifier; // `identifier` is the same in every session
    std::string system, systemVersion;
    std::string processor;
    int processors = 1, processorMegahertz = 0;
    int memoryMegabytes = 0;
    // Set by the display when it opens.
    std::string graphicsApi, graphicsName, graphicsVendor;
    int graphicsMemoryMegabytes = 0; // memory of the graphics card; 0 for software rendering
    bool softwareRendering = false;

    static Hardware& This();
};

} // namespace engine
