#pragma once
#include "LocalServer/World/Start.h"
#include "LocalServer/World/World.h"

namespace qd {

using server::Start;

// Lets new players begin with more: three fleets with different ships, tokens, blueprints and much money. So tests
// don't have to play for an hour first.
inline void BeginAsVeteran(server::Base& base) {
    struct Row {
        int Id;
        const char* Type;
        float Health;
        std::vector<const char*> Guns;
        bool HasPlates;
    };
    static const char* const GUN = "WEA_REB_HUL_GRA_01_01";
    static const Row SHIPS[] = {{52, "HUL_REB_LBR_MET_01", 1, {GUN, GUN}, true},
        {53, "HUL_REB_CRU_MET_01", 1, {GUN, GUN, GUN}, true}, {55, "HullA", 0.75f, {GUN}, false},
        {56, "HUL_IVR_FRI_MET_01", 1, {GUN}, true}, {57, "HullA", 1, {GUN}, false}};
    if (base.Find(52)) return;
    const auto set = [](server::Properties& values, std::string_view key, const Value& value) {
        const auto found = std::ranges::find(values, key, &server::Properties::value_type::first);
        found == values.end() ? (void)values.emplace_back(key, value) : (void)(found->second = value);
    };
    const auto own = [&](const std::string& type, int count) {
        auto found = std::ranges::find(base.Types, type, &std::pair<std::string, server::Properties>::first);
        if (found == base.Types.end()) found = base.Types.insert(found, {type, {}});
        set(found->second, "cur", count);
    };
    int part = 100100;
    for (const Row& row : SHIPS) {
        server::BaseObject ship{
            .Id = row.Id, .Type = row.Type, .Values = {{"health", row.Health}, {"xp", Value(int64_t{90})}}};
        const auto fit = [&](const std::string& slot, const char* type) {
            base.Objects.push_back({.Id = part, .Type = type});
            ship.Slots.push_back(slot), ship.Fitted.push_back(part++);
        };
        for (size_t i = 0; i < row.Guns.size(); ++i) fit("LB_0" + std::to_string(i + 1), row.Guns[i]);
        if (row.HasPlates) fit("AM_01", "ARM_REB_HUL_MET_01");
        base.Objects.push_back(std::move(ship));
    }
    server::BaseObject third = *base.Find(Start::SECOND_FLEET);
    third.Id = 62;
    set(third.Values, "index", 2), set(third.Values, "name", "Cinder"), set(third.Values, "state", "damaged"),
        set(third.Values, "launch", 0);
    constexpr int NONE = Start::EMPTY_HULL;
    third.Fitted = {54, 55, NONE, NONE, NONE, NONE};
    base.Find(Start::FIRST_FLEET)->Fitted = {Start::FIRST_SHIP, 52, 53, NONE, NONE, NONE};
    base.Find(Start::SECOND_FLEET)->Fitted = {Start::SECOND_SHIP, NONE, NONE, NONE, NONE, NONE};
    base.Objects.push_back(third);
    base.Objects.push_back({.Id = 83, .Type = "TimeTokenUpgrade"});
    base.Objects.push_back(
        {.Id = 84, .Type = "BLU_WEA_REB_HUL_SPE_20_01", .Values = {{"curPieces", 4}, {"completeCost.Coins.cost", 10}}});
    base.Objects.push_back(
        {.Id = 85, .Type = "BLU_HUL_REB_DES_MET_01", .Values = {{"curPieces", 6}, {"completeCost.Coins.cost", 45}}});
    for (const auto& [type, count] : {std::pair("HullA", 4), {"HUL_REB_LBR_MET_01", 2}, {"HUL_REB_CRU_MET_01", 1},
             {"HUL_IVR_FRI_MET_01", 1}, {"TimeTokenUpgrade", 1}})
        own(type, count);
    for (const auto& [type, count] : {std::pair("Ore", 1500), {"Rads", 1000}, {"Zyn", 100}})
        set(base.Find(type)->Values, "cur", count);
    base.Find(Start::ORE_MINE)->Since = 0;  // the mine begins to work when the player begins
}

// Gives the base the next bridge, which allows labs, turrets and the workshop.
inline void GiveSecondBridge(server::Base& base) {
    base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_02";
    for (auto& [type, values] : base.Types)
        if (type == "MOD_REB_POP_01") type = "MOD_REB_POP_02";
}

}  // namespace qd
