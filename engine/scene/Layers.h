// The names of the 32 layers by which cameras and ray casts select objects.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace engine {

class Layers {
  public:
    static void Define(int index, std::string_view name);
    static int Index(std::string_view name); // -1 if there is no such layer
    static const std::string& Name(int index);
    static uint32_t Mask(std::initializer_list<std::string_view> names); // ignores unknown names
    static constexpr uint32_t kAll = 0xFFFFFFFFu;
};

} // namespace engine
