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
inline void ExpectAsKept(const engine::Picture& picture, const std::string& name) {
    std::string file = "tests/render/" + name + ".png";
    if (std::getenv("KEEP_PICTURES")) picture.Save(file);
    std::stringstream bytes;
    bytes << std::ifstream(file, std::ios::binary).rdbuf();
    engine::Picture reference = engine::Picture::Read(bytes.str());
    ASSERT_EQ(std::pair(picture.width, picture.height), std::pair(reference.width, reference.height));
    int blocks = 0, differingBlocks = 0, maxDifference = 0;
    for (int y = 0; y + 4 <= picture.height; y += 4)
        for (int x = 0; x + 4 <= picture.width; x += 4, ++blocks) {
            int blockDifference = 0;
            for (int channel = 0; channel < 3; ++channel) {
                int difference = 0;
                for (int i = 0; i < 16; ++i)
                    difference += picture.At(x + i % 4, y + i / 4)[channel] -
                                  reference.At(x + i % 4, y + i / 4)[channel];
                blockDifference = std::max(blockDifference, std::abs(difference) / 16);
            }
            differingBlocks += blockDifference > 8;
            maxDifference = std::max(maxDifference, blockDifference);
        }
    if (differingBlocks * 100 <= blocks && maxDifference <= 90) return;
    std::string newFile = "build/" + name + "-now.png";
    picture.Save(newFile);
    ADD_FAILURE() << differingBlocks << " of " << blocks << " blocks differ from " << file << ", by "
                  << maxDifference << " at most: look at " << newFile;
}
