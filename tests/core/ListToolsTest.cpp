#include "game/spare/core/ListTools.h"

#include <gtest/gtest.h>

#include "engine/ui/layout/SizeFitter.h"
#include "game/spare/core/ListPool.h"
#include "game/spare/core/Net.h"
#include "game/spare/core/QELMConfig.h"
#include "game/spare/core/Tree.h"

using namespace game;

namespace {

using Letters = std::vector<char>;
const Letters kLetters{'a', 'b', 'c'};

TEST(ListTools, NeighboursAndRotation) {
    EXPECT_EQ(ListTools::GetNext(kLetters, 'a', false), 'b');
    EXPECT_EQ(ListTools::GetNext(kLetters, 'c', true), 'a');
    EXPECT_EQ(ListTools::GetNext(kLetters, 'c', false), std::nullopt);
    EXPECT_EQ(ListTools::GetPrevious(kLetters, 'a', true), 'c');
    EXPECT_EQ(ListTools::GetPrevious(kLetters, 'x', true), std::nullopt);
    const std::pair<int, Letters> kRotations[] = {
        {1, {'c', 'a', 'b'}}, {-1, {'b', 'c', 'a'}}, {0, kLetters}, {-7, {'b', 'c', 'a'}}};
    for (const auto& [steps, expected] : kRotations)
        EXPECT_EQ(ListTools::OffectArray(kLetters, steps), expected) << steps;
}

TEST(ListTools, CompareListFindsAddedKeptAndRemovedItems) {
    const auto [addedLetters, keptLetters, removedLetters] =
        ListTools::CompareList<char>({'a', 'a', 'b', 'c'}, {'c', 'a', 'd'});
    EXPECT_EQ(addedLetters, Letters{'d'});
    EXPECT_EQ(keptLetters, (Letters{'a', 'c'}));
    EXPECT_EQ(removedLetters, (Letters{'a', 'b'}));
}

TEST(ListTools, ListsAreSortedAndFiltered) {
    EXPECT_EQ(ListTools::SortArr<int>({3, std::string("x"), -1}), (std::vector{-1, 0, 3}));
    Letters list = kLetters;
    GameUtil::RemoveItem(list, [](char each) { return each > 'a'; });
    EXPECT_EQ(list, (Letters{'a', 'c'}));
    EXPECT_EQ(GameUtil::ToQueue(list).front(), 'a');
    EXPECT_TRUE(ListTools::IsAllNull(std::vector<std::shared_ptr<int>>(2)));
    EXPECT_EQ(GameUtil::GetItem<Fit>(), (std::vector<std::string>{"Free", "Minimum", "Preferred"}));
}

TEST(ListTools, TheLastOfSeveralIsNeverDrawn) {
    for (int i = 0; i < 50; ++i) {
        EXPECT_EQ(ListTools::Random(std::list{'a', 'b'}), 'a');
        EXPECT_EQ(ListTools::Random(kLetters, [](char each) { return each > 'a'; }), 'b');
    }
    EXPECT_EQ(ListTools::Random(std::list{'a'}), 'a');
    EXPECT_EQ(ListTools::Random(kLetters, [](char each) { return each > 'x'; }), std::nullopt);
}

TEST(ListPool, AReusedListKeepsOnlyItsCapacity) {
    std::vector<int> list(100, 7);
    const int* oldBuffer = list.data();
    ListPool<int>::Release(std::move(list));
    std::vector<int> reusedList = ListPool<int>::Get();
    EXPECT_EQ(reusedList.data(), oldBuffer);
    EXPECT_TRUE(reusedList.empty());
    EXPECT_TRUE(ListPool<int>::Get().empty());
}

TEST(Nodes, KnowTheirNeighbours) {
    Net<int> firstNode("here"), secondNode("there");
    firstNode.AddNextNode(secondNode);
    firstNode.AddNextNode(secondNode);
    EXPECT_EQ(firstNode.nextNodes.size(), 1u);
    EXPECT_TRUE(secondNode.previousNodes.empty());

    Tree<int> root;
    auto branch = std::make_shared<Tree<int>>(), leaf = std::make_shared<Tree<int>>();
    root.Add("branch", branch);
    branch->Add("leaf", leaf);
    EXPECT_EQ(leaf->root(), &root);
    EXPECT_THROW(root.Add("branch", leaf), std::invalid_argument);
    EXPECT_EQ(root["twig"], nullptr);
    EXPECT_FALSE(root.Remove("twig"));
    EXPECT_EQ(root.Keys(), std::vector<std::string>{"branch"});
    EXPECT_TRUE(root.Remove("branch"));
    EXPECT_EQ(leaf->root(), branch.get());
    root.Add("branch", branch);
    root.Set("branch", leaf);
    EXPECT_EQ(branch->parent(), nullptr) << "the leaf replaced it";

    QELMConfig bosses;
    bosses.Info = {{.Bossname = "Old Grey", .ID = "7"}, {.Bossname = "Another", .ID = "7"}};
    EXPECT_EQ(bosses.FindConfig("7")->Bossname, "Old Grey");
    EXPECT_EQ(bosses.FindConfig("8"), nullptr);
}

} // namespace
