// A node of a directed graph. A node only knows the links that were added to it, so a link that both sides
// need must be added on both. Nodes don't own each other: destroy them all together.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

namespace game {

template <class T>
struct Net {
    explicit Net(std::string name) : key(std::move(name)) {}
    Net(const Net&) = delete;

    std::string key;
    T value{};
    std::vector<Net*> previousNodes, nextNodes;

    void AddNextNode(Net& node) { AddIfMissing(nextNodes, node); }
    void AddPreviousNode(Net& node) { AddIfMissing(previousNodes, node); }
    void RemoveNextNode(Net& node) { std::erase(nextNodes, &node); }
    void RemovePreviousNode(Net& node) { std::erase(previousNodes, &node); }

  private:
    static void AddIfMissing(std::vector<Net*>& nodes, Net& node) {
        if (std::ranges::find(nodes, &node) == nodes.end()) nodes.push_back(&node);
    }
};

} // namespace game
