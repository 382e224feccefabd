#pragma once
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Game/Controllers/Mirrored.h"
#include "QDProto/Forward.h"

namespace qd {

class CombatShipController;

// What a ship's parts mean for the whole ship: its range, its skin, and how much life its armour takes from other
// ships.
class ShipStatsFromParts {
public:
    explicit ShipStatsFromParts(CombatShipController& ship);
    struct WeaponRange {
        static constexpr float FAR = 1e9f;  // in place of a limit that isn't known
        bool IsKnown() const { return Max < FAR; }
        float Min = -FAR, Max = FAR;
        bool IsExplosive = false;
    };
    // The shortest and the longest distance that the weapons of this group can hit. Hidden weapons, and weapons that
    // don't fire by themselves, are left out.
    WeaponRange GetMinMaxWeaponRange(FireArcGroup group) const;
    float GetMaxWeaponRange() const;  // 0: the ship has no weapon
    int SpawnerRange() const;         // 0: the ship can't create other ships
    float TotalLifeStealArmor() const { return mTotalLifeStealArmor; }
    float TotalLifeStealArmorHealShipDeath() const { return mTotalLifeStealArmorHealShipDeath; }
    Mirrored<std::string> SkinId;  // empty: the ship has no skin
    // call it after the parts have processed the same message
    void UpdateFrom(const comms::CombatEntityState& entity);
private:
    CombatShipController& mShip;
    // The number of parts when the ranges were last calculated; npos: never.
    size_t mKnownParts = std::string::npos;
    int mSpawnerRange = 0;
    float mTotalLifeStealArmor = 0, mTotalLifeStealArmorHealShipDeath = 0;
};

}  // namespace qd
