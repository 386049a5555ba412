// The ground and its routes are made by two scripts: what the one changes may spoil the other.
#include <filesystem>
#include <fstream>
#include <sstream>

#include <gtest/gtest.h>

#include "engine/animation/Timeline.h"
#include "engine/frame/Runtime.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Json.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"

using namespace engine;

TEST(RoutesTest, AnimalsWalkOnTheGroundInSightOfTheStand) {
    Runtime runtime;
    auto model = Model::ReadFile("content/package/Models/Hunt.glb");
    Ref<SceneObject> land = Instantiate(model->Original());
    for (const Ref<MeshRenderer>& shape : land->AllBelow<MeshRenderer>())
        if (const std::string& name = shape->object->name;
            name.starts_with("ground_") || name == "water" || name == "solid")
            shape->object->Add<MeshCollider>()->SetMesh(shape->mesh);

    const Vector3 eye{0, 1.7f, 0};
    int routes = 0;
    for (const auto& file : std::filesystem::directory_iterator("content/package/Scene/Hunt/Routes")) {
        SCOPED_TRACE(file.path().filename());
        std::stringstream text;
        text << std::ifstream(file.path()).rdbuf();
        Timeline route;
        ASSERT_TRUE(FromJson(text.str(), route, false).empty());
        ASSERT_FALSE(route.signals.empty());
        EXPECT_EQ(route.signals.front().time, 0);
        for (float time = 0; time <= route.Length(); time += 1) {
            Vector3 place = PlaceAt(route.paths.at(0), time);
            EXPECT_LT(glm::length(place), 300) << time;
            auto below = Physics::Ray(place + kUp * 1.5f, -kUp);
            ASSERT_TRUE(below) << time;
            EXPECT_NEAR(below->point.y, place.y, 0.15f) << time;
            auto between = Physics::Line(eye, place + kUp * 0.6f);
            EXPECT_FALSE(between) << time << " s: behind " << (between ? between->collider->object->name : "");
        }
        ++routes;
    }
    EXPECT_EQ(routes, 12);
}
