// A value for a column that is given by its name.
#pragma once

#include <concepts>
#include <cstdint>
#include <string_view>
#include <variant>

#include "engine/reflect/Type.h"
#include "game/core/Common.h"
#include "game/core/DateTime.h"
#include "game/data/SqlText.h"

namespace game {

class SqlValue {
  public:
    SqlValue(bool value) : value_(value) {}
    template <std::integral I>
    SqlValue(I value) {
        if constexpr (sizeof(I) < sizeof(int32_t) ||
                      (sizeof(I) == sizeof(int32_t) && std::signed_integral<I>))
            value_ = static_cast<int32_t>(value);
        else
            value_ = static_cast<int64_t>(value);
    }
    template <class E>
        requires std::is_enum_v<E>
    SqlValue(E value) : value_(static_cast<int32_t>(value)) {}
    SqlValue(float value) : value_(value) {}
    SqlValue(double value) : value_(value) {}
    SqlValue(DateTime value) : value_(value) {}
    SqlValue(SqlText value) : value_(std::move(value)) {}
    SqlValue(std::string value) : value_(SqlText(std::move(value))) {}
    SqlValue(std::string_view value) : value_(SqlText(value)) {}
    SqlValue(const char* value) : value_(SqlText(value)) {}

    // Writes the value into a field of this type. Numbers may only widen: an int into a 64-bit or
    // floating-point column, a float into a double. Returns false if the value doesn't fit.
    bool StoreIn(const Type& type, void* field) const;

  private:
    std::variant<bool, int32_t, int64_t, float, double, DateTime, SqlText> value_;
};

} // namespace game
