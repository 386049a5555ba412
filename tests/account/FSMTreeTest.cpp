#include "game/account/signin/FSMTree.h"

#include <string>

#include <gtest/gtest.h>

using namespace game;

namespace {

std::string way;

class Ask : public FSMTreeNode {
  public:
    Ask(std::string name, bool succeeds) : name_(std::move(name)), succeeds_(succeeds) {}

  private:
    void Run() override {
        way += name_ + " ";
        succeeds_ ? OnNodeSuccess() : OnNodeFail();
        succeeds_ ? OnNodeFail() : OnNodeSuccess(); // a second answer, which must be ignored
    }
    std::string name_;
    bool succeeds_;
};

TEST(FSMTree, EachStepHasOneResultAndTheEndIsAlwaysReported) {
    for (auto [session, phone, expected] : {std::tuple(true, true, "session in! archive end"),
                                            {false, true, "session phone archive end"},
                                            {false, false, "session phone out! tourist end"}}) {
        way.clear();
        auto archive = std::make_shared<Ask>("archive", false);
        auto tree = std::make_shared<FSMTree>(std::make_shared<Ask>("session", session));
        tree->head->AddYesNode(archive);
        auto account = tree->head->AddNoNode(std::make_shared<Ask>("phone", phone));
        account->AddYesNode(archive);
        account->AddNoNode(std::make_shared<Ask>("tourist", true));
        tree->head->AddYesAction([] { way += "in"; });
        tree->head->AddYesAction([] { way += "! "; });
        account->AddNoAction([] { way += "out! "; });
        tree->onRunComplete = [] { way += "end"; };
        tree->Run();
        EXPECT_EQ(way, expected);
    }
}

} // namespace
