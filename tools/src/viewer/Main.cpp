// tools/viewer: shows models, templates, scenes and windows of content/, on the screen or as a picture.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <stdexcept>

#include <CLI/CLI.hpp>
#include <SDL.h>
#include <fmt/format.h>

#include "Stage.h"
#include "Translation.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/assets/AddPackage.h"
#include "engine/assets/Template.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/render/Display.h"
#include "engine/render/models/Model.h"
#include "engine/render/shaders/ShaderFiles.h"
#include "engine/services/Application.h"
#include "engine/services/Screen.h"
#include "engine/services/Settings.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "game/core/LanguageController.h"
#include "game/presentation/light/SceneInfoConfig.h"
#include "game/spare/ui/TextMeshLabel.h"
#include "game/ui/screen/RootCanvas.h"
#include "game/ui/windows/UIViewBase.h"
#include "game/world/animals/PlayPreyAnim.h"
#include "tools/src/authoring/Layouts.h"

using namespace engine;

namespace {

constexpr int kSamples = 4; // per pixel; drawing may take long here

struct WrongUse : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct Options {
    std::string location, state, clip, route, direction, size = "1280x720", pictureFile, light, language;
    std::string startFolder = "."; // the current folder when the viewer was started
    std::vector<float> standPosition;
    std::vector<std::string> mounts; // LOCATION@NODE:PITCH,YAW,ROLL
    float animationTime = 0, fieldOfView = 0;
    int notchWidth = 0;
    bool isProvingPreferred = false;
};

constexpr const char* kContentFolders[] = {"content/", "content/proving/"};

std::string ReadContentFile(const std::string& path) {
    for (const std::string folder : kContentFolders)
        if (std::optional<std::string> text = ReadFile(folder + path)) return *text;
    throw AssetError("content/" + path + " can't be read");
}

void AddOptions(Options& options, CLI::App& app) {
    app.add_option(
           "location", options.location,
           "A location in the package, such as Assets/HotRes/Animal/Deer, the name of a window, or the "
           "path of a .glb file")
        ->required();
    app.add_option("--state", options.state, "State of a window. Without this option, the states are listed");
    app.add_option("--language", options.language, "Language of the texts: English, Chinese");
    app.add_option(
        "--add", options.mounts,
        "Mount another template on a node: LOCATION@NODE, or turned by degrees: LOCATION@NODE:90,0,0");
    app.add_option("--clip", options.clip, "Animation clip to play");
    app.add_option("--route", options.route,
                   "For a land behind the main screen: move the animal of this route, such as 1280001");
    app.add_option("--at", options.animationTime,
                   "Second of the animation to begin with or, with --shot, to show");
    app.add_option(
        "--from", options.direction,
        "Side from which a model is seen: front, right, back, left, above, or degrees to the right "
        "and up, such as 35,12. For a land: where the hunter looks");
    app.add_option(
           "--stand", options.standPosition,
           "For a land: position of the camera, in metres to the right, up and ahead, such as 0,1.7,5")
        ->expected(3)
        ->delimiter(',');
    app.add_option("--size", options.size, "Size of the viewer or picture, in pixels: 1280x720");
    app.add_option("--notch", options.notchWidth,
                   "Simulate a phone's notch on the left, with this width in pixels; try it with --size "
                   "2400x1080");
    app.add_option("--light", options.light,
                   "Light of a land: morning, dusk, night, noon, mist, rain, snowfall, clearing");
    app.add_option("--fov", options.fieldOfView, "Field of view in degrees");
    app.add_flag("--proving", options.isProvingPreferred,
                 "Prefer the files of content/proving/ to those of the game with the same name");
    app.add_option("--shot", options.pictureFile,
                   "Write a picture to this file instead of opening the viewer");
}

bool IsLayout(const std::string& location, const std::string& folder) {
    return std::filesystem::exists(folder + "interface/layouts/" + location + ".json");
}
bool IsLayout(const std::string& location) {
    return std::ranges::any_of(kContentFolders,
                               [&](const char* folder) { return IsLayout(location, folder); });
}

// Loads a window as it was designed: with sample texts, and with sample rows in its lists.
std::shared_ptr<ObjectTree> LoadLayout(const Options& options) {
    tools::Layouts layouts(ReadContentFile,
                           [](const std::string& location) { return Assets::Exists(location); });
    if (!options.language.empty())
        layouts.translate = [translation = viewer::Translation(options.language)](const std::string& sample,
                                                                                  const std::string& key) {
            return translation.Of(sample, key);
        };
    std::vector<std::string> states = layouts.States(options.location);
    if (!options.state.empty() && std::ranges::count(states, options.state) == 0)
        throw AssetError(
            fmt::format("there is no state {}, only: {}", options.state, fmt::join(states, ", ")));
    if (options.state.empty() && states.size() > 1)
        for (const std::string& state : states) std::printf("--state \"%s\"\n", state.c_str());
    Json templateJson =
        layouts.Template(options.location, options.state.empty() ? states[0] : options.state, true);
    return Template::Read(options.location, templateJson.dump());
}

std::shared_ptr<ObjectTree> LoadTemplate(const Options& options) {
    const std::string& location = options.location;
    if (std::filesystem::exists(location) && location.ends_with(".glb")) return Model::ReadFile(location);
    if (!std::filesystem::exists("build/package/manifest.json") || !Assets::OpenAll("build/package"))
        throw AssetError("no such file, and no package: run tools/pack first");
    const bool isShipped = IsLayout(location, kContentFolders[0]) || Assets::Exists(location);
    if (options.isProvingPreferred || !isShipped) AddPackage("build/proving"); // content that isn't shipped
    if (IsLayout(location)) return LoadLayout(options);
    auto tree = Assets::Load<ObjectTree>(location);
    if (!tree) tree = Assets::LoadBuiltIn<ObjectTree>(location);
    if (!tree) throw AssetError("nothing to show at this location");
    return tree;
}

void OpenDisplay(const Options& options) {
    Display::Options displayOptions;
    displayOptions.title = options.location;
    displayOptions.offscreen = !options.pictureFile.empty();
    if (std::sscanf(options.size.c_str(), "%dx%d", &displayOptions.width, &displayOptions.height) != 2 ||
        displayOptions.width < 1 || displayOptions.height < 1 || displayOptions.width > 8192 ||
        displayOptions.height > 8192)
        throw WrongUse("--size must look like 1280x720, with at most 8192 pixels");
    try {
        Display::Open(displayOptions);
    } catch (const std::exception& problem) {
        throw std::runtime_error(std::string(problem.what()) +
                                 " (--shot FILE writes a picture and needs no display)");
    }
    Display::Current()->SetSamples(kSamples);
    Screen::Resized(displayOptions.width, displayOptions.height);
}

// Mounts another template on a node, such as a rifle on the hands. `mount` is the argument of --add.
void MountTemplate(const std::string& mount, const Ref<SceneObject>& object) {
    size_t separator = mount.rfind('@');
    std::string location = mount.substr(0, separator),
                nodeName = separator == std::string::npos ? "" : mount.substr(separator + 1);
    Vector3 mountAngles(0);
    if (size_t colon = nodeName.find(':'); colon != std::string::npos) {
        if (std::sscanf(nodeName.c_str() + colon, ":%f,%f,%f", &mountAngles.x, &mountAngles.y,
                        &mountAngles.z) != 3)
            throw AssetError("the angles of --add must look like :90,0,0");
        nodeName.resize(colon);
    }
    auto tree = Assets::Load<ObjectTree>(location);
    if (!tree) throw AssetError("there is no " + location + " to add");
    Ref<Transform> parent = object->transform;
    if (!nodeName.empty())
        for (const Ref<Transform>& node : object->AllBelow<Transform>(true))
            if (node->object->name == nodeName) parent = node;
    if (!nodeName.empty() && parent->object->name != nodeName)
        throw AssetError("there is no node " + nodeName + " for --add");
    Ref<SceneObject> mountedObject = Instantiate(tree->Original(), parent->object);
    mountedObject->transform->SetLocalEulerAngles(mountAngles);
    // It gets the node's layer, so that the camera that draws the hands also draws what they hold.
    for (const Ref<Transform>& node : mountedObject->AllBelow<Transform>(true))
        node->object->layer = parent->object->layer;
}

void DrawNotch(const Ref<SceneObject>& canvas) {
    Ref<SceneObject> notch = Create("Notch", canvas);
    RectTransform& rect = *notch->Add<RectTransform>();
    rect.SetAnchors({0, 0.3f}, {0, 0.7f});
    float width = game::RootCanvas::Width - game::RootCanvas::SafeWidth;
    rect.SetOffsets({0, 0}, {width, 0});
    notch->Add<Image>()->color = {0, 0, 0, 1};
}

// Adds a copy of the object to the scene. Windows get the canvas that they need.
Ref<SceneObject> AddToScene(const Ref<SceneObject>& original, int notchWidth) {
    if (!original->Get<RectTransform>() || original->Get<Canvas>()) return Instantiate(original);
    Ref<SceneObject> canvas = Create("Canvas");
    canvas->Add<Canvas>();
    if (notchWidth > 0) {
        Settings::Set("notch", "{\"safeInsetLeft\": " + std::to_string(notchWidth) + "}");
        Screen::SetOrientation(ScreenOrientation::Landscape);
        canvas->Add<game::RootCanvas>();
    }
    Ref<SceneObject> object = Instantiate(original, canvas);
    if (notchWidth > 0) DrawNotch(canvas);
    return object;
}

void PrintModelInfo(const Model& model) {
    size_t triangleCount = 0;
    for (const auto& mesh : model.Meshes()) triangleCount += mesh->indices.size() / 3;
    std::printf("%zu meshes, %zu triangles\n", model.Meshes().size(), triangleCount);
    for (const auto& clip : model.Clips())
        std::printf("clip %-16s %5.2f s%s\n", clip->name.c_str(), clip->length,
                    clip->loops ? ", repeats" : "");
}

void PlayClip(const Ref<SceneObject>& object, const std::string& clipName, float startSeconds) {
    bool isFound = false;
    std::string clipNames;
    for (const Ref<ClipPlayer>& clipPlayer : object->AllBelow<ClipPlayer>()) {
        for (const auto& clip : clipPlayer->clips) clipNames += " " + clip->name;
        if (!clipPlayer->Find(clipName)) continue;
        isFound = true;
        clipPlayer->Play(clipName)->time = startSeconds;
        clipPlayer->Apply();
    }
    if (!isFound) throw AssetError("there is no clip " + clipName + ", only:" + clipNames);
}

void PlayRoute(const Ref<SceneObject>& object, const std::string& route) {
    for (const Ref<game::PlayPreyAnim>& preyAnimation : object->AllBelow<game::PlayPreyAnim>(true)) {
        SceneObject& node = *preyAnimation->object->Parent();
        if (node.name != route) continue;
        preyAnimation->IsTestMode = true;
        node.SetActive(true);
        node.Get<TimelinePlayer>()->Play();
        return;
    }
    throw AssetError("there is no route " + route);
}

void SavePicture(Runtime& runtime, const Options& options) {
    Display& display = *Display::Current();
    // Runs particles and other animations up to the time of --at. For a clip, `PlayClip` has already done so.
    if (options.clip.empty() && options.animationTime > 0) {
        display.resting = true;
        runtime.Run(options.animationTime);
        display.resting = false;
    }
    Time::scale = 0;
    runtime.Step();
    runtime.Step(); // windows need a second layout, once the sizes of their texts are known
    if (!display.SavePicture(options.pictureFile))
        throw std::runtime_error(options.pictureFile + " can't be written");
}

// Runs the viewer's window, which is controlled by mouse and keyboard.
class InteractiveView {
  public:
    InteractiveView(viewer::Stage& stage, const Ref<SceneObject>& object, std::string pictureFolder)
        : stage_(stage), pictureFolder_(std::move(pictureFolder)),
          clipPlayers_(object->AllBelow<ClipPlayer>()) {}

