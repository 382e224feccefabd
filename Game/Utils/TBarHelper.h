#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// The groups in which dialogs list the items for ships and buildings. Finds the group of a slot or an item.
class TBarHelper {
public:
    // Don't rename these values or change their order: definitions and tabs contain the names, and the numbers are
    // saved.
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

    // Returns the group of the first slot type that has a group, or `Weapons` if none has one. `slotTypes` is a list
    // with commas.
    static CATEGORY_FILTERS TabGroupFromSlotType(std::string_view slotTypes);
    // The group of an item, which depends on the slots that it fits.
    static CATEGORY_FILTERS DetermineTabGroup(const Context& definition);
};

}  // namespace qd
