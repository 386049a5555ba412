#include "game/account/signin/FSMTree.h"

#include <utility>

namespace game {

FSMTreeNode::Node FSMTreeNode::AddYesNode(Node node) {
    return yesTreeNode = std::move(node);
}
FSMTreeNode::Node FSMTreeNode::AddNoNode(Node node) {
    return noTreeNode = std::move(node);
}

void FSMTreeNode::OnNodeSuccess() {
    Report(yesCallback, yesTreeNode);
}
void FSMTreeNode::OnNodeFail() {
    Report(noCallback, noTreeNode);
}

void FSMTreeNode::Report(const std::function<void()>& callback, const Node& next) {
    std::shared_ptr<FSMTree> running = std::exchange(tree, nullptr);
    if (!running) return; // it has reported before
    if (callback) callback();
    running->Run(next);
}

void FSMTree::Run() {
    Run(head);
}

void FSMTree::Run(const FSMTreeNode::Node& node) {
    if (node) {
        node->tree = shared_from_this();
        node->Run();
    } else if (onRunComplete) {
        onRunComplete();
    }
}

} // namespace game
