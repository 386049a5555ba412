// A node of a net whose links have a direction. A link is known to the side that made it, and to the other
// only when that adds it, too. Whoever keeps the nodes keeps all of them.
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

    void AddNextNode(Net& node) { Join(nextNodes, node); }
    void AddPreviousNode(Net& node) { Join(previousNodes, node); }
    void RemoveNextNode(Net& node) { std::erase(nextNodes, &node); }
    void RemovePreviousNode(Net& node) { std::erase(previousNodes, &node); }

  private:
    static void Join(std::vector<Net*>& nodes, Net& node) {
        if (std::ranges::find(nodes, &node) == nodes.end()) nodes.push_back(&node);
    }
};

} // namespace game
