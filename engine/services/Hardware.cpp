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

std::string LineOf(const std::string& file, std::string_view name = {}) {
    std::string text = ReadFile(file).value_or("");
    size_t at = name.empty() ? 0 : text.find(name);
    if (at == std::string::npos) return {};
    std::string line = text.substr(at, text.find('\n', at) - at);
    if (name.empty()) return line;
    size_t value = line.find(": ");
    return value == std::string::npos ? std::string() : line.substr(value + 2);
}

Hardware Detect() {
    Hardware found;
    utsname system{};
    uname(&system);
    found.system = system.sysname;
    found.systemVersion = system.release;
    found.name = system.nodename;
    found.type = "Desktop";
    found.model = LineOf("/sys/devices/virtual/dmi/id/product_name");
    if (found.model.empty()) found.model = system.machine;

    // A hash of the machine ID. The ID itself is private and must not be sent anywhere.
    uint64_t hash = 14695981039346656037u;
    for (unsigned char letter : "pellory vale " + LineOf("/etc/machine-id") + found.name)
        hash = (hash ^ letter) * 1099511628211u;
    found.identifier = fmt::format("{:016x}", hash);

    found.processor = LineOf("/proc/cpuinfo", "model name");
    found.processorMegahertz = std::atoi(LineOf("/proc/cpuinfo", "cpu MHz").c_str());
    found.processors = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
    long long bytes = static_cast<long long>(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGE_SIZE);
    found.memoryMegabytes = static_cast<int>(bytes / (1024 * 1024));
    return found;
}

} // namespace

Hardware& Hardware::This() {
    static Hardware hardware = Detect();
    return hardware;
}

} // namespace engine
