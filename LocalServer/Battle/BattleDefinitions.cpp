#include "LocalServer/Battle/BattleDefinitions.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"

namespace qd::battle {

static float Number(const Json& json, const char* key, float otherwise = 0) {
    const auto found = json.find(key);
    return found != json.end() && found->is_number() ? found->get<float>() : otherwise;
}

static int Count(const Json& json, const char* key, float otherwise = 0) {
    return static_cast<int>(Number(json, key, otherwise));
}

static std::string_view TextOf(const Json& json, const char* key) {
    const auto found = json.find(key);
    return found != json.end() && found->is_string() ? std::string_view(found->get_ref<const std::string&>())
                                                     : std::string_view();
}

static bool CanAnchorWalls(const Json& building) {
    return TextOf(building, "category") == "turret" && Count(building, "level") > 1;
}

static constexpr int WALL = 6;  // the largest number of cells between two buildings that a wall connects

static float Radians(float degrees) { return degrees * std::numbers::pi_v<float> / 180; }

BattleDefinitions::BattleDefinitions() = default;
BattleDefinitions::~BattleDefinitions() = default;

Json ReadDocument(const std::string& path) {
    std::string bytes, problem;
    Json json;
    if (!ReadFile(path, bytes, &problem)) throw std::runtime_error(problem);
    if (!ParseJson(bytes, json, &problem)) throw std::runtime_error(path + ": " + problem);
    return json;
}

bool BattleDefinitions::Load(const std::string& folder, std::string& problem) {
    try {
        const Json documents = ReadDocument(folder + "/gamestate.json").at("gamestate");
        for (const std::string document : documents) {
            const Json read = ReadDocument(folder + "/" + document);
            const Json& root = read.at("root");
            const auto take = [&](const char* section, auto& to) {
                if (root.contains(section))
                    for (const Json& row : root[section]) to[row.at("type")] = row;
            };
            take("objects", mTypes);
            take("spawnShips", mDrones);
            take("conditionalTriggers", mTriggers);
            if (root.contains("damage.matrix"))
                for (const Json& row : root["damage.matrix"]) mKinds.emplace_back(row.at("category"), row);
        }
        if (mKinds.empty() || mKinds.size() > MAX_KINDS)
            throw std::runtime_error("there are no kinds of damage, or too many");
        for (const auto& [type, hull] : mTypes)
            for (const char* key : {"hullCategory", "role"})
                if (const std::string_view name = TextOf(hull, key); !name.empty() && !ClassOf(name))
                    mClasses.emplace_back(name);
        if (mClasses.size() > 32) throw std::runtime_error("there are too many classes of ships");
        return true;
    } catch (const std::exception& error) {
        problem = "No battle can be fought with the definitions in " + folder + ": " + error.what();
        return false;
    }
}

const Json& BattleDefinitions::Of(std::string_view type) const {
    static const Json NOTHING = Json::object();
    const auto found = mTypes.find(type);
    return found == mTypes.end() ? NOTHING : found->second;
}

size_t BattleDefinitions::KindOf(const Json& part) const {
    const auto found = std::ranges::find(mKinds, TextOf(part, "category"), &std::pair<std::string, Json>::first);
    return found == mKinds.end() ? 0 : static_cast<size_t>(found - mKinds.begin());
}

uint32_t BattleDefinitions::ClassOf(std::string_view name) const {
    const auto found = std::ranges::find(mClasses, name);
    return found == mClasses.end() ? 0 : 1u << (found - mClasses.begin());
}

const Json* BattleDefinitions::FindTrigger(const Json& part, std::string_view kind) const {
    const auto found = mTriggers.find(TextOf(part, "conditionalTrigger"));
    return found != mTriggers.end() && TextOf(found->second, "triggerType") == kind ? &found->second : nullptr;
}

ByKind BattleDefinitions::ReadByKind(const Json& part, const char* key) const {
    ByKind values{};
    const auto found = part.find(key);
    if (found == part.end()) return values;
    const Json& items = found->at("item");
    for (const Json& item : items.is_array() ? items : Json::array({items}))
        for (size_t kind = 0; kind < mKinds.size(); ++kind)
            if (item.at("@id") == mKinds[kind].first) values[kind] = item.at("@amount");
    return values;
}

// ---- Fleets ----

std::vector<Design> ReadShips(std::string_view text) {
    constexpr int MAX_SHIPS = 100;
    Design design;
    int count = 1;
    if (const size_t star = text.find('*'); star != text.npos) {
        if (!FromText(text.substr(0, star), count)) return {};
        text.remove_prefix(star + 1);
    }
    for (const std::string_view word : Split(text, ',')) {
        const size_t colon = word.find(':');
        if (colon == word.npos) design.Hull = word;
        else design.Parts.push_back({std::string(word.substr(colon + 1)), std::string(word.substr(0, colon))});
    }
    return std::vector(static_cast<size_t>(std::clamp(count, 0, MAX_SHIPS)), design);
}

std::vector<Design> BattleDefinitions::ShipsOf(std::string_view fleetTemplate) const {
    std::vector<Design> fleet;
    const Json& definition = Of(fleetTemplate);
    for (int row = 0; definition.contains("ship" + ToText(row)); ++row) {
        const std::vector<Design> more = ReadShips(definition["ship" + ToText(row)].get_ref<const std::string&>());
        fleet.insert(fleet.end(), more.begin(), more.end());
    }
    return fleet;
}

BattleDefinitions::Ships BattleDefinitions::Fit(const std::vector<Design>& fleet) const {
    std::map<std::string_view, float> stacks;
    for (const Design& design : fleet)
        if (const std::string_view pack = TextOf(Of(design.Hull), "stackingBonusType"); !pack.empty()) ++stacks[pack];
    float boost = 0;
    for (const auto& [type, count] : stacks) {
        const Json& pack = Of(type);
        const float most = Number(pack, "bonusMaxStacks");
        if (count < Number(pack, "bonusMinStacks")) continue;
        boost += std::min(count, most) * Number(Of(TextOf(pack, "bonusEffectType")), "passiveBonus_dpsBoost");
        if (count >= most) boost += Number(Of(TextOf(pack, "fullStackBonusType")), "passiveBonus_dpsBoost");
    }
    Ships ships;
    for (const Design& design : fleet) ships.push_back(Fit(design, boost));
    return ships;
}

std::unique_ptr<Ship> BattleDefinitions::FitDrone(std::string_view type) const {
    const auto found = mDrones.find(type);
    if (found == mDrones.end()) return Fit(Design(), 0);
    return Fit(
        ReadShips(fmt::format("{},{}", TextOf(found->second, "hull"), TextOf(found->second, "slots"))).front(), 0);
}

// ---- A ship ----

std::unique_ptr<Ship> BattleDefinitions::Fit(const Design& design, float boost) const {
    auto made = std::make_unique<Ship>();
    Ship& ship = *made;
    const Json& hull = Of(design.Hull);
    ship.Type = design.Hull;
    ship.Owned = design.Owned;
    ship.Place = design.Place;
    ship.GridPlace = design.GridPlace;
    for (const Ship::Part& part : design.Parts)
        if (mTypes.contains(part.Type)) ship.Parts.push_back(part);
    for (const char* key : {"hullCategory", "role"}) ship.Classes |= ClassOf(TextOf(hull, key));
    for (const std::string_view hidden : Split(TextOf(hull, "hiddenEquipment"), ';'))
        for (const auto& [key, value] : Of(hidden).items())
            if (constexpr std::string_view BONUS = "passiveBonus_bonusDmg_";
                key.starts_with(BONUS) && value.is_number())
                ship.Bonuses.emplace_back(ClassOf(std::string_view(key).substr(BONUS.size())), value.get<float>());
    ship.IsBridge = TextOf(hull, "tag") == "Outpost",
    ship.WallReach = CanAnchorWalls(hull) && design.GridPlace.HasPower ? WALL : 0;
    ship.Radius = Number(hull, "collisionRadius", 30);
    ship.Acceleration = Number(hull, "accel");
    ship.TurnSpeed = Radians(Number(hull, "turnSpeed"));
    ship.Full = Number(hull, "health");
    float faster = 1;
    for (size_t index = 0; index < ship.Parts.size(); ++index) {
        const Json& part = Of(ship.Parts[index].Type);
        ship.Full += Number(part, "armor_health");
        ship.ShieldFull += Number(part, "shield_health");
        ship.Recharge += Number(part, "shield_rechargeRate"),
            ship.RechargeDelay = std::max(ship.RechargeDelay, Number(part, "shield_rechargeDelay"));
        if (const int charges = Count(part, "activeAbility_numCharges"); charges > 0)
            ship.Foam = {index, charges, Number(part, "activeAbility_cooldown", 15)};
        if (const std::string_view drone = TextOf(part, "playerSpawnEffect_spawnedShip"); !drone.empty())
            ship.Bay = {index, std::string(drone), Number(part, "playerSpawnEffect_initialTimer"),
                Number(part, "playerSpawnEffect_spawnInterval"), Number(part, "playerSpawnEffect_spawnIdle"),
                Count(part, "playerSpawnEffect_numPerSpawn"), Count(part, "playerSpawnEffect_maxAlive")};
        const std::string& trigger = ship.Parts[index].Trigger = TextOf(part, "conditionalTrigger");
        if (trigger.empty()) faster += Number(part, "speedBoost_speedPercent");
        else if (const Json* when = FindTrigger(part, "HEALTHLOST"))
            ship.Stand = LastStand{index, Number(*when, "triggerValue") / 100, Number(*when, "duration"),
                Number(part, "speedBoost_speedPercent"), ReadByKind(part, "damageResist_resistance")};
        if (!part.contains("damagePerShot") || !design.GridPlace.HasPower) continue;
        Weapon& weapon = ship.Weapons.emplace_back();
        weapon.Part = index;
        AddWeaponStats(ship, weapon, hull, part, boost);
        weapon.Damage *= 1 + design.LedBy.Damage, weapon.Far *= 1 + design.LedBy.Range,
            weapon.Speed *= 1 + design.LedBy.Range;
    }
    ship.Full *= 1 + design.LedBy.Armor;
    ship.Speed = Number(hull, "speed") * faster * (1 + design.LedBy.Speed);
    SetResistances(ship);
    ship.Health = ship.Full * std::clamp(design.Health, 0.f, 1.f);
    ship.Shield = ship.ShieldFull;

    // Finds the angle to the enemy at which most guns can fire, and the distance at which they still do most of their
    // damage.
    float best = -1, reached = 0, nearest = 0;
    for (const float degrees : {0, 30, 45, 60, 75, 90}) {
        float dps = 0;
        for (const Weapon& weapon : ship.Weapons)
            if (weapon.CanAimAt({1, 0}, Turned({1, 0}, Radians(degrees)))) dps += weapon.Dps();
        if (dps > best * 1.05f) {
            best = dps;
            ship.Flank = Radians(degrees);
        }
    }
    std::vector<std::pair<float, float>> reaches;
    float all = 0;
    for (const Weapon& weapon : ship.Weapons) {
        if (weapon.OnlyUntil == NEVER) ship.Dps += weapon.Dps();
        reaches.emplace_back(weapon.Far, weapon.Dps());
        all += weapon.Dps();
        nearest = std::max(nearest, weapon.Near);
    }
    std::ranges::sort(reaches, std::greater());
    ship.Distance = 300;
    for (const auto& [far, dps] : reaches) {
        ship.Distance = far;
        if ((reached += dps) >= 0.7f * all) break;
    }
    ship.Distance = std::max(ship.Distance * 0.88f, nearest * 1.1f);
    return made;
}

static bool BoostApplies(std::string_view wanted, std::string_view present) {
    if (wanted.empty()) return true;
    const auto words = Split(present, ',');
    return std::ranges::any_of(
        Split(wanted, ','), [&](std::string_view word) { return std::ranges::find(words, word) != words.end(); });
}

void BattleDefinitions::AddWeaponStats(
    Ship& ship, Weapon& weapon, const Json& hull, const Json& part, float boost) const {
    std::string_view slot = ship.Parts[weapon.Part].Slot;
    for (const std::string_view turned : Split(TextOf(hull, "weaponSlotOverrides"), ','))
        if (const size_t colon = turned.find(':'); colon != turned.npos && slot.starts_with(turned.substr(0, colon))) {
            slot = turned.substr(colon + 1);
            break;
        }
    const Json& turret = Of(slot.substr(0, 2));
    for (const char* number : {"", "2", "3"}) {
        if (weapon.Arcs.size() >= static_cast<size_t>(Number(turret, "numArcs", 1))) break;
        const float arc = Number(turret, (std::string("arc") + number).c_str(), 360);
        if (arc >= 360) break;
        weapon.Arcs.push_back({Turned({1, 0}, Radians(Number(turret, (std::string("direction") + number).c_str()))),
            std::cos(Radians(arc / 2))});
    }
    float more = 1 + boost, farther = 1;
    for (const Ship::Part& other : ship.Parts) {
        const Json& booster = Of(other.Type);
        if (TextOf(booster, "category") != "weaponbooster"
            || !BoostApplies(TextOf(booster, "boostCategory"), TextOf(part, "boostCategory"))
            || !BoostApplies(TextOf(booster, "boostCategoryType"), TextOf(part, "boostCategoryType")))
            continue;
        more += Number(booster, "weaponBoost_damagePerShotPercent");
        weapon.Near += Number(booster, "weaponBoost_rangeMin"),
            farther += Number(booster, "weaponBoost_rangeMaxPercent");
    }
    const std::string_view type = TextOf(part, "weaponType"), size = TextOf(part, "equipSlotRestriction");
    weapon.IsBeam = type == "beam";
    weapon.IsHangar = type == "strikers";
    weapon.IsLight = size == "LB" || size == "DC";
    weapon.Kind = KindOf(part);
    weapon.AgainstSquadrons = Number(mKinds[weapon.Kind].second, "strikers", 1);
    weapon.Damage = Number(part, "damagePerShot") * more;
    weapon.Shots = std::max(Count(part, "shotsPerBurst", 1), 1);
    weapon.WarmUp = Number(part, "delayBeforeFire"), weapon.ShootingTime = Number(part, "burstDuration"),
    weapon.Cooldown = Number(part, "delayAfterFire");
    weapon.Near += Number(part, "rangeMin"),
        weapon.Far = Number(part, "rangeMax") * farther * Number(turret, "rangeModifier", 1);
    weapon.Speed = std::max(Number(part, "speed", 500), 1.f);
    weapon.Blast = Number(part, "aoeSize");
    weapon.Leaps = static_cast<size_t>(Count(part, "chainAmount"));
    weapon.LeapRange = Number(part, "chainRange");
    weapon.LeapPart = Number(part, "chainDamageModifier");
    // The shot bursts into smaller ones, half of which are expected to hit.
    if (const Json& pieces = Of(TextOf(part, "spawnWeaponType")); pieces.contains("damagePerShot")) {
        weapon.Damage += Number(pieces, "damagePerShot") * Number(pieces, "shotsPerBurst", 1) * more / 2;
        if (weapon.Blast <= 0) weapon.Blast = Number(pieces, "rangeMax") / 2;
    }
    weapon.Slow = Number(part, "statusEffect_stasisAmountSpeed"),
    weapon.SlowSeconds = Number(part, "statusEffect_stasisDuration");
    weapon.Brittle = Number(part, "statusEffect_vulnerableDamageModifier"),
    weapon.BrittleSeconds = Number(part, "statusEffect_vulnerableDuration");
    weapon.Burn = Number(part, "dotEffect_DPS");
    weapon.BurnSeconds = Number(part, "dotEffect_duration");
    if (weapon.IsHangar) weapon.Craft = Number(part, "health", 150);
    if (const Json* when = FindTrigger(part, "BATTLESTART")) weapon.OnlyUntil = Number(*when, "duration");
}

// Computes how strongly each kind of damage affects the shield and the hull.
void BattleDefinitions::SetResistances(Ship& ship) const {
    std::string_view shield;
    ByKind open;
    open.fill(1);
    for (const Ship::Part& fitted : ship.Parts) {
        const Json& part = Of(fitted.Type);
        if (shield.empty()) shield = TextOf(part, "shield_category");
        if (part.contains("conditionalTrigger")) continue;
        const ByKind resistance = ReadByKind(part, "damageResist_resistance");
        for (size_t kind = 0; kind < MAX_KINDS; ++kind) open[kind] *= 1 - resistance[kind];
    }
    for (size_t kind = 0; kind < mKinds.size(); ++kind) {
        const Json& row = mKinds[kind].second;
        ship.HullFactor[kind] = Number(row, "armor", 1) * open[kind];
        ship.ShieldFactor[kind] = shield.empty() ? 1 : Number(row, std::string(shield).c_str(), 1);
    }
}

// ---- Weapons ----

float Weapon::Dps() const {
    return Damage * static_cast<float>(Shots) / std::max(WarmUp + ShootingTime + Cooldown, 0.2f);
}

bool Weapon::CanAimAt(const Vector2& heading, const Vector2& direction) const {
    if (Arcs.empty()) return true;
    return std::ranges::any_of(
        Arcs, [&](const Arc& arc) { return glm::dot(Turned(arc.Middle, heading), direction) >= arc.Least; });
}

}  // namespace qd::battle
