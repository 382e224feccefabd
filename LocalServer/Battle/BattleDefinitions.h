#pragma once
#include "LocalServer/Battle/Ships.h"
#include "Platform/Base/JsonForward.h"

namespace qd::battle {

// What a fleet's commander adds, as parts of what its ships can do: 0.1 is a tenth.
struct Command {
    float Damage = 0, Armor = 0, Speed = 0, Range = 0;
};

// A ship or building with what is fitted to it, as somebody owns it or a definition lists it.
struct Design {
    std::string Hull;
    std::vector<Ship::Part> Parts;
    float Health = 1;  // a part of the whole
    int Owned = 0;     // its number in its owner's base
    Vector2 Place{};   // of a building: its middle
    Ship::Site Stands{};
    Command LedBy{};
};

// A file of definitions. Throws an error that names it.
Json ReadDocument(const std::string& path);

// "2*HullA,LB_01:GunA": two of them, with what is fitted.
std::vector<Design> ReadShips(std::string_view text);

// What ships, buildings and parts can do in a battle, from the definitions.
class BattleDefinitions {
public:
    BattleDefinitions();
    ~BattleDefinitions();
    [[nodiscard]] bool Load(const std::string& folder, std::string& problem);
    std::vector<Design> ShipsOf(std::string_view fleetTemplate) const;  // its `ship0`, `ship1` and so on
    using Ships = std::vector<std::unique_ptr<Ship>>;
    Ships Fit(const std::vector<Design>& fleet) const;  // with what its ships do for each other
    std::unique_ptr<Ship> FitDrone(std::string_view type) const;
private:
    const Json& Of(std::string_view type) const;
    std::unique_ptr<Ship> Fit(const Design& design, float boost) const;
    void Arm(Ship& ship, Weapon& weapon, const Json& hull, const Json& part, float boost) const;
    void Protect(Ship& ship) const;
    size_t KindOf(const Json& part) const;
    uint32_t ClassOf(std::string_view name) const;
    const Json* FindTrigger(const Json& part, std::string_view kind) const;  // null: the part always works
    ByKind ReadByKind(const Json& part, const char* key) const;

    std::map<std::string, Json, std::less<>> mTypes, mDrones, mTriggers;
    std::vector<std::pair<std::string, Json>> mKinds;  // rows of the damage matrix
    std::vector<std::string> mClasses;
};

}  // namespace qd::battle
