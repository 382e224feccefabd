#pragma once
#include "Game/Controllers/Combat/BattleKinds.h"
#include "Game/Controllers/Mirrored.h"
#include "QDProto/Forward.h"

namespace qd {

class CombatShipController;

// What the parts of a ship mean for it as a whole: how far it shoots, its skin, how much life its armour takes from
// others.
class ShipGear {
public:
    explicit ShipGear(CombatShipController& ship);
    struct WeaponRange {
        static constexpr float FAR = 1e9f;  // an end that isn't known
        bool IsKnown() const { return Max < FAR; }
        float Min = -FAR, Max = FAR;
        bool IsExplosive = false;
    };
    // Of the weapons in this group that fire by themselves and are seen.
    WeaponRange GetMinMaxWeaponRange(FireArcGroup group) const;
    float GetMaxWeaponRange() const;  // 0 when it has none
    int SpawnerRange() const;         // 0 when it makes no ships
    float TotalLifeStealArmor() const { return mTotalLifeStealArmor; }
    float TotalLifeStealArmorHealShipDeath() const { return mTotalLifeStealArmorHealShipDeath; }
    Mirrored<std::string> SkinId;                         // empty: as it was built
    void TakeIn(const comms::CombatEntityState& entity);  // after the parts themselves
private:
    CombatShipController& mShip;
    size_t mKnownParts = std::string::npos;  // how many were counted last; npos: never counted
    int mSpawnerRange = 0;
    float mTotalLifeStealArmor = 0, mTotalLifeStealArmorHealShipDeath = 0;
};

}  // namespace qd
