#include "engine/services/Hardware.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <thread>

#include <fmt/format.h>
#include <sys/utsname.h>
#include <unistd.h>

#include "engine/base/Files.h"

namespace engine {

namespace {

std::string ReadLabelledValue(const std::string& file, std::string_view label = {}) {
    std::string fileText = ReadFile(file).value_or("");
    size_t lineStart = label.empty() ? 0 : fileText.find(label);
    if (lineStart == std::string::npos) return {};
    std::string line = fileText.substr(lineStart, fileText.find('\n', lineStart) - lineStart);
    if (label.empty()) return line;
    size_t colon = line.find(": ");
    return colon == std::string::npos ? std::string() : line.substr(colon + 2);
}

Hardware DetectHardware() {
    Hardware hardware;
    utsname systemInfo{};
    uname(&systemInfo);
    hardware.system = systemInfo.sysname;
    hardware.systemVersion = systemInfo.release;
    hardware.name = systemInfo.nodename;
    hardware.type = "Desktop";
    hardware.model = ReadLabelledValue("/sys/devices/virtual/dmi/id/product_name");
    if (hardware.model.empty()) hardware.model = systemInfo.machine;

    // A hash of the machine ID. The ID itself is private and must not be sent anywhere.
    uint64_t hash = 14695981039346656037u;
    for (unsigned char letter : "pellory vale " + ReadLabelledValue("/etc/machine-id") + hardware.name)
        hash = (hash ^ letter) * 1099511628211u;
    hardware.identifier = fmt::format("{:016x}", hash);

    hardware.processor = ReadLabelledValue("/proc/cpuinfo", "model name");
    hardware.processorMegahertz = std::atoi(ReadLabelledValue("/proc/cpuinfo", "cpu MHz").c_str());
    hardware.processors = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
    long long memoryBytes = static_cast<long long>(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGE_SIZE);
    hardware.memoryMegabytes = static_cast<int>(memoryBytes / (1024 * 1024));
    return hardware;
}

} // namespace

Hardware& Hardware::This() {
    static Hardware hardware = DetectHardware();
    return hardware;
}

} // namespace engine
