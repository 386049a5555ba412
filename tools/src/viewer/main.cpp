// tools/viewer: shows what somebody has made, in a window or as a picture.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>

#include <CLI/CLI.hpp>
#include <SDL.h>

#include "Stage.h"
#include "engine/assets/ObjectTree.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/render/Display.h"
#include "engine/render/Model.h"
#include "engine/render/Painter.h"

using namespace engine;

namespace {

struct Options {
    std::string location, clip, from, size = "1280x720", shot, light;
    float at = 0, fieldOfView = 0;
    int samples = 4;
};

// The value between the keys around that moment.
template <class T, class Mix>
T Between(const std::vector<float>& times, const std::vector<T>& keys, float time, Mix mix) {
    size_t next = static_cast<size_t>(std::upper_bound(times.begin(), times.end(), time) - times.begin());
    if (next == 0) return keys.front();
    if (next == times.size()) return keys.back();
    return mix(keys[next - 1], keys[next], (time - times[next - 1]) / (times[next] - times[next - 1]));
}

void Pose(const Ref<SceneObject>& shown, const AnimationClip& clip, float time) {
    if (clip.loops && clip.length > 0) time = std::fmod(time, clip.length);
    auto mix = [](Vector3 a, Vector3 b, float t) { return Lerp(a, b, t); };
    for (const AnimationClip::Channel& channel : clip.channels) {
        Ref<SceneObject> node = shown->Child(channel.node);
        if (!node) continue;
        if (!channel.positions.empty())
            node->transform->SetLocalPosition(Between(channel.positionTimes, channel.positions, time, mix));
        if (!channel.rotations.empty())
            node->transform->SetLocalRotation(Between(channel.rotationTimes, channel.rotations, time, Nlerp));
        if (!channel.scales.empty()) node->transform->SetLocalScale(Between(channel.scaleTimes, channel.scales, time, mix));
    }
}

std::shared_ptr<ObjectTree> Load(const std::string& location) {
    if (std::filesystem::exists(location) && location.ends_with(".glb")) return Model::ReadFile(location);
    std::string package = std::filesystem::exists("build/package/manifest.json") ? "build/package" : "";
    if (package.empty() || !Assets::Open(package)) throw AssetError("no such file, and no package: run tools/pack first");
    Assets::OpenBuiltIn(package + "/builtin"); // the theme's colours and the fonts, too
    auto tree = Assets::Load<ObjectTree>(location);
    if (!tree) tree = Assets::LoadBuiltIn<ObjectTree>(location);
    if (!tree) throw AssetError("nothing to show at this location");
    return tree;
}

void Tell(const Model& model) {
    size_t triangles = 0;
    for (const auto& mesh : model.Meshes()) triangles += mesh->indices.size() / 3;
    std::printf("%zu meshes, %zu triangles\n", model.Meshes().size(), triangles);
    for (const auto& clip : model.Clips())
        std::printf("clip %-16s %5.2f s%s\n", clip->name.c_str(), clip->length, clip->loops ? ", repeats" : "");
}

} // namespace

int main(int count, char** words) {
    Options options;
    CLI::App app{"Shows a model, template, scene or window.\n"
                 "In the window: drag turns, the wheel zooms, W A S D Q E walk, N takes the next clip, space stops it,\n"
                 "L changes the time of day, P saves a picture, Escape ends.", "tools/viewer"};
    app.add_option("location", options.location, "a location in the package, or the path of a .glb file")->required();
    app.add_option("--clip", options.clip, "the clip to play");
    app.add_option("--at", options.at, "the moment of the clip, in seconds");
    app.add_option("--from", options.from, "front, right, back, left, above, or degrees: 35,12");
    app.add_option("--size", options.size, "of the picture: 1280x720");
    app.add_option("--light", options.light, "of a place: morning, dusk, night");
    app.add_option("--fov", options.fieldOfView, "field of view in degrees");
    app.add_option("--shot", options.shot, "write a picture to this file instead of opening a window");
    CLI11_PARSE(app, count, words);

    Display::Options surface;
    surface.title = options.location;
    surface.offscreen = !options.shot.empty();
    if (std::sscanf(options.size.c_str(), "%dx%d", &surface.width, &surface.height) != 2 || surface.width < 1 ||
        surface.height < 1 || surface.width > 8192 || surface.height > 8192) {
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
    display.SetSamples(options.samples);

    std::shared_ptr<ObjectTree> tree;
    try {
        tree = Load(options.location);
    } catch (const AssetError& problem) {
        std::fprintf(stderr, "%s: %s\n", options.location.c_str(), problem.what());
        return 1;
    }
    auto* model = dynamic_cast<Model*>(tree.get());
    Ref<SceneObject> shown = Instantiate(tree);

    std::vector<std::shared_ptr<AnimationClip>> clips;
    if (model) clips = model->Clips();
    size_t playing = clips.size();
    for (size_t i = 0; i < clips.size(); ++i)
        if (clips[i]->name == options.clip) playing = i;
    if (!options.clip.empty() && playing == clips.size()) {
        std::fprintf(stderr, "%s has no clip %s. It has:", options.location.c_str(), options.clip.c_str());
        for (const auto& clip : clips) std::fprintf(stderr, " %s", clip->name.c_str());
        std::fprintf(stderr, "\n");
        return 1;
    }
    if (playing < clips.size()) Pose(shown, *clips[playing], options.at);

    viewer::Stage stage;
    stage.Show(shown, options.light);
    if (options.fieldOfView > 0) stage.SetFieldOfView(options.fieldOfView);
    if (!options.from.empty() && !stage.LookFrom(options.from)) {
        std::fprintf(stderr, "--from is front, right, back, left, above, or degrees like 35,12\n");
        return 2;
    }

    if (!options.shot.empty()) {
        runtime.Step();
        return display.SavePicture(options.shot) ? 0 : 1;
    }

    if (model) Tell(*model);
    bool open = true, running = true;
    float time = options.at;
    int pictures = 0;
    Uint64 last = SDL_GetPerformanceCounter();
    while (open) {
        display.TakeEvents([&](const SDL_Event& event) {
            if (event.type == SDL_QUIT) open = false;
            if (event.type == SDL_MOUSEMOTION && event.motion.state) stage.Turn({event.motion.xrel * 0.3f, event.motion.yrel * 0.3f});
            if (event.type == SDL_MOUSEWHEEL) stage.Zoom(event.wheel.y > 0 ? 0.9f : 1.1f);
            if (event.type != SDL_KEYDOWN) return;
            switch (event.key.keysym.sym) {
            case SDLK_ESCAPE: open = false; break;
            case SDLK_SPACE: running = !running; break;
            case SDLK_n:
                if (!clips.empty()) playing = playing + 1 >= clips.size() ? 0 : playing + 1;
                time = 0;
                if (playing < clips.size()) std::printf("%s\n", clips[playing]->name.c_str());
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
        if (running) time += static_cast<float>(seconds);
        if (playing < clips.size()) Pose(shown, *clips[playing], time);
        runtime.Step(seconds);
    }
    return 0;
}
