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
        static constexpr float FAR = 1e9f;  // stands for a limit that isn't known
        bool IsKnown() const { return Max < FAR; }
        float Min = -FAR, Max = FAR;
        bool IsExplosive = false;
    };
    // The common range of the weapons in this group that fire by themselves and are seen.
    WeaponRange GetMinMaxWeaponRange(FireArcGroup group) const;
    float GetMaxWeaponRange() const;  // 0 when it has none
    int SpawnerRange() const;         // 0 when it makes no ships
    float TotalLifeStealArmor() const { return mTotalLifeStealArmor; }
    float TotalLifeStealArmorHealShipDeath() const { return mTotalLifeStealArmorHealShipDeath; }
    Mirrored<std::string> SkinId;                         // empty without a skin
    void TakeIn(const comms::CombatEntityState& entity);  // to be called after the parts have taken in the state
private:
    CombatShipController& mShip;
    size_t mKnownParts = std::string::npos;  // how many parts there were at the last count; npos: never counted
    int mSpawnerRange = 0;
    float mTotalLifeStealArmor = 0, mTotalLifeStealArmorHealShipDeath = 0;
};

}  // namespace qd
