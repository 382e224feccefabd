/*
 * Works out what the fitted parts give to the ship as a whole. UpdateFrom stores the life steal
 * totals and the skin, and calculates them again only when the number of parts changes. The weapon
 * ranges are not stored: each call goes through the parts again.
 */
#include "Game/Controllers/Combat/Ships/ShipStatsFromParts.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Utils/SkinRules.h"

namespace qd {

ShipStatsFromParts::ShipStatsFromParts(CombatShipController& ship) : SkinId(ship, "skinId"), mShip(ship) {}

void ShipStatsFromParts::UpdateFrom(const comms::CombatEntityState& entity) {
    entity.spawnerRange.CopyTo(mSpawnerRange);
    const auto& parts = mShip.Fitted()->Components();
    // Stores the new number while comparing it with the old one. The first call always goes on,
    // because no list has npos parts.
    if (std::exchange(mKnownParts, parts.size()) == parts.size()) return;
    std::string skin;
    mTotalLifeStealArmor = mTotalLifeStealArmorHealShipDeath = 0;
    for (const auto& part : parts) {
        const Context* type = part->Node().Exists("type");
        if (!type) continue;
        mTotalLifeStealArmor += type->GetValueOrElse("lifeStealArmor_health", 0.f);
        mTotalLifeStealArmorHealShipDeath += type->GetValueOrElse("lifeStealArmor_healShipDeath", 0.f);
        // If several parts are skins, the last one counts.
        if (type->GetValueOrElse("category", "") == "skin") skin = type->GetValueOrElse("type", "");
    }
    if (!skin.empty() && !mShip.Node().Exists("type.skins." + skin)) skin.clear();  // the skin is for another hull
    mShip.Node().SetItem("picture", SkinRules::ShipPicture(mShip.Node().GetValueOrElse("type.type", ""), skin));
    mShip.Node().SetItem("skin",
        skin.empty() ? ">!/static.defaultSkin"
                     : ">!/objects." + mShip.Node().GetValueOrElse("type.type", "") + ".skins." + skin);
    SkinId.Set(skin);
}

int ShipStatsFromParts::SpawnerRange() const { return mShip.IsSpawnerShip() ? mSpawnerRange : 0; }

ShipStatsFromParts::WeaponRange ShipStatsFromParts::GetMinMaxWeaponRange(FireArcGroup group) const {
    // The limits start the wrong way round, so the first weapon replaces both. Weapons with 100 to
    // 500 and 50 to 300 give 50 to 500.
    WeaponRange range{WeaponRange::FAR, -WeaponRange::FAR};
    const auto add = [&](float min, float max) {
        range.Min = std::min(range.Min, min);
        range.Max = std::max(range.Max, max);
    };
    for (const auto& part : mShip.Fitted()->Components()) {
        if (!part->IsFireArcVisible() || part->Node().GetValueOrElse("fireArcGroup", -1) != static_cast<int>(group))
            continue;
        range.IsExplosive = part->IsExplosiveWeapon();
        // A spawner uses the ship's spawner range for both limits, and its own range and
        // "fireAtWill" don't matter.
        if (group == FireArcGroup::SPAWNER) add(static_cast<float>(SpawnerRange()), static_cast<float>(SpawnerRange()));
        else if (part->RangeMin() < part->RangeMax() && part->Node().GetValueOrElse("type.fireAtWill", 0) == 1)
            add(part->RangeMin(), part->RangeMax());
    }
    // If no weapon was added, the minimum is still above the maximum. The default limits are
    // returned then, and IsKnown() is false.
    return range.Min > range.Max ? WeaponRange{.IsExplosive = range.IsExplosive} : range;
}

float ShipStatsFromParts::GetMaxWeaponRange() const {
    float most = 0;
    for (const FireArcGroup group : {FireArcGroup::WEAPON, FireArcGroup::DRONE, FireArcGroup::SPAWNER,
             FireArcGroup::CONDITIONAL_WEAPON, FireArcGroup::ABILITY})
        if (const WeaponRange range = GetMinMaxWeaponRange(group); range.IsKnown()) most = std::max(most, range.Max);
    return most;
}

}  // namespace qd
