// A text column: a std::string that remembers whether it was ever set. If not, it is null in the databases
// and in the cloud archive, where other programs distinguish that from an empty text. The game itself only
// checks `empty()`.
#pragma once

#include <string>
#include <string_view>

#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

class SqlText : public std::string {
  public:
    SqlText() = default;
    SqlText(std::string text) : std::string(std::move(text)), isSet_(true) {}
    SqlText(std::string_view text) : std::string(text), isSet_(true) {}
    SqlText(const char* text) : std::string(text), isSet_(true) {}

    bool IsNull() const { return !isSet_ && empty(); }

  private:
    bool isSet_ = false;
};

} // namespace game

template <>
struct engine::TypeMaker<game::SqlText> {
    static Type Make() { return BasicType<game::SqlText>(Type::Kind::Text, "SqlText"); }
};
