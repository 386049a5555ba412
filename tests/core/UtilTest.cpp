// Tests placing and pooling scene objects, and showing pictures on them.
#include "game/core/Util.h"

#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/ui/Image.h"
#include "game/presentation/effects/ObjectPool.h"
#include "game/spare/core/GameUtil.h"
#include "tests/assets/Packed.h"

using namespace game;

namespace {

struct UtilTest : testing::Test {
    Runtime runtime;
    Ref<SceneObject> parent = Create("parent"), child = Create("child");

    UtilTest() {
        parent->transform->SetPosition(Vector3(10, 0, 0));
        parent->transform->SetLocalScale(Vector3(2));
        child->transform->SetPosition(Vector3(5));
    }
};

TEST_F(UtilTest, SetParentZeroMovesToTheOriginOfTheParentOrTheWorld) {
    Util::SetParentZero(child, parent);
    EXPECT_EQ(child->transform->Position(), Vector3(10, 0, 0));
    EXPECT_EQ(child->transform->LocalScale(), Vector3(0.5f)); // looks as large as before
    EXPECT_EQ(Util::GetPathInScene(child), "parent/child");
    GameUtil::SetParentZero(child, parent);
    EXPECT_EQ(child->transform->Position(), Vector3(0));
    EXPECT_EQ(child->transform->LocalScale(), Vector3(1));
}

TEST_F(UtilTest, LayersReachHiddenChildrenOnlyWhenAskedFor) {
    child->SetParent(parent);
    child->SetActive(false);
    Util::SetLayerForChildren(parent, 9);
    EXPECT_EQ(parent->layer, 9);
    EXPECT_NE(child->layer, 9);
    Util::SetLayer(parent, 9, true);
    EXPECT_EQ(child->layer, 9);
}

TEST_F(UtilTest, APoolReusesReturnedObjects) {
    ObjectPool<Transform> pool{Ref<Transform>(child->transform)};
    Ref<Transform> firstObject = pool.GetObject(parent), secondObject = pool.GetObject(parent);
    EXPECT_NE(firstObject, secondObject);
    EXPECT_EQ(firstObject->Position(), Vector3(10, 0, 0));
    firstObject->SetPosition(Vector3(3));
    pool.ReturnObject(firstObject);
    pool.ReturnObject(firstObject); // must be ignored: it was already returned
    EXPECT_EQ(pool.GetObject(parent), firstObject);
    EXPECT_EQ(firstObject->Position(), Vector3(10, 0, 0));
    EXPECT_NE(pool.GetObject(parent), firstObject);
    pool.ReturnObject(firstObject);
    DestroyNow(firstObject->object);
    EXPECT_TRUE(pool.GetObject(parent)); // creates a new one, because the old one was destroyed
}

TEST(LoadSprite, TheImageShowsTheSpriteOnceItIsLoaded) {
    Packed package({{"Assets/HotRes/UI/ChestIcon/gold.png", Picture(3, 2, {1, 1, 0, 1}).Png()}});
    Ref<Image> icon = Create("icon")->Add<Image>(), closedIcon = Create("gone")->Add<Image>();
    Util::LoadSprite(icon, "UI/ChestIcon/gold");
    Util::LoadSprite(closedIcon, "UI/ChestIcon/gold");
    DestroyNow(closedIcon->object); // its window was closed meanwhile
    ASSERT_TRUE(package.Frames([&] { return icon->sprite != nullptr; }));
    EXPECT_EQ(icon->sprite->width, 3);
}

} // namespace
