// The characters that a player can have. There is only one. Its template is loaded while the game starts.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/ObjectTree.h"
#include "game/core/Common.h"

namespace game {

struct RoleData;

class RoleInfo : public Object {
  public:
    explicit RoleInfo(const RoleData& row);
    const int roleID;
    std::shared_ptr<ObjectTree> Prefab(); // waits for it if it isn't loaded yet

    // Loads any other template, for battles with characters of their own.
    static void LoadPVPPrefab(const std::string& name,
                              std::function<void(std::shared_ptr<ObjectTree>)> onLoaded);

  private:
    std::shared_ptr<ObjectTree> roleTemplate_;
};

class RoleSystem {
  public:
    RoleSystem();
    std::vector<std::unique_ptr<RoleInfo>> roleList; // in the order of the table
    RoleInfo* currentRole = nullptr;                 // null if the table is empty
};

} // namespace game
