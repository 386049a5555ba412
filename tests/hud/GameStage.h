// The real game, started on a fresh player's device. With HUNT_PICTURES=DIR in the environment each state
// that a test tells of is also drawn:
//
//     HUNT_PICTURES=build/hunt HUNT_SIZE=1600x1200 HUNT_LANGUAGE=Chinese build/play/test_hud
#pragma once

#include <chrono>
#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>
#include <unistd.h>

#include "desktop/Desk.h"
#include "engine/assets/Assets.h"
#include "engine/program/Program.h"
#include "engine/services/Application.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "engine/ui/Text.h"
#include "game/core/LanguageController.h"
#include "game/start/StartUp.h"
#include "game/ui/windows/UIController.h"

class GameStage : public testing::Test {
  protected:
    GameStage() {
        std::filesystem::create_directories(kFolder);
        engine::Application::SetDataFolder(kFolder);
        engine::Settings::Set("log", "errors");
        engine::Settings::Set("network", "local");
        engine::Assets::OpenAll("build/package");
        desk = std::make_unique<desktop::Desk>();
        game::StartGame();
        Until(
            [] {
                return game::UIController::Instance().currentUI() &&
                       !game::UIController::Instance().IsFreezeUI();
            },
            600); // frames pass quickly, and a busy machine loads slowly
        if (const char* language = std::getenv("HUNT_LANGUAGE"))
            game::LanguageController::Instance().ChangeLanguage(language);
    }

    ~GameStage() override {
        desk.reset();
        engine::Preferences().Flush();
        engine::ProtectedPreferences().Flush();
        std::filesystem::remove_all(kFolder);
    }

    void Wait(double seconds) { program.runtime.Run(seconds); }
    bool Until(const std::function<bool()>& met, double seconds = 30) {
        // Frames pass faster than files are read: a busy machine gets some real seconds, too.
        const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(5);
        for (int frames = static_cast<int>(seconds * 60);
             frames > 0 || std::chrono::steady_clock::now() < patience; --frames) {
            if (met()) return true;
            program.runtime.Step();
        }
        return false;
    }

    // The window that the player has before him, once it has come to rest.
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
    static std::string Shown(const std::string& path) { // the words of a label in the present window
        auto view = game::UIController::Instance().currentUI()->viewBase();
        for (const auto& text : view->object->AllBelow<engine::Text>())
            if (text->object->Path().ends_with(path)) return text->text;
        return "(not shown)";
    }

    void Play(const std::string& steps) { // as a script says them
        const engine::Script script = engine::Script::Parse(steps, "steps");
        auto played = engine::Routines::Current().StartFree(script.Play(program));
        while (played) program.runtime.Step();
    }
    void Picture(const std::string& name) {
        if (!kPictures) return;
        auto taken = engine::Routines::Current().StartFree(program.TakePicture(name));
        while (taken) program.runtime.Step();
    }

    const std::string kFolder = std::filesystem::temp_directory_path() / ("hunt-" + std::to_string(getpid()));
    const char* const kPictures = std::getenv("HUNT_PICTURES");
    engine::Program program{Options()};
    std::unique_ptr<desktop::Desk> desk; // phone and server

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
};
