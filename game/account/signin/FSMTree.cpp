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
struct RunningTrees {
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
    Finish("-success", yesCallback, yesTreeNode);
}
void FSMTreeNode::OnNodeFail() {
    Finish("-fail", noCallback, noTreeNode);
}

static std::string NodeName(const FSMTreeNode& node) {
    return ReadableName(typeid(node).name());
}

void FSMTreeNode::Finish(const char* logSuffix, const Actions& actions, const Node& nextNode) {
    if (!tree) return; // this node has already reported its result
    std::shared_ptr<FSMTree> runningTree = std::exchange(tree, nullptr)->shared_from_this();
    GameDebug::Log(NodeName(*this) + logSuffix);
    for (const auto& action : actions) action();
    runningTree->RunNode(nextNode);
}

FSMTree::~FSMTree() {
    if (runningNode_) runningNode_->tree = nullptr;
}

void FSMTree::Run() {
    if (Runtime::Exists()) Runtime::Current().Part<RunningTrees>().trees.insert(shared_from_this());
    RunNode(head);
}

void FSMTree::RunNode(const FSMTreeNode::Node& node) {
    runningNode_ = node;
    if (node) {
        node->tree = this;
        GameDebug::Log("TreeNodeRun:" + NodeName(*node));
        node->Run();
        return;
    }
    std::shared_ptr<FSMTree> self = shared_from_this();
    if (Runtime::Exists()) Runtime::Current().Part<RunningTrees>().trees.erase(self);
    if (onRunComplete) onRunComplete();
}

} // namespace game
