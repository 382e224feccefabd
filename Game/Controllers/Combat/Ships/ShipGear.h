#pragma once
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Game/Controllers/Mirrored.h"
#include "QDProto/Forward.h"

namespace qd {

class CombatShipController;

// What a ship's parts mean for the whole ship: its range, its skin, and how much life its armour steals from other
// ships.
class ShipGear {
public:
    explicit ShipGear(CombatShipController& ship);
    struct WeaponRange {
        static constexpr float FAR = 1e9f;  // used for a limit that isn't known
        bool IsKnown() const { return Max < FAR; }
        float Min = -FAR, Max = FAR;
        bool IsExplosive = false;
    };
    // The common range of the group's weapons. Weapons that are hidden or don't fire by themselves are left out.
    WeaponRange GetMinMaxWeaponRange(FireArcGroup group) const;
    float GetMaxWeaponRange() const;  // 0 when the ship has no weapon
    int SpawnerRange() const;         // 0 when the ship can't make other ships
    float TotalLifeStealArmor() const { return mTotalLifeStealArmor; }
    float TotalLifeStealArmorHealShipDeath() const { return mTotalLifeStealArmorHealShipDeath; }
    Mirrored<std::string> SkinId;                             // empty when the ship has no skin
    void UpdateFrom(const comms::CombatEntityState& entity);  // call this after the parts have processed the state
private:
    CombatShipController& mShip;
    // how many parts the ship had when the ranges were last calculated; npos: never calculated
    size_t mKnownParts = std::string::npos;
    int mSpawnerRange = 0;
    float mTotalLifeStealArmor = 0, mTotalLifeStealArmorHealShipDeath = 0;
};

}  // namespace qd
