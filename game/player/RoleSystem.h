// The hunters that a player can be. There is one; his template is loaded while the game starts.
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
    std::shared_ptr<ObjectTree> Prefab(); // loads it now if it isn't there yet

    // Any other template, for battles that bring figures of their own.
    static void LoadPVPPrefab(const std::string& name,
                              std::function<void(std::shared_ptr<ObjectTree>)> callback);

  private:
    std::shared_ptr<ObjectTree> prefab_;
};

class RoleSystem {
  public:
    RoleSystem();
    std::vector<std::unique_ptr<RoleInfo>> roleList; // in the order of the table
    RoleInfo* currentRole = nullptr;                 // none when the table is empty
};

} // namespace game
