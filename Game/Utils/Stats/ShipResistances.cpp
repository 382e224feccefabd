#include "Game/Utils/Stats/ShipResistances.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd::ShipResistances {

using Text = std::string_view;

// Each kind of shield, with the end of a key such as "passiveShieldResistanceGravShell". The hull's value at this key
// is added to the resistance of the shield.
static constexpr std::pair<Text, Text> SHIELDS[] = {{"specshield", "Spec"}, {"specshell", "SpecShell"},
    {"gravshield", "Grav"}, {"gravshell", "GravShell"}, {"pyroshield", "Pyro"}, {"pyroshell", "PyroShell"},
    {"plasmashell", "PlasmaShell"}, {"voiddmgshield", "Void"}, {"voiddmgshell", "VoidDmgShell"},
    {"alienshell", "AlienShell"}};
static constexpr std::pair<Text, Text> SCREENS[] = {{"specscreen", "Spec"}, {"gravscreen", "Grav"},
    {"pyroscreen", "Pyro"}, {"plasmascreen", "Plasma"}, {"voiddmgscreen", "Void"}, {"blightscreen", "Blight"}};

static float PassiveOf(
    const Context& ship, const std::string& category, std::span<const std::pair<Text, Text>> kinds, Text key) {
    if (category == "genshield" || category == "exoshield") return 0;
    const auto kind = std::ranges::find(kinds, Text(category), &std::pair<Text, Text>::first);
    return ship.GetValueOrElse(
        "type." + std::string(key) + std::string(kind == kinds.end() ? Text() : kind->second), 0.f);
}

static float ResistanceOf(const std::string& category, const std::string& damage, float passive) {
    float taken = 0;
    return !category.empty() && Context::Root().TryGetValue("damage.matrix." + damage + "." + category, taken)
        ? passive - taken + 1
        : 0;
}

static std::vector<Row> Of(const Context& ship) {
    const Context* types = Context::Root().Exists("damageTypes");
    std::vector<Row> rows;
    if (!types) return rows;
    const int newest = Context::Root().GetValueOrElse("instances.base.GameFeatures.damage_type_version", 0);
    const std::string shield = ship.GetValueOrElse("shield_category", ""),
                      screen = ship.GetValueOrElse("phaseScreen_category", "");
    const float ofShield = PassiveOf(ship, shield, SHIELDS, "passiveShieldResistance"),
                ofScreen = PassiveOf(ship, screen, SCREENS, "passiveScreenResistance");
    for (const Text id : types->Keys()) {
        const Context* type = types->Exists(id);
        const int version = type ? type->GetValueOrElse("damageTypeVersion", -1) : -1;
        if (version < 0 || version > newest) continue;  // the server doesn't have this kind of damage yet
        const std::string name = type->GetValueOrElse("dataName", "");
        // some kinds of damage are defined twice
        const bool isNew = std::ranges::none_of(rows,
            [&](const Row& row) { return Context::Root().GetValueOrElse(row.DamageType + ".dataName", "") == name; });
        if (!name.empty() && isNew)
            rows.push_back({"/damageTypes." + std::string(id), ResistanceOf(shield, name, ofShield),
                ResistanceOf(screen, name, ofScreen)});
    }
    std::ranges::stable_sort(
        rows, {}, [](const Row& row) { return Context::Root().GetValueOrElse(row.DamageType + ".sortOrder", 0); });
    return rows;
}

std::vector<Row> Update(Context& ship) {
    std::vector<Row> rows = Of(ship);
    for (const Row& row : rows) {
        const std::string name = Context::Root().GetValueOrElse(row.DamageType + ".dataName", "");
        ship.SetItem("shieldDamageModifiers." + name, row.Shield);
        ship.SetItem("screenDamageModifiers." + name, row.Screen);
    }
    return rows;
}

}  // namespace qd::ShipResistances
