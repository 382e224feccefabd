#pragma once
#include "LocalServer/Battle/Ships.h"
#include "Platform/Base/JsonForward.h"

namespace qd::battle {

// What a fleet's commander adds to the values of its ships: 0.1 adds a tenth.
struct Command {
    float Damage = 0, Armor = 0, Speed = 0, Range = 0;
};

// A ship or building with its parts, as a player owns it or a definition lists it.
struct Design {
    std::string Hull;
    std::vector<Ship::Part> Parts;
    float Health = 1;  // a share of the full health, from 0 to 1
    int Owned = 0;     // the ship's ID in the base of its owner
    Vector2 Place{};   // the middle; only buildings need it
    Ship::BuildingPlace GridPlace{};
    Command LedBy{};
};

// Reads a JSON file. If that fails, throws an error with the name of the file.
Json ReadDocument(const std::string& path);

// Reads ships of one kind. "2*HullA,LB_01:GunA" means two ships with the hull "HullA", each with a "GunA" in its slot
// "LB_01".
std::vector<Design> ReadShips(std::string_view text);

// What ships, buildings and parts can do in a battle, according to the definitions.
class BattleDefinitions {
public:
    BattleDefinitions();
    ~BattleDefinitions();
    [[nodiscard]] bool Load(const std::string& folder, std::string& problem);
    // The ships that a fleet template lists as `ship0`, `ship1` and so on.
    std::vector<Design> ShipsOf(std::string_view fleetTemplate) const;
    using Ships = std::vector<std::unique_ptr<Ship>>;
    // Builds the ships of a fleet, with the bonuses that they give each other.
    Ships Fit(const std::vector<Design>& fleet) const;
    std::unique_ptr<Ship> FitDrone(std::string_view type) const;
private:
    const Json& Of(std::string_view type) const;
    std::unique_ptr<Ship> Fit(const Design& design, float boost) const;
    void AddWeaponStats(Ship& ship, Weapon& weapon, const Json& hull, const Json& part, float boost) const;
    void SetResistances(Ship& ship) const;
    size_t KindOf(const Json& part) const;
    uint32_t ClassOf(std::string_view name) const;
    // Returns the condition under which a part works. Null if there is none, or if it is of another kind.
    const Json* FindTrigger(const Json& part, std::string_view kind) const;
    ByKind ReadByKind(const Json& part, const char* key) const;

    std::map<std::string, Json, std::less<>> mTypes, mDrones, mTriggers;
    // the kinds of damage, each with its factors against armor, shields and squadrons
    std::vector<std::pair<std::string, Json>> mKinds;
    std::vector<std::string> mClasses;
};

}  // namespace qd::battle
