#include "game/ui/windows/WinArgs.h"

#include "engine/base/Log.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

static std::string TypeName(const std::type_info& type) {
    return type == typeid(std::string) ? "text"
           : type == typeid(Action)    ? "callback"
                                       : ReadableName(type.name());
}

void WinArgs::LogWrongType(size_t index, const std::type_info& expectedType) const {
    Log::Error(FormatText("a window asks for {0} as argument {1}, which is {2}", TypeName(expectedType),
                          index, TypeName((*this)[index].Type())));
}

} // namespace game
