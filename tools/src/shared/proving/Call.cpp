// The script step `call`, which calls a handler that the current window has no button for.
#include "engine/scene/World.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/shared/RealGame.h"
#include "tools/src/shared/proving/Steps.h"

using namespace engine;
using namespace game;

namespace proving {
namespace {

Routine InvokeWindowMethod(Program&, const Script::Step& step) {
    co_await EndBattleAndTutorial(step);
    const UIModel* window = UIController::Instance().currentUI();
    if (!window || !World::Current().CallByName(window->viewBase()->object, step.name, ""))
        throw ScriptError(step.where + ": the window has no " + step.name);
    co_await Script::KeepTrying(step,
                                [] { return RealGame::IsAtRest() ? "" : "the window doesn't come to rest"; });
}

[[maybe_unused]] const bool isCallStepRegistered = Script::Register("call", 0, InvokeWindowMethod);

} // namespace
} // namespace proving
