// tools/kills: draws the kill replays of any animals and body parts, as one sheet of pictures.
#include <cmath>
#include <cstdio>

#include <CLI/CLI.hpp>

#include "engine/animation/ClipPlayer.h"
#include "engine/assets/Template.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/physics/Physics.h"
#include "engine/render/Display.h"
#include "engine/scene/Layers.h"
#include "engine/services/Application.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/FormatText.h"
#include "game/gun/HuntBullet.h"
#include "game/gun/hit/HitResolution.h"
#include "game/gun/show/HuntGameShow3D.h"
#include "game/gun/show/HuntHitShow3D.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntAnimalPart.h"

using namespace game;

namespace {

struct Options {
    std::vector<std::string> animals{"Wolf"}, parts{"Heart"};
    std::string clip = "Walk", sheetFile = "kills.png", camera = "Beside";
    float hunterYaw = 80, hunterPitch = 2, clipTime = 0.3f, pictureInterval = 0.5f, replaySeconds = 8,
          pictureSize = 256;
};

Ref<SceneObject> CreateFromTemplate(const std::string& location, Ref<SceneObject> parent = nullptr) {
    auto tree = Assets::Load<ObjectTree>("Assets/HotRes/" + location);
    if (!tree) throw AssetError("there is no " + location);
    return Instantiate(tree->Original(), parent);
}

Ref<HuntAnimalPart> PartOf(const SceneObject& animal, E_BodyPort partType) {
    for (const Ref<HuntAnimalPart>& part : animal.AllBelow<HuntAnimalPart>())
        if (part->PartType == partType) return part;
    throw AssetError(animal.name + " has no " + ToText(partType));
}

// Returns a shot from 60 metres that counts as a hit of that part, as close to its middle as possible.
// Nullopt if there is none.
std::optional<HuntShootMath> FindShot(SceneObject& animal, E_BodyPort partType, const Options& options) {
    constexpr float kPenetration = 1; // metres, as with the free bullets
    constexpr int kMaxTries = 1600;   // up to 40 cm from the middle
    const float yaw = glm::radians(options.hunterYaw), pitch = glm::radians(options.hunterPitch);
    const Vector3 direction =
        -Vector3(std::sin(yaw) * std::cos(pitch), std::sin(pitch), std::cos(yaw) * std::cos(pitch));
    Vector3 target = PartOf(animal, partType)->transform->Position();
    if (partType == E_BodyPort::Body) { // aims between lungs and tail, where no organ is
        const Ref<HuntAnimalPart> lung = PartOf(animal, E_BodyPort::Lung);
        target = lung->transform->Position() -
                 animal.transform->Forward() * glm::length(lung->Render->WorldBounds().Size()) * 0.7f;
    }
    for (int i = 0; i < kMaxTries; ++i) {
        const Vector3 firePoint = target + OffsetNearLine(direction, i) - direction * 60.0f;
        const std::optional<RayHit> firstHit = Physics::Ray(firePoint, direction, 70, Layers::Mask({"NPC"}));
        if (!firstHit) continue;
        const ScoredHit scoredHit = Penetrate(*firstHit, direction, kPenetration);
        if (scoredHit.part && scoredHit.part->PartType == partType)
            return HuntShootMath{.FirePoint = firePoint,
                                 .HitPoint = scoredHit.hit->point,
                                 .FirDir = direction,
                                 .HitPart = scoredHit.part,
                                 .AiPoint = animal.transform->Position()};
    }
    return {};
}

void PastePicture(const Picture& source, Picture& sheet, int left, int bottom, int size) {
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const uint8_t* pixel = source.At(x * source.width / size, y * source.height / size);
            std::copy(pixel, pixel + 3, sheet.At(left + x, bottom + y));
            sheet.At(left + x, bottom + y)[3] = 255;
        }
}

