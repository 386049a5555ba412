// The eight properties of weapons and their parts. Missions use the same ones as requirements.
#pragma once

#include "engine/reflect/Type.h"

namespace game {

REFLECT_ENUM(WeaponType, None, CompositeArch, Rifle, Hidden, HandArch, Special, SniperHunt)
REFLECT_ENUM(OwnState, NoOwend, Owend, NoPrefab, Error)
REFLECT_ENUM(WeaponPartName, Rest = 1, Arrow, Body, String, Sight, Quiver, Muffler, None)
REFLECT_ENUM(WeaponPropertyType, Damage, Range, Stability, ReloadTime, FullBowTime, Zoom, MaxArrow,
             ShotInterval)

struct WeaponProperties {
    float damage = 0, range = 0, stability = 0, reloadTime = 0, fullBowTime = 0, zoom = 0;
    int maxArrow = 0;
    float shotInterval = 0;

    // Weapons, parts and missions have the same columns.
    template <class Row>
    static WeaponProperties Of(const Row& row) {
        return {static_cast<float>(row.damage),
                static_cast<float>(row.range),
                row.stability,
                row.reloadTime,
                row.fullBowTime,
                row.zoom,
                row.maxArrow,
                row.shotInterval};
    }
};

class IWeaponProperty {
  public:
    virtual ~IWeaponProperty() = default;
    virtual WeaponProperties Properties() const = 0;
};

class IWeaponPropertyMax {
  public:
    virtual ~IWeaponPropertyMax() = default;
    virtual WeaponProperties MaxProperties() const = 0; // after all upgrades
};

struct WeaponPropertyExtension {
    static float GetWeaponPropertyBaseValue(const IWeaponProperty& source, WeaponPropertyType type) {
        return Value(source.Properties(), type);
    }
    static float GetWeaponPropertyMaxValue(const IWeaponPropertyMax& source, WeaponPropertyType type) {
        return Value(source.MaxProperties(), type);
    }
    static float Value(const WeaponProperties& properties, WeaponPropertyType type) {
        switch (type) {
        case WeaponPropertyType::Damage: return properties.damage;
        case WeaponPropertyType::Range: return properties.range;
        case WeaponPropertyType::Stability: return properties.stability;
        case WeaponPropertyType::ReloadTime: return properties.reloadTime;
        case WeaponPropertyType::FullBowTime: return properties.fullBowTime;
        case WeaponPropertyType::Zoom: return properties.zoom;
        case WeaponPropertyType::MaxArrow: return static_cast<float>(properties.maxArrow);
        case WeaponPropertyType::ShotInterval: return properties.shotInterval;
        }
        return 0;
    }
    // Properties where lower is better. A requirement on them is a maximum.
    static bool IsRevertPropertyType(WeaponPropertyType type) {
        return type == WeaponPropertyType::ReloadTime || type == WeaponPropertyType::FullBowTime ||
               type == WeaponPropertyType::ShotInterval;
    }
};

} // namespace game
