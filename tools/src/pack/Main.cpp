#include <cstdio>
#include <exception>

#include "tools/src/pack/Packer.h"

int main() {
    try {
        // What lies on top is checked together with what is below, so that has to be right first.
        int status = pack::Packer({"content"}, "build/package").Run();
        return status ? status : pack::Packer({"content", "content/proving"}, "build/proving").Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "content: %s\n", error.what());
        return 1;
    }
}
