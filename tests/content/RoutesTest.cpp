// A land and its routes are made by two different scripts, so a change of one can break the other.
#include <algorithm>
#include <filesystem>
#include <map>

#include <gtest/gtest.h>

#include "engine/animation/Timeline.h"
#include "engine/assets/Assets.h"
#include "engine/base/Files.h"
#include "engine/frame/Runtime.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Json.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/render/models/Model.h"
#include "game/battle/RecordedPlays.h"
#include "game/data/levels/LevelInfo.h"
#include "tools/src/authoring/AnimalRows.h"
#include "tools/src/authoring/AuthoredTables.h"

using namespace engine;

namespace {

// All lands that have routes.
std::vector<std::string> Lands() {
    std::vector<std::string> lands;
    for (const auto& scene : std::filesystem::directory_iterator("content/package/Scene"))
        if (std::filesystem::exists(scene.path() / "Routes")) lands.push_back(scene.path().filename());
    std::ranges::sort(lands);
    return lands;
}

// Birds fly, swim and sit on trees, so their routes needn't touch the ground.
bool IsBird(const std::string& routeName) {
    static std::vector<game::TableFault> faults; // tools/pack reports them
    static const game::AuthoredTables tables({"content"}, faults);
    static std::map<int, bool> isBirdByPrey; // each model is read once
    for (const game::HuntingPrey& prey : tables.Of<game::HuntingPrey>()) {
        if (!routeName.starts_with(std::to_string(prey.ID))) continue;
        const auto [entry, isNew] = isBirdByPrey.try_emplace(prey.ID);
        if (isNew) entry->second = !game::AnimalModel::Of("content", prey).canTrot;
        return entry->second;
    }
    return false;
}

// Whether the animal stands, sits or lies at that time. Animals may walk behind cover, but not rest there.
bool IsStanding(const Timeline& route, float time) {
    std::string state;
    for (const TimelineSignal& signal : route.signals)
        if (signal.time <= time) state = signal.text.substr(signal.text.rfind('|') + 1);
    return state != "Walk" && state != "Trot" && state != "Run";
}

Timeline ReadRoute(const std::filesystem::path& file) {
    Timeline route;
    EXPECT_TRUE(FromJson(ReadFile(file).value_or(""), route, false).empty()) << file;
    return route;
}

std::map<std::string, Timeline> AllRoutes() {
    std::map<std::string, Timeline> routes;
    for (const std::string& land : Lands())
        for (const auto& file :
             std::filesystem::directory_iterator("content/package/Scene/" + land + "/Routes"))
            routes[file.path().stem()] = ReadRoute(file.path());
    return routes;
}

// Whether `walker` passes through the body of `deadAnimal`, if that was shot while it rested.
bool WalksThrough(const Timeline& deadAnimal, const Timeline& walker) {
    constexpr float kTurnSeconds = 45, kBodyWidth = 0.7f;
    for (float deathTime = 0; deathTime < kTurnSeconds; deathTime += 0.5f) {
        if (!IsStanding(deadAnimal, deathTime)) continue;
        for (float time = deathTime; time < kTurnSeconds; time += 0.25f)
            if (glm::distance(PlaceAt(deadAnimal.paths.at(0), deathTime), PlaceAt(walker.paths.at(0), time)) <
                kBodyWidth)
                return true;
    }
    return false;
}

class RoutesTest : public testing::TestWithParam<std::string> {};

TEST_P(RoutesTest, AnimalsWalkOnTheGroundInSightOfTheStand) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package")) << "run tools/pack first"; // routes refer to its sounds
    auto model = Model::ReadFile("content/package/Models/" + GetParam() + ".glb");
    Ref<SceneObject> land = Instantiate(model->Original());
    for (const Ref<MeshRenderer>& renderer : land->AllBelow<MeshRenderer>())
        if (const std::string& name = renderer->object->name;
            name.starts_with("ground_") || name == "water" || name == "solid")
            renderer->object->Add<MeshCollider>()->SetMesh(renderer->mesh);

    const Vector3 hunterEyes{0, 1.7f, 0};
    int routeCount = 0;
    for (const auto& file :
         std::filesystem::directory_iterator("content/package/Scene/" + GetParam() + "/Routes")) {
        SCOPED_TRACE(file.path().filename());
        const Timeline route = ReadRoute(file.path());
        ASSERT_FALSE(route.signals.empty());
        EXPECT_EQ(route.signals.front().time, 0);
        const bool isBird = IsBird(file.path().filename());
        int hiddenSeconds = 0;
        for (float time = 0; time <= route.Length(); time += 1) {
            Vector3 position = PlaceAt(route.paths.at(0), time);
            EXPECT_LT(glm::length(position), 300) << time;
            auto groundHit = Physics::Ray(position + kUp * 1.5f, -kUp);
            ASSERT_TRUE(groundHit) << time;
            if (groundHit->collider->object->name == "water" && position.y < groundHit->point.y) {
                EXPECT_GT(position.y, groundHit->point.y - 0.9f) << time; // wades or swims
                position.y = groundHit->point.y;
            } else if (!isBird) {
                EXPECT_NEAR(groundHit->point.y, position.y, 0.15f) << time;
            }
            auto obstacle = Physics::Line(hunterEyes, position + kUp * 0.6f);
            if (!obstacle) continue;
            ++hiddenSeconds;
            EXPECT_FALSE(IsStanding(route, time))
                << time << " s: behind " << obstacle->collider->object->name;
        }
        EXPECT_LE(hiddenSeconds, 6);
        ++routeCount;
    }
    EXPECT_GT(routeCount, 0);
}