    void Run(Runtime& runtime) {
        Uint64 previousTicks = SDL_GetPerformanceCounter();
        while (isWindowOpen_) {
            display_.TakeEvents([this](const SDL_Event& event) { HandleEvent(event); });
            const Uint64 ticks = SDL_GetPerformanceCounter();
            const double seconds = static_cast<double>(ticks - previousTicks) /
                                   static_cast<double>(SDL_GetPerformanceFrequency());
            previousTicks = ticks;
            MoveCamera(static_cast<float>(seconds));
            ShaderFiles::Refresh("engine/render/shaders");
            runtime.Step(seconds);
        }
    }

  private:
    void HandleEvent(const SDL_Event& event) {
        switch (event.type) {
        case SDL_QUIT: isWindowOpen_ = false; break;
        case SDL_WINDOWEVENT: Screen::Resized(display_.Width(), display_.Height()); break;
        case SDL_MOUSEMOTION:
            if (event.motion.state) stage_.Turn({event.motion.xrel * 0.3f, event.motion.yrel * 0.3f});
            break;
        case SDL_MOUSEWHEEL: stage_.Zoom(event.wheel.y > 0 ? 0.9f : 1.1f); break;
        case SDL_KEYDOWN: HandleKey(event.key.keysym.sym); break;
        default: break;
        }
    }

