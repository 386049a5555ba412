// Tests the positions of rectangles: anchored to corners, stretched, with new anchors or parents, and moved
// through their transform.
#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/ui/RectTransform.h"

using namespace engine;

namespace {

class RectTest : public testing::Test {
  protected:
    Ref<RectTransform> Node(const char* name, Ref<RectTransform> parent) {
        return Create(name, parent ? parent->object : nullptr)->Add<RectTransform>();
    }
    Runtime runtime;
};

TEST_F(RectTest, FollowsItsAnchorsAtOnce) {
    auto root = Node("Root", nullptr);
    root->SetSizeDelta({2160, 1080});
    auto corner = Node("Corner", root);
    corner->SetAnchors({1, 0}, {1, 0});
    corner->SetPivot({1, 0});
    corner->SetSizeDelta({200, 100});
    corner->SetAnchoredPosition({-60, 40});
    auto panel = Node("Wide", root);
    panel->Stretch(10, 20, 30, 40);
    auto inner = Node("Inner", panel);
    inner->SetAnchors({0, 1}, {0.5f, 1});
    inner->SetSizeDelta({0, 50});

    EXPECT_EQ(Vector2(corner->transform->Position()), Vector2(1020, -500));
    EXPECT_EQ(panel->Size(), Vector2(2120, 1020));
    EXPECT_EQ(Vector2(panel->transform->Position()), Vector2(-10, 10));
    EXPECT_EQ(inner->Size(), Vector2(1060, 50));

    root->SetSizeDelta({2400, 1080});
    EXPECT_EQ(Vector2(corner->transform->Position()), Vector2(1140, -500));
    EXPECT_EQ(inner->Size(), Vector2(1180, 50));

    // New anchors keep position and size delta, so the rectangle moves.
    corner->SetAnchors({0, 0}, {0, 0});
    EXPECT_EQ(corner->AnchoredPosition(), Vector2(-60, 40));
    EXPECT_EQ(Vector2(corner->transform->Position()), Vector2(-1260, -500));
}

TEST_F(RectTest, WritingThePlacementMovesTheAnchoredPosition) {
    auto root = Node("Root", nullptr);
    root->SetSizeDelta({1000, 500});
    auto node = Node("Node", root);
    node->SetAnchors({1, 1}, {1, 1});
    node->transform->SetPosition({0, 0, 3});
    EXPECT_EQ(node->AnchoredPosition(), Vector2(-500, -250));
    EXPECT_EQ(node->Z(), 3);

    // A new parent doesn't change the position in the world.
    auto newParent = Node("Other", root);
    newParent->SetSizeDelta({100, 100});
    newParent->SetAnchoredPosition({200, 0});
    node->object->SetParent(newParent->object);
    EXPECT_EQ(Vector2(node->transform->Position()), Vector2(0, 0));
    EXPECT_EQ(node->AnchoredPosition(), Vector2(-250, -50));
    node->object->SetParent(root->object, false);
    EXPECT_EQ(Vector2(node->transform->Position()), Vector2(250, 200));
}

class ReadsChildPosition : public Component {
  public:
    Vector2 childPosition{0};
    void OnCreated() override { childPosition = Vector2(object->Child(0)->transform->Position()); }
};

TEST_F(RectTest, CopiesHaveTheirPositionBeforeTheirFirstCallback) {
    auto original = World::Current().CreateOriginal("Window");
    auto rect = original->Add<RectTransform>();
    rect->SetSizeDelta({400, 200});
    original->Add<ReadsChildPosition>();
    auto child = World::Current().CreateOriginal("Child", original)->Add<RectTransform>();
    child->SetAnchors({1, 1}, {1, 1});
    child->SetAnchoredPosition({-10, -10});

    auto copy = Instantiate(original);
    EXPECT_EQ(copy->Get<ReadsChildPosition>()->childPosition, Vector2(190, 90));
}

} // namespace
