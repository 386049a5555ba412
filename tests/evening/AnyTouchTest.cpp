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
        Vector2 place;
    };
    static std::vector<Target> Targets() {
        // These close the account or quit the game.
        const std::set<std::string> ends = {"YesBtn", "c1DownloadBtn", "c1CancleBtn"};
        std::vector<Target> targets;
        for (const auto& button : Find("UIRoot")->AllBelow<Button>()) {
            Vector2 place{0};
            if (!ends.contains(button->object->name) && Reach(*button->object, place).empty())
                targets.push_back({button->object->name, place});
        }
        return targets;
    }
    static void Touch(int finger, std::initializer_list<TouchPhase> phases, Vector2 place) {
        for (TouchPhase phase : phases) Input::Touch(finger, phase, place);
    }

    std::string Do(const std::vector<Target>& targets) { // returns what it did
        const int way = Random::Int(0, 12);
        if (way == 0 && Window() != WinName::HunterMainUI) return Play("key back"), "back";
        if (targets.empty()) { // in a hunt: aims anywhere and shoots
            auto side = [](int half) { return Random::Int(-half, half); };
            return Play(fmt::format("drag {} {} {} {} 0.4", side(900), side(400), side(900), side(400))), "";
        }
        const Target &one = Random::Pick(targets), &other = Random::Pick(targets);
        if (way == 1) { // both taps in one frame
            Touch(0, {TouchPhase::Began, TouchPhase::Ended}, one.place);
            Touch(0, {TouchPhase::Began, TouchPhase::Ended}, other.place);
            return one.name + ", " + other.name;
        }
        if (way == 2) {
            Touch(0, {TouchPhase::Began}, one.place);
            Touch(1, {TouchPhase::Began}, other.place);
            Wait(0.1);
            Touch(0, {TouchPhase::Ended}, one.place);
            Touch(1, {TouchPhase::Ended}, other.place);
            return one.name + " + " + other.name;
        }
        Play(fmt::format("tap {} {}", one.place.x, one.place.y));
        return one.name;
    }
};

TEST_F(AnyTouch, AlwaysLeavesSomethingToTouch) {
    const int touches = std::getenv("HUNT_TAPS") ? std::atoi(std::getenv("HUNT_TAPS")) : 800;
    Random::Seed(std::getenv("HUNT_SEED") ? std::atoi(std::getenv("HUNT_SEED")) : 1);
    LogCapture log;
    std::string story;
    std::set<WinName> seen;
    int idle = 0;
    for (int i = 0; i < touches; ++i) {
        seen.insert(Window());
        const std::vector<Target> targets = Targets();
        idle = targets.empty() ? idle + 1 : 0;
        story += "[" + ToText(Window()) + "] " + Do(targets) + " ";
        Wait(Random::Float(0, 1.5f));
        story.erase(0, story.size() - std::min<size_t>(story.size(), 900));
        ASSERT_LT(idle, 400) << story; // a hunt may show no buttons, but ends sooner
        ASSERT_EQ(log.Errors(), 0) << log.Text() << story;
    }
    EXPECT_GT(seen.size(), 8u) << story; // far beyond the first hunt
}

} // namespace