TEST_P(RoutesTest, AnimalsSlowDownBeforeTheyStop) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package"));
    constexpr float kInterval = 0.1f;
    for (const auto& file :
         std::filesystem::directory_iterator("content/package/Scene/" + GetParam() + "/Routes")) {
        const Timeline route = ReadRoute(file.path());
        float previousDistance = -1; // metres in the previous interval
        for (float time = 0; time + kInterval <= route.Length(); time += kInterval) {
            const float distance =
                glm::distance(PlaceAt(route.paths.at(0), time), PlaceAt(route.paths.at(0), time + kInterval));
            if (previousDistance >= 0)
                EXPECT_NEAR(distance, previousDistance, 0.45f)
                    << file.path().filename() << " at " << time << " s";
            previousDistance = distance;
        }
    }
}

// With every combination of routes that a match can choose.
TEST(RoundsTest, AnimalsDontWalkThroughEachOther) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package"));
    const std::map<std::string, Timeline> routes = AllRoutes();

    int pairCount = 0;
    for (const auto& file : std::filesystem::directory_iterator("build/package/Hunt/leveldata")) {
        std::string error;
        auto level = game::LevelInfo::Read(ReadFile(file.path()).value_or(""), error);
        ASSERT_TRUE(level) << error;
        for (const game::NodeInfo& node : level->nodeInfos)
            for (const auto& animal : node.aiInfo.aiItems)
                for (const auto& otherAnimal : node.aiInfo.aiItems)
                    for (const std::string& pathName : animal.PathName)
                        for (const std::string& otherPathName : otherAnimal.PathName) {
                            if (animal.UID >= otherAnimal.UID) continue;
                            const Timeline &route = routes.at(pathName),
                                           &otherRoute = routes.at(otherPathName);
                            for (float time = 0; time < std::min(route.Length(), otherRoute.Length());
                                 time += 0.5f)
                                ASSERT_GT(glm::distance(PlaceAt(route.paths.at(0), time),
                                                        PlaceAt(otherRoute.paths.at(0), time)),
                                          2)
                                    << file.path().stem() << ": " << pathName << " and " << otherPathName
                                    << " at " << time << " s";
                            EXPECT_FALSE(WalksThrough(route, otherRoute) || WalksThrough(otherRoute, route))
                                << file.path().stem() << ": " << pathName << " and " << otherPathName;
                            ++pairCount;
                        }
    }
    EXPECT_GT(pairCount, 0);
}

// The rival replays shots with their recorded results, so the animals must still be where they were then.
TEST(PlaysTest, RecordedShotsHitAnimalsWhereTheyAreNow) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package"));
    const std::map<std::string, Timeline> routes = AllRoutes();
    for (const auto& file : std::filesystem::directory_iterator("content/plays")) {
        std::vector<game::BattleRecoderInfo> turns;
        ASSERT_TRUE(FromJson(ReadFile(file.path()).value_or(""), turns, false).empty()) << file.path();
        float maxDistance = 0; // metres
        for (const game::BattleRecoderInfo& turn : turns)
            for (const game::BRShootInfo& shot : turn.ShootInfos) {
                if (!shot.IsShoot) continue;
                const auto route = routes.find(shot.PathName);
                ASSERT_NE(route, routes.end()) << file.path() << ": " << shot.PathName;
                auto distanceTo = [&](double time, Vector3 recordedPosition) {
                    return glm::distance(PlaceAt(route->second.paths.at(0), static_cast<float>(time)),
                                         recordedPosition);
                };
                maxDistance = std::max(maxDistance, distanceTo(shot.AnimTimeFire, shot.AiPointFire));
                if (shot.AiPointHit != Vector3(0)) // zero after a miss
                    maxDistance = std::max(maxDistance, distanceTo(shot.AnimTimeHit, shot.AiPointHit));
            }
        EXPECT_LT(maxDistance, 0.1f) << "tools/plays --mission " << file.path().stem().string();
    }
}

INSTANTIATE_TEST_SUITE_P(Grounds, RoutesTest, testing::ValuesIn(Lands()));

} // namespace
