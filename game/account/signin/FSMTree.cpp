#include "game/account/signin/FSMTree.h"

#include <set>
#include <utility>

#include "engine/frame/Runtime.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"
#include "game/core/GameDebug.h"

namespace game {

namespace {
// Keeps the running trees alive. A step may wait for an answer that never comes; its tree is then destroyed
// with the game.
struct Running {
    std::set<std::shared_ptr<FSMTree>> trees;
};
} // namespace

FSMTreeNode::Node FSMTreeNode::AddYesNode(Node node) {
    return yesTreeNode = std::move(node);
}
FSMTreeNode::Node FSMTreeNode::AddNoNode(Node node) {
    return noTreeNode = std::move(node);
}

void FSMTreeNode::OnNodeSuccess() {
    Report("-success", yesCallback, yesTreeNode);
}
void FSMTreeNode::OnNodeFail() {
    Report("-fail", noCallback, noTreeNode);
}

static std::string NameOf(const FSMTreeNode& node) {
    return ReadableName(typeid(node).name());
}

void FSMTreeNode::Report(const char* how, const Actions& actions, const Node& next) {
    if (!tree) return; // this node has already reported its result
    std::shared_ptr<FSMTree> running = std::exchange(tree, nullptr)->shared_from_this();
    GameDebug::Log(NameOf(*this) + how);
    for (const auto& action : actions) action();
    running->Run(next);
}

FSMTree::~FSMTree() {
    if (running_) running_->tree = nullptr;
}

void FSMTree::Run() {
    if (Runtime::Exists()) Runtime::Current().Part<Running>().trees.insert(shared_from_this());
    Run(head);
}

void FSMTree::Run(const FSMTreeNode::Node& node) {
    running_ = node;
    if (node) {
        node->tree = this;
        GameDebug::Log("TreeNodeRun:" + NameOf(*node));
        node->Run();
        return;
    }
    std::shared_ptr<FSMTree> self = shared_from_this();
    if (Runtime::Exists()) Runtime::Current().Part<Running>().trees.erase(self);
    if (onRunComplete) onRunComplete();
}

} // namespace game
