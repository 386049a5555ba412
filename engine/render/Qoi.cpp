#include "engine/render/Qoi.h"

#include <array>
#include <cstring>

#include "engine/assets/Assets.h"

namespace engine {

namespace {

// What the first byte of a piece says. The first four leave six bits for a number.
enum Piece : uint8_t { Seen = 0x00, Near = 0x40, Further = 0x80, Again = 0xC0, Rgb = 0xFE, Rgba = 0xFF };
constexpr int kLongestRun = 62; // the next two numbers are `Rgb` and `Rgba`
constexpr size_t kHeader = 14, kEnd = 8;

struct Pixel {
    uint8_t r = 0, g = 0, b = 0, a = 0;
    bool operator==(const Pixel&) const = default;
    size_t Place() const { return (r * 3 + g * 5 + b * 7 + a * 11) % 64; }
};

uint32_t NumberAt(std::string_view file, size_t at) {
    uint32_t number = 0;
    for (size_t i = 0; i < 4; ++i) number = number << 8 | static_cast<uint8_t>(file[at + i]);
    return number;
}

} // namespace

Picture ReadQoi(std::string_view file) {
    constexpr uint32_t kMost = 16384; // pixels a row and rows, as graphics cards take them
    if (file.size() < kHeader + kEnd) throw AssetError("a picture without its header");
    const uint32_t width = NumberAt(file, 4), height = NumberAt(file, 8);
    // A byte stands for 62 pixels at most: a damaged header may ask for more memory than there is.
    if (width > kMost || height > kMost || uint64_t{width} * height > uint64_t{file.size()} * kLongestRun)
        throw AssetError("a picture of " + std::to_string(width) + " x " + std::to_string(height) +
                         " that isn't in its file");
    Picture picture(static_cast<int>(width), static_cast<int>(height));
    const auto* from = reinterpret_cast<const uint8_t*>(file.data()) + kHeader;
    const uint8_t* const end = from + file.size() - kHeader - kEnd; // no piece is longer than what follows
    std::array<Pixel, 64> seen{};
    Pixel pixel{0, 0, 0, 255};
    int again = 0;
    for (int y = picture.height - 1; y >= 0; --y) {
        uint8_t* to = picture.rgba.data() + static_cast<size_t>(y) * width * 4;
        for (uint32_t x = 0; x < width; ++x, to += 4) {
            if (again > 0) {
                --again;
            } else {
                if (from >= end) throw AssetError("the picture ends too early");
                const uint8_t first = *from++;
                if (first == Rgb || first == Rgba) {
                    std::memcpy(&pixel, from, first == Rgb ? 3 : 4);
                    from += first == Rgb ? 3 : 4;
                } else if (const int number = first & 0x3F; first < Near) {
                    pixel = seen[static_cast<size_t>(number)];
                } else if (first < Further) {
                    pixel.r = static_cast<uint8_t>(pixel.r + (number >> 4) - 2);
                    pixel.g = static_cast<uint8_t>(pixel.g + (number >> 2 & 3) - 2);
                    pixel.b = static_cast<uint8_t>(pixel.b + (number & 3) - 2);
                } else if (first < Again) { // red and blue beside green's difference
                    const int green = number - 32, others = *from++;
                    pixel.r = static_cast<uint8_t>(pixel.r + green + (others >> 4) - 8);
                    pixel.g = static_cast<uint8_t>(pixel.g + green);
                    pixel.b = static_cast<uint8_t>(pixel.b + green + (others & 15) - 8);
                } else {
                    again = number;
                }
                seen[pixel.Place()] = pixel;
            }
            std::memcpy(to, &pixel, 4);
        }
    }
    return picture;
}

std::string WriteQoi(const Picture& picture) {
    std::string file(kQoiMark);
    auto add = [&](auto... bytes) { (file.push_back(static_cast<char>(bytes)), ...); };
    for (int size : {picture.width, picture.height}) add(size >> 24, size >> 16, size >> 8, size);
    constexpr int kColours = 4, kDisplayed = 0;
    add(kColours, kDisplayed);

    std::array<Pixel, 64> seen{};
    Pixel last{0, 0, 0, 255};
    int again = 0;
    auto endRun = [&] {
        if (again > 0) add(Again | (again - 1));
        again = 0;
    };
    for (int y = picture.height - 1; y >= 0; --y)
        for (int x = 0; x < picture.width; ++x) {
            Pixel pixel;
            std::memcpy(&pixel, picture.At(x, y), 4);
            if (pixel == last) {
                if (++again == kLongestRun) endRun();
                continue;
            }
            endRun();
            const auto r = static_cast<int8_t>(pixel.r - last.r), g = static_cast<int8_t>(pixel.g - last.g),
                       b = static_cast<int8_t>(pixel.b - last.b);
            const int red = r - g, blue = b - g;
            auto within = [](int difference, int most) { return difference >= -most && difference < most; };
            if (seen[pixel.Place()] == pixel)
                add(Seen | pixel.Place());
            else if (pixel.a != last.a)
                add(Rgba, pixel.r, pixel.g, pixel.b, pixel.a);
            else if (within(r, 2) && within(g, 2) && within(b, 2))
                add(Near | (r + 2) << 4 | (g + 2) << 2 | (b + 2));
            else if (within(red, 8) && within(g, 32) && within(blue, 8))
                add(Further | (g + 32), (red + 8) << 4 | (blue + 8));
            else
                add(Rgb, pixel.r, pixel.g, pixel.b);
            seen[pixel.Place()] = last = pixel;
        }
    endRun();
    add(0, 0, 0, 0, 0, 0, 0, 1);
    return file;
}

} // namespace engine
