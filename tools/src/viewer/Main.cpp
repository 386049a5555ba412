// tools/viewer: shows what somebody has made, in a window or as a picture.
#include <cstdio>
#include <filesystem>

#include <CLI/CLI.hpp>
#include <SDL.h>

#include "Stage.h"
#include "Translation.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/assets/Template.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/render/Display.h"
#include "engine/render/Model.h"
#include "engine/services/Screen.h"
#include "engine/services/Settings.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/screen/RootCanvas.h"
#include "tools/src/shared/Layouts.h"

using namespace engine;

namespace {

constexpr int kSamples = 4; // a pixel: pictures may take their time

struct Options {
    std::string location, picture, clip, from, size = "1280x720", shot, light, language;
    std::vector<std::string> added; // LOCATION@NODE:PITCH,YAW,ROLL
    float at = 0, fieldOfView = 0;
    int notch = 0;
};

std::string ContentFile(const std::string& path) {
    std::optional<std::string> text = ReadFile("content/" + path);
    if (!text) throw AssetError("content/" + path + " can't be read");
    return *text;
}

bool IsLayout(const std::string& location) {
    return std::filesystem::exists("content/interface/layouts/" + location + ".json");
}

// A window as it was designed: with sample texts and the entries of its lists.
std::shared_ptr<ObjectTree> LoadLayout(const Options& options) {
    tools::Layouts layouts(ContentFile, [](const std::string& location) { return Assets::Exists(location); });
    if (!options.language.empty())
        layouts.translate = [words = viewer::Translation(options.language)](const std::string& sample,
                                                                            const std::string& key) {
            return words.Of(sample, key);
        };
    std::vector<std::string> pictures = layouts.Pictures(options.location);
    if (options.picture.empty() && pictures.size() > 1)
        for (const std::string& picture : pictures) std::printf("--picture \"%s\"\n", picture.c_str());
    Json made =
        layouts.Template(options.location, options.picture.empty() ? pictures[0] : options.picture, true);
    return Template::Read(options.location, made.dump());
}

std::shared_ptr<ObjectTree> Load(const Options& options) {
    const std::string& location = options.location;
    if (std::filesystem::exists(location) && location.ends_with(".glb")) return Model::ReadFile(location);
    std::string package = std::filesystem::exists("build/package/manifest.json") ? "build/package" : "";
    if (package.empty() || !Assets::Open(package))
        throw AssetError("no such file, and no package: run tools/pack first");
    Assets::OpenBuiltIn(package + "/builtin"); // the theme's colours and the fonts, too
    if (IsLayout(location)) return LoadLayout(options);
    auto tree = Assets::Load<ObjectTree>(location);
    if (!tree) tree = Assets::LoadBuiltIn<ObjectTree>(location);
    if (!tree) throw AssetError("nothing to show at this location");
    return tree;
}

// A rifle in the hands, a bullet in the rifle.
void Mount(const std::string& words, const Ref<SceneObject>& shown) {
    size_t at = words.rfind('@');
    std::string location = words.substr(0, at), node = at == std::string::npos ? "" : words.substr(at + 1);
    Vector3 turn(0);
    if (size_t colon = node.find(':'); colon != std::string::npos) {
        if (std::sscanf(node.c_str() + colon, ":%f,%f,%f", &turn.x, &turn.y, &turn.z) != 3)
            throw AssetError("--add turns what it mounts by degrees like :90,0,0");
        node.resize(colon);
    }
    auto tree = Assets::Load<ObjectTree>(location);
    if (!tree) throw AssetError("there is no " + location + " to add");
    Ref<Transform> place = shown->transform;
    if (!node.empty())
        for (const Ref<Transform>& each : shown->AllBelow<Transform>(true))
            if (each->object->name == node) place = each;
    if (!node.empty() && place->object->name != node)
        throw AssetError("no node " + node + " to add something to");
    Ref<SceneObject> added = Instantiate(tree->Original(), place->object);
    added->transform->SetLocalEulerAngles(turn);
    // The camera that sees the hands sees what they hold.
    for (const Ref<Transform>& each : added->AllBelow<Transform>(true))
        each->object->layer = place->object->layer;
}

void DrawNotch(const Ref<SceneObject>& sheet) {
    Ref<SceneObject> notch = Create("Notch", sheet);
    RectTransform& rect = *notch->Add<RectTransform>();
    rect.SetAnchors({0, 0.3f}, {0, 0.7f});
    float width = game::RootCanvas::Width - game::RootCanvas::SafeWidth;
    rect.SetOffsets({0, 0}, {width, 0});
    notch->Add<Image>()->color = {0, 0, 0, 1};
}

void Tell(const Model& model) {
    size_t triangles = 0;
    for (const auto& mesh : model.Meshes()) triangles += mesh->indices.size() / 3;
    std::printf("%zu meshes, %zu triangles\n", model.Meshes().size(), triangles);
    for (const auto& clip : model.Clips())
        std::printf("clip %-16s %5.2f s%s\n", clip->name.c_str(), clip->length,
                    clip->loops ? ", repeats" : "");
}

} // namespace

