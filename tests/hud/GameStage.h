// Fixture that runs the real game for a new player. If the environment has HUNT_PICTURES=DIR, it also saves a
// picture of each state that a test names:
//
//     HUNT_PICTURES=build/hunt HUNT_SIZE=1600x1200 HUNT_LANGUAGE=Chinese build/play/test_hud
#pragma once

#include <algorithm>
#include <cstdlib>

#include <gtest/gtest.h>

#include "engine/audio/Sounds.h"
#include "engine/ui/Text.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/ui/windows/UIController.h"
#include "tools/src/shared/RealGame.h"

class GameStage : public testing::Test {
  protected:
    GameStage() {
        if (const char* language = std::getenv("HUNT_LANGUAGE"))
            game::LanguageController::Instance().ChangeLanguage(language);
    }

    void Wait(double seconds) { program.runtime.Run(seconds); }
    bool Until(const std::function<bool()>& condition, double seconds = 30) {
        return realGame_.Until(condition, seconds);
    }
    void Play(const std::string& steps) { realGame_.Play(steps); }

    // Returns the current window, or `None`.
    static game::WinName Window() {
        game::UIModel* window = game::UIController::Instance().currentUI();
        return window ? window->winName() : game::WinName::None;
    }
    bool Shows(game::WinName window, double seconds = 12) {
        return Until([=] { return Window() == window && !game::UIController::Instance().IsFreezeUI(); },
                     seconds);
    }

    template <class T>
    engine::Ref<T> Open(game::WinName window, const game::WinArgs& args = {}) {
        game::UIController::Instance().OpenWin(window, game::OpenFlag::Ignore, args);
        Until([=] { return game::UIController::Instance().GetView<T>(window) != nullptr; }, 3);
        return game::UIController::Instance().GetView<T>(window);
    }
    static std::string Shown(const std::string& path) { // text of a label in the current window
        auto view = game::UIController::Instance().currentUI()->viewBase();
        for (const auto& text : view->object->AllBelow<engine::Text>())
            if (text->object->Path().ends_with(path)) return text->text;
        return "(not shown)";
    }
    static bool IsHeard(const std::string& clipName) {
        return std::ranges::any_of(engine::Sounds::Current().Heard(),
                                   [&](const auto& sound) { return sound.clip->name == clipName; });
    }

    void Picture(const std::string& name) {
        if (!kPictures) return;
        auto pictureRoutine = engine::Routines::Current().StartFree(program.TakePicture(name));
        while (pictureRoutine) program.runtime.Step();
    }

    const char* const kPictures = std::getenv("HUNT_PICTURES");

  private:
    engine::Program::Options Options() const {
        engine::Program::Options options{
            .width = 1440, .height = 720, .offscreen = true, .speed = 0, .seed = 7};
        if (const char* seed = std::getenv("HUNT_SEED")) options.seed = std::atoi(seed);
        if (const char* size = std::getenv("HUNT_SIZE"))
            std::sscanf(size, "%dx%d", &options.width, &options.height);
        if (kPictures) options.pictures = kPictures;
        return options;
    }
    RealGame realGame_{{.desk = true, .run = Options()}};

  protected:
    engine::Program& program = realGame_.program;
    const std::unique_ptr<desktop::Desk>& desk = realGame_.desk;
};
