#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// The groups in which dialogs show what can be fitted, and to which of them slots and items belong.
class TBarHelper {
public:
    // Definitions and tabs use these names, and their numbers are saved: neither may change.
    enum CATEGORY_FILTERS {
        None,
        Weapons,
        Armor,
        Shields,
        Special,
        Base_Weapon,
        Ship_Weapon,
        Ship_Shield,
        Ship_Special,
        Ship_Armor,
        Base_Shield,
        Base_Special,
        Base_Armor,
        Hull,
        Cargo,
        Corvette,
        Frigate,
        Cruiser,
        Destroyer,
        Battleship,
        Artillery,
        Hanger,
        _LastDoNotUse,
        Cutter,
        Carrier,
        Upgrade,
        Fuse,
        Resistance,
        Mega,
        Defender,
        PvPWeapons,
        PvPArmor,
        PvPShields,
        PvPSpecial,
        PvPResistance,
        PvPHangar,
        LifeStealArmor,
        PvPLifeStealArmor,
        PhaseScreen,
        PvPPhaseScreen,
        Spawner,
        PvpSpawner,
        Skin,
        ConsumableWeapon,
        ExperimentalSalvage,
        Ward,
        Deflector,
        HeavyArmor,
        Modification,
        Base_Officer,
        ModuleSkin
    };
    static constexpr std::string_view HIDDEN_WEAPON_SLOT = "XX";

    // The group of the first slot type that has one, in a list such as "LB,HB". Weapons when none has.
    static CATEGORY_FILTERS TabGroupFromSlotType(std::string_view slotTypes);
    // The group of an item, by the slots that it fits into.
    static CATEGORY_FILTERS DetermineTabGroup(const Context& definition);
};

}  // namespace qd
