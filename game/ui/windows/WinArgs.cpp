#include "game/ui/windows/WinArgs.h"

#include "engine/base/Log.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game {

static std::string NameOf(const std::type_info& type) {
    return type == typeid(std::string) ? "text"
           : type == typeid(Action)    ? "callback"
                                       : ReadableName(type.name());
}

void WinArgs::LogOther(size_t index, const std::type_info& wanted) const {
    Log::Error(FormatText("a window asks for {0} as argument {1}, which is {2}", NameOf(wanted), index,
                          NameOf((*this)[index].Type())));
}

} // namespace game
