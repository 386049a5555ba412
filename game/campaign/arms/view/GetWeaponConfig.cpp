#include "game/campaign/arms/view/GetWeaponConfig.h"

#include "engine/assets/Assets.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "game/core/FormatText.h"
#include "game/resources/ResMgr.h"

#include <nlohmann/json.hpp>

namespace game {

GetWeaponConfig::GetWeaponConfig() {
    const std::string path = "WeaponLoadConfig.json";
    if (!Assets::Exists("Assets/HotRes/" + path)) return;
    auto file = AssetKit::ResMgr::Instance().LoadAssetsAutoRelease<TextAsset>(path);
    if (!file) return;
    Guarded("reading WeaponLoadConfig", nullptr, [&] {
        const Json weapons = ParseJson(file->text);
        for (const auto& [weaponName, parts] : weapons.items())
            for (const auto& [partName, flags] : parts.items()) {
                long long slot = 0;
                if (!DescribeEnum(WeaponPartName{}).Find(partName, slot)) {
                    Log::Error(path + ": " + weaponName + " has no part " + partName);
                    continue;
                }
                PartLoadConfig& config = _config.dic[weaponName][static_cast<WeaponPartName>(slot)];
                for (const std::string& error : FromJson(flags.dump(), config))
                    Log::Error(path + ": " + weaponName + ": " + error);
            }
    });
}

const PartLoadConfig* GetWeaponConfig::FindPartConfig(const std::string& weaponName,
                                                      WeaponPartName part) const {
    const auto weaponParts = _config.dic.find(weaponName);
    if (weaponParts == _config.dic.end()) return nullptr;
    const auto partConfig = weaponParts->second.find(part);
    return partConfig == weaponParts->second.end() ? nullptr : &partConfig->second;
}

PartLoadConfig GetWeaponConfig::FindPartConfigOrLog(const std::string& weaponName, WeaponPartName part) {
    if (const PartLoadConfig* config = FindPartConfig(weaponName, part)) return *config;
    if (loggedMissingParts_.emplace(weaponName, part).second)
        Log::Error(FormatText("武器配置加载错误,请检查配置 \n name:{0}\n weaponPart:{1}", weaponName, part));
    return {};
}

} // namespace game