int main(int count, char** words) {
    Options options;
    CLI::App app{"Shows a model, template, scene or window.\n"
                 "In the window: drag turns, the wheel zooms, W A S D Q E walk, N takes the next clip, space "
                 "stops it,\n"
                 "L changes the time of day, P saves a picture, Escape ends.",
                 "tools/viewer"};
    app.add_option("location", options.location,
                   "a location in the package, a window's name, or the path of a .glb file")
        ->required();
    app.add_option("--picture", options.picture, "the drawn state of a window");
    app.add_option("--language", options.language, "of a window's words: English, Chinese");
    app.add_option(
        "--add", options.added,
        "mount another template on one of its nodes: LOCATION@NODE, turned by degrees: LOCATION@NODE:90,0,0");
    app.add_option("--clip", options.clip, "the clip to play, by all that know it");
    CLI::Option* at = app.add_option("--at", options.at, "the moment to show, in seconds");
    app.add_option("--from", options.from, "front, right, back, left, above, or degrees: 35,12");
    app.add_option("--size", options.size, "of the picture: 1280x720");
    app.add_option("--notch", options.notch,
                   "a false notch on the left, so many pixels wide; try --size 2400x1080");
    app.add_option("--light", options.light, "of a place: morning, dusk, night");
    app.add_option("--fov", options.fieldOfView, "field of view in degrees");
    app.add_option("--shot", options.shot, "write a picture to this file instead of opening a window");
    CLI11_PARSE(app, count, words);
    if (at->empty() && IsLayout(options.location))
        options.at = 1; // what moves when it opens has come to rest

    Display::Options surface;
    surface.title = options.location;
    surface.offscreen = !options.shot.empty();
    if (std::sscanf(options.size.c_str(), "%dx%d", &surface.width, &surface.height) != 2 ||
        surface.width < 1 || surface.height < 1 || surface.width > 8192 || surface.height > 8192) {
        std::fprintf(stderr, "--size is written like 1280x720\n");
        return 2;
    }

    Runtime runtime;
    try {
        Display::Open(surface);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s (a picture needs none: --shot FILE)\n", problem.what());
        return 1;
    }
    Display& display = *Display::Current();
    display.SetSamples(kSamples);
    Screen::Resized(surface.width, surface.height);

    std::shared_ptr<ObjectTree> tree;
    try {
        tree = Load(options);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s: %s\n", options.location.c_str(), problem.what());
        return 1;
    }
    auto* model = dynamic_cast<Model*>(tree.get());
    // Windows want a canvas around them.
    Ref<SceneObject> original = tree->Original(), sheet;
    bool window = original->Get<RectTransform>() && !original->Get<Canvas>();
    if (window) {
        sheet = Create("Canvas");
        sheet->Add<Canvas>();
        if (options.notch > 0) {
            Settings::Set("notch", "{\"safeInsetLeft\": " + std::to_string(options.notch) + "}");
            Screen::SetOrientation(ScreenOrientation::Landscape);
            sheet->Add<game::RootCanvas>();
        }
    }
    Ref<SceneObject> shown = Instantiate(original, sheet);
    if (window && options.notch > 0) DrawNotch(sheet);

    try {
        for (const std::string& added : options.added) Mount(added, shown);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        return 1;
    }

    std::vector<Ref<ClipPlayer>> players = shown->AllBelow<ClipPlayer>();
    std::vector<std::shared_ptr<AnimationClip>> clips;
    if (!players.empty()) clips = players[0]->clips;
    if (!options.clip.empty()) {
        bool known = false;
        for (const Ref<ClipPlayer>& player : players) {
            if (!player->Find(options.clip)) continue;
            known = true;
            player->Play(options.clip)->time = options.at;
            player->Apply();
        }
        if (!known) {
            std::fprintf(stderr, "%s has no clip %s. It has:", options.location.c_str(),
                         options.clip.c_str());
            for (const auto& clip : clips) std::fprintf(stderr, " %s", clip->name.c_str());
            std::fprintf(stderr, "\n");
            return 1;
        }
    }

    viewer::Stage stage;
    stage.Show(shown, options.light);
    if (options.fieldOfView > 0) stage.SetFieldOfView(options.fieldOfView);
    if (!options.from.empty() && !stage.LookFrom(options.from)) {
        std::fprintf(stderr, "--from is front, right, back, left, above, or degrees like 35,12\n");
        return 2;
    }

    if (!options.shot.empty()) {
        // Particles and whatever else goes by time gets to that moment; a clip is there already.
        if (options.clip.empty() && options.at > 0) {
            display.resting = true;
            runtime.Run(options.at);
            display.resting = false;
        }
        Time::scale = 0;
        runtime.Step();
        runtime.Step(); // windows are laid out once more when they know their texts' sizes
        return display.SavePicture(options.shot) ? 0 : 1;
    }

    if (model) Tell(*model);
    bool open = true;
    size_t playing = 0;
    int pictures = 0;
    Uint64 last = SDL_GetPerformanceCounter();
    while (open) {
        display.TakeEvents([&](const SDL_Event& event) {
            if (event.type == SDL_QUIT) open = false;
            if (event.type == SDL_WINDOWEVENT) Screen::Resized(display.Width(), display.Height());
            if (event.type == SDL_MOUSEMOTION && event.motion.state)
                stage.Turn({event.motion.xrel * 0.3f, event.motion.yrel * 0.3f});
            if (event.type == SDL_MOUSEWHEEL) stage.Zoom(event.wheel.y > 0 ? 0.9f : 1.1f);
            if (event.type != SDL_KEYDOWN) return;
            switch (event.key.keysym.sym) {
            case SDLK_ESCAPE: open = false; break;
            case SDLK_SPACE: Time::scale = Time::scale > 0 ? 0.0f : 1.0f; break;
            case SDLK_n:
                if (clips.empty()) break;
                playing = (playing + 1) % clips.size();
                for (const Ref<ClipPlayer>& player : players)
                    if (auto clip = player->Find(clips[playing]->name)) player->Play(clip, 0.2f);
                std::printf("%s\n", clips[playing]->name.c_str());
                break;
            case SDLK_l: std::printf("%s\n", stage.NextTimeOfDay().c_str()); break;
            case SDLK_p: {
                std::string file = "view" + std::to_string(++pictures) + ".png";
                if (display.SavePicture(file)) std::printf("%s\n", file.c_str());
                break;
            }
            default: break;
            }
        });
        Uint64 now = SDL_GetPerformanceCounter();
        double seconds = static_cast<double>(now - last) / static_cast<double>(SDL_GetPerformanceFrequency());
        last = now;
        const Uint8* keys = SDL_GetKeyboardState(nullptr);
        Vector3 way(keys[SDL_SCANCODE_D] - keys[SDL_SCANCODE_A], keys[SDL_SCANCODE_E] - keys[SDL_SCANCODE_Q],
                    keys[SDL_SCANCODE_W] - keys[SDL_SCANCODE_S]);
        if (way != Vector3(0)) stage.Walk(way * static_cast<float>(seconds) * 5.0f);
        runtime.Step(seconds);
    }
    return 0;
}