void DrawSheet(const Options& options) {
    auto scene = Assets::Load<ObjectTree>("Assets/HotRes/Scene/Hunt/Hunt");
    if (!scene || !scene->Original()->Child("HuntHitShow3D"))
        throw AssetError("the scene Hunt has no stage for kills");
    auto killReplay = Instantiate(scene->Original()->Child("HuntHitShow3D"))->Get<HuntGameShow3D>();
    Instantiate(scene->Original()->Child("BattleController")); // has the blood effects
    BattleController::Instance().CurrentController = &Hunt();
    Hunt().Append(std::make_unique<BattleEffectCtrl>());
    Ref<HuntBullet> bullet = CreateFromTemplate("Hunt/HuntBullet")->Get<HuntBullet>();
    bullet->object->SetActive(false);

    const int columnCount = static_cast<int>(options.replaySeconds / options.pictureInterval),
              pictureSize = static_cast<int>(options.pictureSize);
    const int rowCount = static_cast<int>(options.animals.size() * options.parts.size());
    Picture sheet(columnCount * pictureSize, rowCount * pictureSize, {0, 0, 0, 1});
    int sheetRow = rowCount;
    for (const std::string& animalName : options.animals)
        for (const std::string& partName : options.parts) {
            long long partType = 0;
            if (!DescribeEnum(E_BodyPort()).Find(partName, partType))
                throw AssetError("no part is called " + partName);
            Ref<SceneObject> animal = CreateFromTemplate("Animal/" + animalName);
            auto animalView = animal->Get<HuntAITransform>();
            if (animalView->Anim)
                animalView->Anim->Play(options.clip)->time = options.clipTime, animalView->Anim->Apply(),
                animalView->Anim->SetEnabled(false);
            for (const Ref<HuntAnimalPart>& each : animal->AllBelow<HuntAnimalPart>())
                each->BackMeshCollider();
            --sheetRow;
            const auto shot = FindShot(*animal, static_cast<E_BodyPort>(partType), options);
            if (!shot) {
                std::fprintf(stderr, "%s: no shot from there counts as a hit of its %s\n", animalName.c_str(),
                             partName.c_str());
                DestroyNow(animal);
                continue;
            }
            auto replayTexture = killReplay->InitShow(animalName, *shot, animal, bullet);
            long long cameraType = 0;
            if (!DescribeEnum(KillCamera()).Find(options.camera, cameraType))
                throw AssetError("no camera is called " + options.camera);
            killReplay->ReplayOf(animalName)->view = static_cast<KillCamera>(cameraType);
            killReplay->Show();
            for (int i = 0; i < columnCount; ++i) {
                Runtime::Current().Run(options.pictureInterval);
                PastePicture(replayTexture->Read(), sheet, i * pictureSize, sheetRow * pictureSize,
                             pictureSize);
            }
            killReplay->HitHit3D();
            Runtime::Current().Step();
        }
    if (!sheet.Save(options.sheetFile)) throw std::runtime_error("nothing was drawn");
}

} // namespace

int main(int count, char** arguments) {
    Options options;
    CLI::App app{"Draws kill replays into one picture: a row for each animal and body part, with small "
                 "pictures from the beginning to the end",
                 "tools/kills"};
    app.add_option("animals", options.animals, "Names of files in content/package/Animal/, such as Wolf Deer")
        ->capture_default_str();
    app.add_option("--part", options.parts, "Body parts that are hit: Head, Brain, Heart, Lung, Body")
        ->capture_default_str();
    app.add_option("--from", options.hunterYaw,
                   "Where the hunter stands, in degrees: 0 = in front of the animal, 90 = on its right")
        ->capture_default_str();
    app.add_option("--down", options.hunterPitch, "How steeply the hunter shoots downwards, in degrees")
        ->capture_default_str();
    app.add_option("--clip", options.clip, "Animation clip that the animal plays when it is hit")
        ->capture_default_str();
    app.add_option("--at", options.clipTime, "Second of that clip at which the animal is hit")
        ->capture_default_str();
    app.add_option("--camera", options.camera,
                   "Camera ride: Beside, Flight (behind the bullet) or Orbit (around the wound)")
        ->capture_default_str();
    app.add_option("--every", options.pictureInterval, "Seconds between two pictures")
        ->check(CLI::Range(0.01, 100.))
        ->capture_default_str();
    app.add_option("--seconds", options.replaySeconds, "Length of each replay")
        ->check(CLI::Range(0.01, 100.))
        ->capture_default_str();
    app.add_option("--size", options.pictureSize, "Width and height of each small picture, in pixels")
        ->check(CLI::Range(16, 512))
        ->capture_default_str();
    app.add_option("--shot", options.sheetFile, "File to write")->capture_default_str();
    CLI11_PARSE(app, count, arguments);
    Application::EnterProjectRoot({&options.sheetFile});

    Runtime runtime;
    try {
        Display::Open({.width = 64, .height = 64, .offscreen = true});
        if (!Assets::OpenAll("build/package")) throw AssetError("no package: run tools/pack first");
        DrawSheet(options);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        return 1;
    }
    return 0;
}
