// Compares pictures with reference pictures. After an intended visual change, save new ones and check them:
//
//     KEEP_PICTURES=1 ctest --test-dir build/check -R Render
#pragma once

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <sstream>

#include <gtest/gtest.h>

#include "engine/render/pictures/Picture.h"

// Compares the average colours of 4 x 4 pixels each, because other machines may draw an edge a pixel off.
inline void ExpectAsKept(const engine::Picture& seen, const std::string& name) {
    std::string file = "tests/render/" + name + ".png";
    if (std::getenv("KEEP_PICTURES")) seen.Save(file);
    std::stringstream bytes;
    bytes << std::ifstream(file, std::ios::binary).rdbuf();
    engine::Picture kept = engine::Picture::Read(bytes.str());
    ASSERT_EQ(std::pair(seen.width, seen.height), std::pair(kept.width, kept.height));
    int blocks = 0, off = 0, worst = 0;
    for (int y = 0; y + 4 <= seen.height; y += 4)
        for (int x = 0; x + 4 <= seen.width; x += 4, ++blocks) {
            int most = 0;
            for (int channel = 0; channel < 3; ++channel) {
                int difference = 0;
                for (int i = 0; i < 16; ++i)
                    difference +=
                        seen.At(x + i % 4, y + i / 4)[channel] - kept.At(x + i % 4, y + i / 4)[channel];
                most = std::max(most, std::abs(difference) / 16);
            }
            off += most > 8;
            worst = std::max(worst, most);
        }
    if (off * 100 <= blocks && worst <= 90) return;
    std::string now = "build/" + name + "-now.png";
    seen.Save(now);
    ADD_FAILURE() << off << " of " << blocks << " blocks differ from " << file << ", by " << worst
                  << " at most: look at " << now;
}
