#include "LocalServer/World/Definitions.h"
#include "LocalServer/Battle/BattleDefinitions.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include <cmath>

namespace qd::server {

using battle::ReadDocument;

static Json ReadDefinitions(const std::string& path, const char* section) {
    return ReadDocument(path).at("root").at(section);
}

// Reads a list: `{"item": [{"@id": …, "@amount": …}]}`, or a text with commas.
static std::vector<std::string> ReadNames(const Json& json, const char* key) {
    std::vector<std::string> names;
    if (!json.contains(key)) return names;
    if (json[key].is_object())
        for (const Json& item : json[key].at("item")) names.push_back(item.at("@id"));
    else
        for (std::string_view name : Split(json[key].get_ref<const std::string&>(), ','))
            if (!name.empty()) names.emplace_back(name);
    return names;
}

static std::pair<std::string, int> ReadAmount(std::string_view text) {  // reads a text such as "Scrap:20"
    const size_t colon = text.find(':');
    int amount = 1;
    if (colon != text.npos && !FromText(text.substr(colon + 1), amount))
        throw std::runtime_error("this is no amount: " + std::string(text));
    return {std::string(text.substr(0, colon)), amount};
}

static ItemType ReadType(const Json& json) {
    ItemType type;
    const auto number = [&](const char* key) { return json.value(key, 0); };
    const auto text = [&](const char* key) { return json.value(key, ""); };
    type.Tag = text("tag"), type.Filter = text("filter"),
    type.UpgradesTo = text(json.contains("upgradeTo") ? "upgradeTo" : "upgradesTo");
    type.Name = text("name"), type.Level = number(type.Tag == "FleetTemplate" ? "rank" : "level"),
    type.Experience = number("xp"), type.Max = number("max"), type.MaxLevel = number("maxLevel");
    if (json.contains("cost"))
        for (const Json& item : json["cost"].at("item")) {
            if (item.at("@id") == "Time") type.Seconds = item.at("@amount");
            else type.Cost.emplace_back(item.at("@id"), item.at("@amount"));
        }
    if (json.contains("refund"))
        for (const Json& item : json["refund"].at("item")) type.Refund.emplace_back(item.at("@id"), item.at("@amount"));
    if (json.contains("refundConsumable"))
        type.Refund.emplace_back(json["refundConsumable"], number("refundConsumableNum"));
    if (json.contains("repair")) type.RepairSeconds = json["repair"].at("item").at(0).at("@amount");
    type.Needs = ReadNames(json, "dependsOn");
    for (int level = 1; json.contains("max" + ToText(level)); ++level)
        type.Most.push_back(json.at("max" + ToText(level)));
    for (const std::string& size : ReadNames(json, "gridSize")) {  // such as "2x3,3x2"
        const auto sides = Split(size, 'x');
        auto& [width, height] = type.Sizes.emplace_back();
        if (sides.size() != 2 || !FromText(sides[0], width) || !FromText(sides[1], height))
            throw std::runtime_error("this is no size: " + size);
    }
    type.Produces = text("produces");
    type.TechType = text("techType");
    type.Rate = number("rate"), type.Capacity = number("cargo_capacity"), type.Storage = number("globalStorage"),
    type.Power = number("power");
    type.Fleets = number("fleets");
    type.MaxFleetMass = number("maxFleetMass");
    type.Slots = ReadNames(json, "slots");
    type.FitsInto = ReadNames(json, "equipSlotRestriction");
    type.OnlyFor = ReadNames(json, "equipHullTypeRestriction");
    type.Mass = number("mass"), type.MaxMass = number("maxMass"), type.Dps = number("dps"),
    type.Armor = number("armor_health"), type.Shield = number("shield_health"),
    type.ShieldKind = text("shield_category"), type.Recharge = number("shield_rechargeRate"),
    type.RechargeDelay = number("shield_rechargeDelay");
    type.Speed = type.Tag == "Hull" ? number("speed") : 0, type.MapSpeed = number("mapSpeed"),
    type.IsConditional = !text("conditionalTrigger").empty();
    type.SpeedBoost = type.IsConditional ? 0 : json.value("speedBoost_speedPercent", 0.0);
    type.BoostKinds = ReadNames(json, "boostCategory"), type.BoostTypes = ReadNames(json, "boostCategoryType"),
    type.DamageBoost = json.value("weaponBoost_damagePerShotPercent", 0.0);
    type.Charges = number("activeAbility_numCharges");
    type.Launches = text("playerSpawnEffect_spawnedShip");
    type.Jumps = json.contains("jumpBoost_minJumpRange"), type.MinJumpDistance = number("jumpBoost_minJumpRange"),
    type.JumpSectors = number("jumpBoost_sectorJump");
    type.IsFlagship = number("flagship") != 0, type.HasShips = json.contains("ship0"),
    type.Helpers = number("maxAssistingPlayers"), type.Faction = number("playerIdOverride");
    if (type.HasShips) type.Loot = text("generalLoot");
    type.HullClass = text("hullCategory"), type.Role = text("role");
    type.Bonuses = ReadNames(json, "bonuses");
    type.FleetBonuses = ReadNames(json, "fleetBonuses"),
    type.FleetBonusConditions = ReadNames(json, "fleetBonusCondition");
    bool isFlat = false;
    // The point "3:2" means 2 percent at level 3. Between two points, the percentage grows evenly. If a point has a
    // third part, its percentage stays the same until the next point.
    for (const std::string& point : ReadNames(json, "multiplierGraph")) {
        const auto values = Split(point, ':');
        int level = 0;
        double percent = 0;
        if (values.size() < 2 || !FromText(values[0], level) || !FromText(values[1], percent))
            throw std::runtime_error("this is no point of a graph: " + point);
        if (isFlat) type.Graph.emplace_back(level - 1, type.Graph.back().second);
        type.Graph.emplace_back(level, percent);
        isFlat = values.size() > 2;
    }
    type.Pieces = number("pieces");
    type.Product = text("product");
    type.Queue = text("queue");
    if (type.Tag == "TimedSale") type.Ship = ReadNames(json, "ship0");
    if (json.contains("reductionAmount")) (void)FromText(text("reductionAmount"), type.Reduction);
    if (type.Tag == "Recipe")
        for (int part = 1; json.contains("part" + ToText(part)); ++part)
            type.Cost.push_back(ReadAmount(json["part" + ToText(part)].get_ref<const std::string&>()));
    return type;
}

double ItemType::PercentAt(int level) const {
    double before = 0, percent = 0;
    int from = 0;
    for (const auto& [to, value] : Graph) {
        if (to > level) return from ? before + (value - before) * (level - from) / (to - from) : 0;
        from = to;
        before = percent = value;
    }
    return percent;
}

static std::vector<BoxItem> ReadBox(const Json& items) {
    std::vector<BoxItem> box;
    for (const Json& item : items)
        box.push_back({item.at("type"), item.value("min", 1), item.value("max", 1), item.value("group", 0)});
    return box;
}

static EnemyBasePlan ReadEnemyBasePlan(const Json& base) {
    return {base.at("bridge"), base.at("turret"), base.value("guards", ""), base.at("turrets")};
}

void Definitions::LoadEnemies(const std::string& world) {
    const Json json = ReadDocument(world);
    for (const auto& [type, enemy] : json.at("enemies").items()) {
        mLoot[type] = ReadBox(enemy.at("loot"));
        if (enemy.contains("teamwork")) mTeamwork[type] = enemy["teamwork"];
        if (enemy.contains("bridge")) mBridges[type] = enemy["bridge"];
        if (enemy.contains("base")) mBasesOnMaps[type] = ReadEnemyBasePlan(enemy["base"]);
    }
    for (const Json& base : json.at("bases")) {
        mBases.push_back(ReadEnemyBasePlan(base));
        mLoot[std::string(CAPTAINS_BASE) + ToText(mBases.size())] = ReadBox(base.at("loot"));
    }
    if (mBases.empty()) throw std::runtime_error("captains have no bases");
    const Json& hunt = json.at("hunt");
    mHunt = {hunt.at("event"), hunt.at("sector"), hunt.at("bridge"), hunt.at("points"), hunt.at("prizes")};
    const Json& unrest = json.at("unrest");
    mUnrest = {unrest.at("sector"), unrest.at("first"), unrest.at("waves"), unrest.at("minutes"), unrest.at("leader"),
        unrest.at("prizes")};
    if (mUnrest.Waves.empty()) throw std::runtime_error("unrest comes in waves");
    const Json& raids = json.at("raids");
    if (raids.contains("counts")) mRaidsCountAs = raids["counts"];
    mFirstRaid = raids.at("first");
    mRaidPeace = raids.at("peace");
    for (const Json& wave : raids.at("waves")) {
        mRaids.push_back({wave.at("fleet"), wave.at("minutes")});
        if (wave.contains("teamwork")) mTeamwork[wave["fleet"]] = wave["teamwork"];
        mLoot[wave.at("fleet")] = ReadBox(wave.at("loot"));
    }
    if (mRaids.empty()) throw std::runtime_error("there are no raids");
}

bool Definitions::Load(const std::string& folder, const std::string& world, std::string& problem) {
    try {
        const Json documents = ReadDocument(folder + "/gamestate.json").at("gamestate");
        for (const std::string document : documents)
            for (const Json& json : ReadDocument(folder + "/" + document).at("root").value("objects", Json::array())) {
                mTypes[json.at("type")] = ReadType(json);
                if (json.at("type") != "Time") continue;
                mInitialDivisor = std::stod(json.at("initialDivisor").get<std::string>());
                mPowerTerm = std::stod(json.at("powerTerm").get<std::string>());
                mFinalDivisor = std::stod(json.at("finalDivisor").get<std::string>());
            }
        for (const Json& json : ReadDefinitions(folder + "/rewards.json", "missions")) {
            Mission mission{json.at("missionId"), json.value("depends", ""), json.value("param1", ""),
                json.value("missionType", "") == "daily"};
            const auto takeReward = [&](std::string_view paid) {
                if (const int amount = json.value(paid, 0)) mission.Reward.emplace_back(paid, amount);
            };
            std::ranges::for_each(STORED, takeReward);
            takeReward("Coins");
            if (json.contains("item")) mission.Reward.push_back(ReadAmount(json["item"].get_ref<const std::string&>()));
            if (FromText(json.value("param2", ""), mission.Count) && (mission.IsDaily || mTypes.contains(mission.Type)))
                mMissions.push_back(std::move(mission));
        }
        for (const Json& sale : ReadDefinitions(folder + "/offers.json", "timedSales"))
            mTypes[sale.at("type")] = ReadType(sale);
        for (const Json& level : ReadDefinitions(folder + "/levels.json", "levels")) mLevels.push_back(level.at("xp"));
        for (const Json& level : ReadDefinitions(folder + "/levels.json", "fleetCommanderLevel"))
            mCommandersLevels.push_back(level.at("xp"));
        if (mLevels.empty() || mCommandersLevels.empty()) throw std::runtime_error("there are no levels");
        for (const Json& number : ReadDefinitions(folder + "/levels.json", "global.vars"))
            if (number.at("key") == "fleetCommanderXPGain") mCommandersGain = number.at("value");
        for (const char* document : {"rewards", "workshop"})
            for (const Json boxes = ReadDefinitions(folder + "/" + document + ".json", "boxloot");
                const auto& [box, items] : boxes.items())
                mBoxes[box] = ReadBox(items);
        LoadEnemies(world);
        return true;
    } catch (const std::exception& error) {
        problem = "The definitions in " + folder + " can't be used: " + error.what();
        return false;
    }
}

const ItemType* Definitions::Find(std::string_view type) const {
    const auto found = mTypes.find(type);
    return found == mTypes.end() ? nullptr : &found->second;
}

static std::span<const BoxItem> FindIn(const auto& boxes, std::string_view type) {
    const auto found = boxes.find(type);
    return found == boxes.end() ? std::span<const BoxItem>() : found->second;
}

std::span<const BoxItem> Definitions::InBox(std::string_view type) const { return FindIn(mBoxes, type); }

std::span<const BoxItem> Definitions::LootOf(std::string_view enemy) const { return FindIn(mLoot, enemy); }

const EnemyBasePlan* Definitions::FindBase(std::string_view enemy) const {
    if (const auto station = mBasesOnMaps.find(enemy); station != mBasesOnMaps.end()) return &station->second;
    size_t strength = 0;
    const bool isBase = enemy.starts_with(CAPTAINS_BASE) && FromText(enemy.substr(CAPTAINS_BASE.size()), strength);
    return isBase && strength > 0 && strength <= mBases.size() ? &mBases[strength - 1] : nullptr;
}

int Definitions::BridgeOf(std::string_view enemy) const {
    const auto found = mBridges.find(enemy);
    return found == mBridges.end() ? 1 : found->second;
}

float Definitions::TeamworkOf(std::string_view enemy) const {
    const auto found = mTeamwork.find(enemy);
    return found == mTeamwork.end() ? -1 : found->second;
}

size_t Definitions::LevelFor(int experience, size_t least) const {
    while (ExperienceFor(least + 1) > ExperienceFor(least) && experience >= ExperienceFor(least + 1)) ++least;
    return least;
}

int Definitions::CoinsFor(double seconds) const {
    if (seconds <= FREE_SECONDS) return 0;
    return std::max(
        static_cast<int>(std::nearbyint(std::pow(seconds / mInitialDivisor, mPowerTerm) / mFinalDivisor)), 1);
}

}  // namespace qd::server
