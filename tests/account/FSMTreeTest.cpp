#include "game/account/signin/FSMTree.h"

#include <string>

#include <gtest/gtest.h>

using namespace game;

namespace {

std::string steps;

class TestNode : public FSMTreeNode {
  public:
    TestNode(std::string name, bool isSuccessful) : name_(std::move(name)), isSuccessful_(isSuccessful) {}

  private:
    void Run() override {
        steps += name_ + " ";
        isSuccessful_ ? OnNodeSuccess() : OnNodeFail();
        isSuccessful_ ? OnNodeFail() : OnNodeSuccess(); // a second answer, which must be ignored
    }
    std::string name_;
    bool isSuccessful_;
};

TEST(FSMTree, EachStepHasOneResultAndTheEndIsAlwaysReported) {
    for (auto [hasSession, hasPhoneAccount, expected] : {std::tuple(true, true, "session in! archive end"),
                                                         {false, true, "session phone archive end"},
                                                         {false, false, "session phone out! tourist end"}}) {
        steps.clear();
        auto archive = std::make_shared<TestNode>("archive", false);
        auto tree = std::make_shared<FSMTree>(std::make_shared<TestNode>("session", hasSession));
        tree->head->AddYesNode(archive);
        auto phoneNode = tree->head->AddNoNode(std::make_shared<TestNode>("phone", hasPhoneAccount));
        phoneNode->AddYesNode(archive);
        phoneNode->AddNoNode(std::make_shared<TestNode>("tourist", true));
        tree->head->AddYesAction([] { steps += "in"; });
        tree->head->AddYesAction([] { steps += "! "; });
        phoneNode->AddNoAction([] { steps += "out! "; });
        tree->onRunComplete = [] { steps += "end"; };
        tree->Run();
        EXPECT_EQ(steps, expected);
    }
}

} // namespace
