#include <cstdlib>
#include <fstream>

#include "tools/src/bench/Figure.h"

FIGURE("starting the program up to the first frame, with its picture", 600) {
    std::ofstream("build/bench-start.txt") << "shot bench-start\nquit\n";
    for (auto _ : state)
        if (std::system("build/play/pellory --offscreen --data build/bench-data --shots build --script "
                        "build/bench-start.txt >/dev/null 2>&1") != 0)
            state.SkipWithError("the program failed");
}
