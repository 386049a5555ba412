// A node of a tree, which finds its children by name.
#pragma once

#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

namespace game {

template <class T>
class Tree {
  public:
    using Node = std::shared_ptr<Tree>;

    Tree() = default;
    Tree(const Tree&) = delete;
    ~Tree() { Clear(); }

    T value{};
    Tree* parent() const { return m_parent; } // null for a root, and if the parent was destroyed
    Tree* root() { return m_parent ? m_parent->root() : this; }

    Node operator[](const std::string& key) const { // null if there is no such child
        auto found = m_nodeTree.find(key);
        return found == m_nodeTree.end() ? nullptr : found->second;
    }
    // Unlike `Add`, replaces an existing child, and doesn't change the new child's `parent()`.
    void Set(const std::string& key, Node child) {
        Node& slot = m_nodeTree[key];
        if (slot && slot != child) ClearParent(*slot);
        slot = std::move(child);
    }
    void Add(const std::string& key, Node child) {
        if (!m_nodeTree.try_emplace(key, child).second) throw std::invalid_argument("a key is added twice");
        child->m_parent = this;
    }
    void Add(const std::pair<std::string, Node>& pair) { Add(pair.first, pair.second); }
    bool Remove(const std::string& key) {
        auto found = m_nodeTree.find(key);
        if (found == m_nodeTree.end()) return false;
        ClearParent(*found->second);
        m_nodeTree.erase(found);
        return true;
    }
    bool ContainsKey(const std::string& key) const { return m_nodeTree.contains(key); }
    bool TryGetValue(const std::string& key, Node& child) const { return (child = (*this)[key]) != nullptr; }
    void Clear() {
        for (auto& [key, child] : m_nodeTree) ClearParent(*child);
        m_nodeTree.clear();
    }

    size_t Count() const { return m_nodeTree.size(); }
    std::vector<std::string> Keys() const {
        std::vector<std::string> keys;
        for (const auto& [key, child] : m_nodeTree) keys.push_back(key);
        return keys;
    }
    std::vector<Node> Values() const {
        std::vector<Node> children;
        for (const auto& [key, child] : m_nodeTree) children.push_back(child);
        return children;
    }
    auto begin() const { return m_nodeTree.begin(); } // iterates over pairs, ordered by key
    auto end() const { return m_nodeTree.end(); }

  private:
    void ClearParent(Tree& child) {
        if (child.m_parent == this) child.m_parent = nullptr;
    }

    std::map<std::string, Node> m_nodeTree; // the children by key
    Tree* m_parent = nullptr;
};

} // namespace game
