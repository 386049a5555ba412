#include "engine/program/Program.h"

#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/services/Application.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/controls/Button.h"

using namespace engine;

namespace {

// A window with two buttons of the same size, where `Cover` lies on top of `Start`.
struct ScriptTest : testing::Test {
    Program program{{.offscreen = true, .speed = 0, .pictures = Application::DataFolder() + "/shots"}};
    int clicks = 0;
    Ref<SceneObject> canvas, window, cover;

    ScriptTest() {
        canvas = Create("Canvas");
        canvas->Add<Canvas>();
        window = Create("MainUI", canvas);
        AddButton("Start")->onClick.Add([this] { ++clicks; });
        cover = AddButton("Cover")->object;
    }
    Ref<Button> AddButton(const char* name) {
        auto object = Create(name, window);
        object->Add<RectTransform>()->SetSizeDelta({200, 100});
        object->Add<Image>();
        return object->Add<Button>();
    }
    bool Play(const char* steps) {
        program.Play(Script::Parse(steps, "hunt.txt"));
        return program.Run();
    }
};

TEST_F(ScriptTest, WaitsUntilAFingerReachesTheNode) {
    After(5, Clock::Real, [this] { cover->SetActive(false); });
    EXPECT_TRUE(
        Play("# comment\n\nwait-window MainUI\ntap MainUI/Start\n tap 0 0 \nwait 1.5\nquit\nwait 100"))
        << program.Fault();
    EXPECT_EQ(clicks, 2);
    EXPECT_NEAR(Time::realTime, 6.7, 0.2);
}

TEST_F(ScriptTest, NamesTheStepThatCannotBeDone) {
    EXPECT_FALSE(Play("wait 1\ntap Start"));
    EXPECT_EQ(program.Fault(), "hunt.txt:2: tap Start: Canvas/MainUI/Cover covers it");
    EXPECT_NEAR(Time::realTime, 31, 0.2);
}

TEST_F(ScriptTest, RefusesUnknownSteps) {
    for (const char* line : {"jump", "wait long", "tap", "drag 1 2 3 4", "quit now"}) {
        try {
            Script::Parse(std::string("wait 1\n") + line, "hunt.txt");
            ADD_FAILURE() << line;
        } catch (const ScriptError& error) {
            EXPECT_EQ(error.what(), "hunt.txt:2: " + std::string(line) +
                                        ": isn't a valid step; engine/program/Script.h lists them");
        }
    }
}

Routine Whistle(Program&, const Script::Step& step) {
    double startTime = Time::realTime;
    co_await Script::KeepTrying(step,
                                [&] { return Time::realTime < startTime + 2 ? "the wolf sleeps" : ""; });
    if (step.name != "softly for the wolf") throw ScriptError(step.where + ": nobody comes");
}

TEST_F(ScriptTest, RunsStepsThatTheGameRegisters) {
    Script::Register("whistle", 0, Whistle);
    EXPECT_FALSE(Play("whistle softly for the wolf\nwhistle loudly"));
    EXPECT_EQ(program.Fault(), "hunt.txt:2: whistle loudly: nobody comes");
    EXPECT_NEAR(Time::realTime, 4, 0.2);
}

TEST_F(ScriptTest, WritesPictures) {
    EXPECT_TRUE(Play("shot first\nshot later/second"));
    ASSERT_EQ(program.Pictures().size(), 2u);
    for (const std::string& file : program.Pictures()) EXPECT_GT(std::filesystem::file_size(file), 100u);
}

TEST_F(ScriptTest, EndsWithOneLineWhenAPictureCannotBeWritten) {
    std::ofstream(Application::DataFolder() + "/taken") << "no folder";
    LogCapture log;
    EXPECT_FALSE(Play("shot ../taken/first\nshot second"));
    EXPECT_NE(program.Fault().find("first.png can't be written"), std::string::npos) << program.Fault();
    EXPECT_TRUE(program.Pictures().empty());
    EXPECT_EQ(log.Errors(), 0) << log.Text();
}

} // namespace
