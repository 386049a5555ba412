#include "game/online/http/ServerCall.h"

#include "engine/frame/Runtime.h"
#include "game/core/StillToCome.h"

namespace game {

// Like a server that nobody can reach.
static void Refuse(ServerCall::Then then) {
    engine::Runtime::Current().Post([then = std::move(then)] {
        if (then) then({});
    });
}

void ServerCall::Get(const std::string&, const engine::WebFields&, Then then, CallLimits) {
    StillToCome();
    Refuse(std::move(then));
}
void ServerCall::PostForm(const std::string&, const engine::WebFields&, Then then, CallLimits) {
    StillToCome();
    Refuse(std::move(then));
}
void ServerCall::PostJson(const std::string&, const nlohmann::ordered_json&, Then then, CallLimits) {
    StillToCome();
    Refuse(std::move(then));
}

} // namespace game
