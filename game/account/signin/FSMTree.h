// Runs steps that take time and either succeed or fail. The result decides which step comes next:
//
//     auto login = std::make_shared<FSMTree>(std::make_shared<GoogleSignInNode>(true));
//     login->showTip = true;
//     login->head->AddYesNode(std::make_shared<ServerSignInNode>(LoginType::googlepc))
//                ->AddYesNode(std::make_shared<DownLoadCloudNode>());
//     login->onRunComplete = [] { … };
//     login->Run();
//
// A running tree keeps itself alive until it or the game ends. Each run needs a new tree.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace game {

class FSMTree;

class FSMTreeNode : public std::enable_shared_from_this<FSMTreeNode> {
  public:
    using Node = std::shared_ptr<FSMTreeNode>;
    virtual ~FSMTreeNode() = default;

    Node AddYesNode(Node node); // returns `node`
    Node AddNoNode(Node node);
    // Actions run before the next node, in the order in which they were added.
    void AddYesAction(std::function<void()> action) { yesCallback.push_back(std::move(action)); }
    void AddNoAction(std::function<void()> action) { noCallback.push_back(std::move(action)); }

    Node yesTreeNode, noTreeNode;

  protected:
    friend class FSMTree;
    // Does the step and calls `OnNodeSuccess` or `OnNodeFail`, at once or frames later. Only the first call
    // counts: the phone may answer after the node has given up. Callbacks must hold `shared_from_this()`.
    virtual void Run() = 0;
    void OnNodeSuccess();
    void OnNodeFail();
    FSMTree* tree = nullptr; // null unless the node is running

  private:
    using Actions = std::vector<std::function<void()>>;
    void Finish(const char* logSuffix, const Actions& actions, const Node& nextNode);
    Actions yesCallback, noCallback; // run after success, and after failure
};

class FSMTree : public std::enable_shared_from_this<FSMTree> {
  public:
    explicit FSMTree(FSMTreeNode::Node root) : head(std::move(root)) {}
    ~FSMTree();
    void Run();

    const FSMTreeNode::Node head;
    bool showTip = false;                // nodes tell the player what went wrong
    std::function<void()> onRunComplete; // called once, whatever the result

  private:
    friend class FSMTreeNode;
    void RunNode(const FSMTreeNode::Node& node); // null ends the tree
    FSMTreeNode::Node runningNode_;
};

} // namespace game