    void HandleKey(SDL_Keycode key) {
        switch (key) {
        case SDLK_ESCAPE: isWindowOpen_ = false; break;
        case SDLK_SPACE: Time::scale = Time::scale > 0 ? 0.0f : 1.0f; break;
        case SDLK_n: PlayNextClip(); break;
        case SDLK_l: std::printf("%s\n", stage_.NextTimeOfDay().c_str()); break;
        case SDLK_p: {
            const std::string file = pictureFolder_ + "/view" + std::to_string(++pictureCount_) + ".png";
            if (display_.SavePicture(file)) std::printf("%s\n", file.c_str());
            break;
        }
        default: break;
        }
    }

    void PlayNextClip() {
        if (clipPlayers_.empty() || clipPlayers_[0]->clips.empty()) return;
        const auto& clips = clipPlayers_[0]->clips;
        clipIndex_ = (clipIndex_ + 1) % clips.size();
        const std::string clipName = clips[clipIndex_]->name;
        for (const Ref<ClipPlayer>& clipPlayer : clipPlayers_)
            if (auto clip = clipPlayer->Find(clipName)) clipPlayer->Play(clip, 0.2f);
        std::printf("%s\n", clipName.c_str());
    }

    void MoveCamera(float seconds) {
        constexpr float kMetresPerSecond = 5;
        const Uint8* keys = SDL_GetKeyboardState(nullptr);
        const Vector3 direction(keys[SDL_SCANCODE_D] - keys[SDL_SCANCODE_A],
                                keys[SDL_SCANCODE_E] - keys[SDL_SCANCODE_Q],
                                keys[SDL_SCANCODE_W] - keys[SDL_SCANCODE_S]);
        if (direction != Vector3(0)) stage_.Walk(direction * seconds * kMetresPerSecond);
    }

