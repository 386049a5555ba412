// Tells which parts of each weapon have a model, according to the file "WeaponLoadConfig":
//
//     { "weapon_130101_name": { "Rest": { "isLoadArt": true, "isLoadUIArt": true } } }
#pragma once

#include <map>
#include <set>
#include <string>

#include "game/core/Singleton.h"
#include "game/player/weapons/WeaponProperty.h"

namespace game {

struct PartLoadConfig { // whether there are models for the hand, for windows, and for 3D views in windows
    bool isLoadArt = false, isLoadUIArt = false, isLoad3DUIArt = false;
    REFLECT(PartLoadConfig, void, isLoadArt, isLoadUIArt, isLoad3DUIArt)
};

struct WeaponLoadConfig {
    std::map<std::string, std::map<WeaponPartName, PartLoadConfig>> dic;
};

class GetWeaponConfig : public Singleton<GetWeaponConfig> {
  public:
    GetWeaponConfig(); // reads the file

    const WeaponLoadConfig& Config() const { return _config; }
    bool CheckHasKey(const std::string& weaponName, WeaponPartName part) const {
        return FindPartConfig(weaponName, part);
    }
    // A part that isn't in the file has no model. Its first request logs an error.
    bool IsLoadArt(const std::string& weaponName, WeaponPartName part) {
        return FindPartConfigOrLog(weaponName, part).isLoadArt;
    }
    bool IsLoadUIArt(const std::string& weaponName, WeaponPartName part) {
        return FindPartConfigOrLog(weaponName, part).isLoadUIArt;
    }
    bool IsLoad3DUIArt(const std::string& weaponName, WeaponPartName part) {
        return FindPartConfigOrLog(weaponName, part).isLoad3DUIArt;
    }

  private:
    const PartLoadConfig* FindPartConfig(const std::string& weaponName, WeaponPartName part) const;
    PartLoadConfig FindPartConfigOrLog(const std::string& weaponName, WeaponPartName part);

    WeaponLoadConfig _config; // the content of the file
    std::set<std::pair<std::string, WeaponPartName>> loggedMissingParts_;
};

} // namespace game
