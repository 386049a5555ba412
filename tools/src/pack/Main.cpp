#include <cstdio>
#include <exception>

#include "tools/src/pack/Packer.h"

int main() {
    try {
        return pack::Packer().Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "content: %s\n", error.what());
        return 1;
    }
}
