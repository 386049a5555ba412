// Steps that take time and either succeed or fail; which comes next depends on that:
//
//     auto login = std::make_shared<FSMTree>(std::make_shared<GoogleSignInNode>(true));
//     login->showTip = true;
//     login->head->AddYesNode(std::make_shared<ServerSignInNode>(LoginType::googlepc))
//                ->AddYesNode(std::make_shared<DownLoadCloudNode>());
//     login->onRunComplete = [] { … };
//     login->Run();
//
// A running tree lives until it has ended, at the latest with the game. Each run needs a new one.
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

    Node AddYesNode(Node node); // returns it
    Node AddNoNode(Node node);
    // Done before the next node, each after those that were added earlier.
    void AddYesAction(std::function<void()> action) { yesCallback.push_back(std::move(action)); }
    void AddNoAction(std::function<void()> action) { noCallback.push_back(std::move(action)); }

    Node yesTreeNode, noTreeNode;

  protected:
    friend class FSMTree;
    // Reports once, now or frames later. A second report of the same run is not heard: the phone may answer
    // after the node has given up waiting. Who answers later holds `shared_from_this()`.
    virtual void Run() = 0;
    void OnNodeSuccess();
    void OnNodeFail();
    FSMTree* tree = nullptr; // while it runs

  private:
    using Actions = std::vector<std::function<void()>>;
    void Report(const char* how, const Actions& actions, const Node& next);
    Actions yesCallback, noCallback;
};

class FSMTree : public std::enable_shared_from_this<FSMTree> {
  public:
    explicit FSMTree(FSMTreeNode::Node root) : head(std::move(root)) {}
    ~FSMTree();
    void Run();

    const FSMTreeNode::Node head;
    bool showTip = false;                // nodes tell the player what went wrong
    std::function<void()> onRunComplete; // once, whatever came of it

  private:
    friend class FSMTreeNode;
    void Run(const FSMTreeNode::Node& node); // or the end, when there is none
    FSMTreeNode::Node asked_;                // the one whose report is awaited
};

} // namespace game
