// Monkey test: touches random buttons, with one or two fingers or twice in a frame, and presses the back key,
// in hunts and between them. No error may be logged, and there must always be something left to touch.
#include <set>

#include <fmt/format.h>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/program/Reach.h"
#include "engine/ui/controls/Button.h"
#include "game/core/WinName.h"
#include "tests/hud/GameStage.h"

using namespace game;

namespace {

struct AnyTouch : GameStage {
    struct Target {
        std::string name;
        Vector2 position;
    };
    static std::vector<Target> Targets() {
        // These close the account or quit the game.
        const std::set<std::string> forbiddenButtons = {"YesBtn", "c1DownloadBtn", "c1CancleBtn"};
        std::vector<Target> targets;
        for (const auto& button : Find("UIRoot")->AllBelow<Button>()) {
            Vector2 position{0};
            if (!forbiddenButtons.contains(button->object->name) && Reach(*button->object, position).empty())
                targets.push_back({button->object->name, position});
        }
        return targets;
    }
    static void Touch(int finger, std::initializer_list<TouchPhase> phases, Vector2 position) {
        for (TouchPhase phase : phases) Input::Touch(finger, phase, position);
    }

    std::string TouchSomething(const std::vector<Target>& targets) { // returns what it did
        const int action = Random::Int(0, 12);
        if (action == 0 && Window() != WinName::HunterMainUI) return Play("key back"), "back";
        if (targets.empty()) { // in a hunt: aims anywhere and shoots
            auto randomOffset = [](int limit) { return Random::Int(-limit, limit); };
            return Play(fmt::format("drag {} {} {} {} 0.4", randomOffset(900), randomOffset(400),
                                    randomOffset(900), randomOffset(400))),
                   "";
        }
        const Target &target = Random::Pick(targets), &otherTarget = Random::Pick(targets);
        if (action == 1) { // both taps in one frame
            Touch(0, {TouchPhase::Began, TouchPhase::Ended}, target.position);
            Touch(0, {TouchPhase::Began, TouchPhase::Ended}, otherTarget.position);
            return target.name + ", " + otherTarget.name;
        }
        if (action == 2) {
            Touch(0, {TouchPhase::Began}, target.position);
            Touch(1, {TouchPhase::Began}, otherTarget.position);
            Wait(0.1);
            Touch(0, {TouchPhase::Ended}, target.position);
            Touch(1, {TouchPhase::Ended}, otherTarget.position);
            return target.name + " + " + otherTarget.name;
        }
        Play(fmt::format("tap {} {}", target.position.x, target.position.y));
        return target.name;
    }
};

TEST_F(AnyTouch, AlwaysLeavesSomethingToTouch) {
    const int touchCount = std::getenv("HUNT_TAPS") ? std::atoi(std::getenv("HUNT_TAPS")) : 800;
    Random::Seed(std::getenv("HUNT_SEED") ? std::atoi(std::getenv("HUNT_SEED")) : 1);
    LogCapture log;
    std::string history;
    std::set<WinName> visitedWindows;
    int emptyScreenCount = 0;
    for (int i = 0; i < touchCount; ++i) {
        visitedWindows.insert(Window());
        const std::vector<Target> targets = Targets();
        emptyScreenCount = targets.empty() ? emptyScreenCount + 1 : 0;
        history += "[" + ToText(Window()) + "] " + TouchSomething(targets) + " ";
        Wait(Random::Float(0, 1.5f));
        history.erase(0, history.size() - std::min<size_t>(history.size(), 900));
        ASSERT_LT(emptyScreenCount, 400) << history; // a hunt may show no buttons, but ends sooner
        ASSERT_EQ(log.Errors(), 0) << log.Text() << history;
    }
    EXPECT_GT(visitedWindows.size(), 8u) << history; // far beyond the first hunt
}

} // namespace