    Display& display_ = *Display::Current();
    viewer::Stage& stage_;
    std::string pictureFolder_;
    std::vector<Ref<ClipPlayer>> clipPlayers_;
    size_t clipIndex_ = 0;
    int pictureCount_ = 0;
    bool isWindowOpen_ = true;
};

// Lights a land as a level does at that time of day, if there is a configuration for it.
void LightLand(const Options& options) {
    const std::string landName = options.location.substr(options.location.rfind('/') + 1);
    std::string timeOfDay = options.light == "morning" ? "Morn" : options.light;
    if (!timeOfDay.empty()) timeOfDay[0] = static_cast<char>(std::toupper(timeOfDay[0]));
    const std::string configLocation =
        "Assets/HotRes/SceneLightConfig/" + landName + "/" + landName + "_" + timeOfDay;
    if (timeOfDay.empty() || !Assets::Exists(configLocation)) return;
    if (const auto lightConfig = Assets::Load<ObjectTree>(configLocation))
        lightConfig->Original()->Get<game::SceneInfoConfig>()->TestChangLight();
}

void ShowTemplate(const Options& options) {
    Runtime runtime;
    OpenDisplay(options);
    const std::shared_ptr<ObjectTree> tree = LoadTemplate(options);
    const Ref<SceneObject> object = AddToScene(tree->Original(), options.notchWidth);
    // The windows' own code would need a player.
    for (const Ref<game::UIViewBase>& window : object->AllBelow<game::UIViewBase>(true))
        window->SetEnabled(false);
    for (const std::string& mount : options.mounts) MountTemplate(mount, object);
    if (object->FirstBelow<game::TextMeshLabel>()) // a sign with text
        game::LanguageController::Instance().ChangeLanguage(options.language.empty() ? "English"
                                                                                     : options.language);
    if (!options.clip.empty()) PlayClip(object, options.clip, options.animationTime);
    if (!options.route.empty()) PlayRoute(object, options.route);

    viewer::Stage stage;
    stage.Show(object, options.light);
    LightLand(options);
    if (options.fieldOfView > 0) stage.SetFieldOfView(options.fieldOfView);
    if (!options.standPosition.empty())
        stage.StandAt({options.standPosition[0], options.standPosition[1], options.standPosition[2]});
    if (!options.direction.empty() && !stage.LookFrom(options.direction))
        throw WrongUse("--from must be front, right, back, left, above, or degrees like 35,12");

    if (!options.pictureFile.empty()) return SavePicture(runtime, options);
    if (auto* model = dynamic_cast<Model*>(tree.get())) PrintModelInfo(*model);
    InteractiveView(stage, object, options.startFolder).Run(runtime);
}

} // namespace

int main(int count, char** arguments) {
    Options options;
    CLI::App app{"Shows a model, template, scene or window.\n"
                 "In the viewer: drag to turn, use the wheel to zoom and W A S D Q E to move.\n"
                 "N plays the next clip, space pauses, L changes the time of day, P saves a picture,\n"
                 "Escape closes the viewer.",
                 "tools/viewer"};
    AddOptions(options, app);
    CLI11_PARSE(app, count, arguments);
    if (std::filesystem::exists(options.location))
        options.location = std::filesystem::absolute(options.location).string();
    Application::EnterProjectRoot({&options.pictureFile, &options.startFolder});
    // A window's opening animation is over after a second.
    if (app.count("--at") == 0 && IsLayout(options.location)) options.animationTime = 1;
    try {
        ShowTemplate(options);
        return 0;
    } catch (const WrongUse& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", options.location.c_str(), error.what());
        return 1;
    }
}
