#include "Game/UIControllers/Fleets/CommanderRules.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Lib/Core/Utils/StringFormat.h"

namespace qd::CommanderRules {

std::optional<float> MultiplierAt(std::string_view graph, int level) {
    struct Point {
        int Level = 0, Multiplier = 0;
        bool IsConstant = false;
    };

    std::vector<Point> points;
    for (const std::string_view text : Split(graph, ',')) {
        const std::vector<std::string_view> parts = Split(text, ':');
        Point point;
        if (parts.size() < 2 || !FromText(parts[0], point.Level) || !FromText(parts[1], point.Multiplier)) continue;
        point.IsConstant = parts.size() > 2 && parts[2] == "C";
        points.push_back(point);
    }
    if (points.empty()) return 1.f;
    const auto next = std::ranges::find_if(points, [&](const Point& point) { return point.Level > level; });
    if (next == points.begin()) return {};
    const Point& last = *(next - 1);
    const auto from = static_cast<float>(last.Multiplier);
    if (next == points.end() || last.IsConstant) return from;
    return from
        + (static_cast<float>(next->Multiplier) - from) * static_cast<float>(level - last.Level)
        / static_cast<float>(next->Level - last.Level);
}

std::vector<Bonus> BonusesAt(std::string_view names, int level) {
    std::vector<Bonus> bonuses;
    for (const std::string_view name : Split(names, ',')) {
        const Context* bonus = name.empty() ? nullptr : Context::Root().Exists("objects." + std::string(name));
        const std::string component = bonus ? bonus->GetValueOrElse("component", "") : "";
        const std::optional<float> multiplier = component.empty()
            ? std::nullopt
            : MultiplierAt(bonus->GetValueOrElse("multiplierGraph", ""), level);
        if (multiplier)
            bonuses.push_back({std::string(name), component, *multiplier, bonus->GetValueOrElse("sortOrder", 0)});
    }
    std::ranges::stable_sort(bonuses, {}, &Bonus::SortOrder);
    return bonuses;
}

// Returns the key of the value that a bonus raises, such as "passiveBonus_dpsBoost". In the bonus's definition, only
// one such value isn't 0.
static std::string BoostedStatOf(const Context& component) {
    constexpr std::string_view NORMAL_BONUSES[] = {"passiveBonus_dpsBoost", "passiveBonus_armorBoost",
        "passiveBonus_shieldBoost", "passiveBonus_rangeBoost", "passiveBonus_thrusterBoost", "speedBoost_speedPercent"},
                               OTHERS[] = {"passiveBonus_", "speedBoost_", "weaponBoost_", "shield_recharge",
                                   "damageResist_", "bonusRes_"};
    const auto has = [&](const std::string& key) {
        return component.Item(key).IsNumber() && component.GetValueOrElse(key, 0.f) != 0;
    };
    for (const std::string_view usual : NORMAL_BONUSES)
        if (has(std::string(usual))) return std::string(usual);
    for (const std::string_view start : OTHERS)
        for (const std::string_view name : component.Keys()) {
            const std::string key(name);
            if (!key.starts_with(start) || key == "passiveBonus_conditionalActive") continue;
            if (has(key)) return key;
            if (const Context* damages = component.Exists(key))
                for (const std::string_view damage : damages->Keys())
                    if (const std::string one = key + "." + std::string(damage); has(one)) return one;
        }
    return {};
}

// The text for what a bonus improves, such as "+12" or "+12%". A whole number in the bonus is added to the ship's
// value. A fraction raises the ship's value by a percentage.
std::string EffectOf(const Bonus& bonus) {
    const Context* component = Context::Root().Exists("objects." + bonus.Component);
    const std::string raised = component ? BoostedStatOf(*component) : "";
    if (raised.empty()) return {};
    const float more = component->GetValueOrElse(raised, 0.f) * bonus.Multiplier, percent = more * 100;
    if (component->Item(raised).GetKind() != ContextValue::Kind::FLOAT || raised.ends_with("Amount"))
        return fmt::format("{:+.0f}", more);
    return std::abs(percent) < 9.95f ? fmt::format("{:+.1f}%", percent) : fmt::format("{:+.0f}%", percent);
}

BonusCondition ConditionOf(std::string_view condition, const BaseFleetController* fleet) {
    static constexpr struct {
        std::string_view Kind, Text, Key;
    } KINDS[] = {{"faction", "[/s.fleet_commander_conditional_composition_faction_detail]", "faction"},
        {"hull", "[/s.fleet_commander_conditional_composition_category_detail]", "hullCategory"},
        {"role", "[/s.fleet_commander_conditional_composition_role_detail]", "role"}};

    const auto inLowerCase = [](std::string_view text) {
        std::string lower;
        AppendLower(lower, text);
        return lower;
    };
    std::string all;
    bool isMet = fleet != nullptr;
    for (const std::string_view entry : Split(condition, ',')) {
        const std::vector<std::string_view> parts = Split(entry, ':');
        const auto* kind = parts.size() == 3
            ? std::ranges::find(KINDS, parts[0], [](const auto& row) { return row.Kind; })
            : std::end(KINDS);
        int count = 0;
        if (kind == std::end(KINDS) || !FromText(parts[2], count)) continue;
        const std::string value(parts[1]);
        std::string name = value;
        if (kind->Kind != "faction")
            name = Context::Root().Process(
                (kind->Kind == "hull" ? "[/s.hull_category_" : "[/s.stats_ship_role_") + value + "]");
        else if (const Context* factions = Context::Root().Exists("factions"))
            for (const std::string_view key : factions->Keys())
                if (inLowerCase(key) == value) name = factions->Process("[" + std::string(key) + ".name]");
        (all += all.empty() ? "" : ", ") += Context::Filled(kind->Text, {count, name});
        if (!fleet) continue;
        const auto ships = fleet->GetFleetShips();
        isMet = isMet && std::ranges::count_if(ships, [&](const auto& place) {
            return place.second->IsAvailableShip()
                && inLowerCase(place.second->Node().GetValueOrElse("type." + std::string(kind->Key), "")) == value;
        }) >= count;
    }
    return {isMet && !all.empty() ? "[37FCC7]" + all + "[-]" : all, isMet};
}

bool IsAvailable(const BaseFleetController& fleet) { return fleet.IsDocked() && !fleet.IsInCustomCombat(); }

Orders OrdersOf(const FleetCommanderController& commander, std::string_view fleetId, int availableFleets) {
    if (!commander.CurrentContext()) return {};
    const int fleet = commander.Node().GetValueOrElse("fleetid", 0);
    const Ref<BaseController> base = commander.Controller();
    const Ref<BaseFleetController> own = base && fleet > 0 ? base->FindObj<BaseFleetController>(ToText(fleet))
                                                           : nullptr;
    if (own && !IsAvailable(*own)) return {};
    if (!fleetId.empty()) return {ToText(fleet) != fleetId, ToText(fleet) == fleetId};
    return {availableFleets >= 2 || (availableFleets == 1 && fleet <= 0), availableFleets == 1 && fleet > 0};
}

}  // namespace qd::CommanderRules
