#pragma once
#include "LocalServer/Base/BaseRules.h"
#include "Platform/Base/Text.h"
#include <cmath>
#include <functional>
#include <numeric>

namespace qd {

// Gives orders until the base has an object of this type, as far as possible: it also builds, researches and collects
// what is needed for that. `say` gives an order and returns the answer. Enemies count as beaten.
inline void AttemptToHave(const std::string& name, server::Base& base, const server::Definitions& definitions,
    const std::function<std::string(std::string_view)>& say) {
    server::BaseChange has(base, definitions);
    const auto idOf = [&](std::string_view tag, std::string_view tech = {}) {
        for (const server::BaseObject& object : base.Objects)
            if (const server::ItemType* type = definitions.Find(object.Type);
                type && type->Tag == tag && (tech.empty() || type->TechType == tech))
                return ToText(object.Id);
        return std::string("0");
    };
    const auto build = [&](const std::string& hull) {
        const std::string design = say("c " + idOf("ShipFactory") + " e," + hull);
        if (design.ends_with(",eh\n")) say("c " + design.substr(2, design.find(',', 2) - 2) + " y,0");
    };
    const server::ItemType* known = definitions.Find(name);
    if (!known || known->Tag == "FleetTemplate") {  // an enemy, or a general name such as "any battle"
        has.NoteToday(name);
        return known ? has.ChangeAmountOf(name, 1) : void();
    }
    const server::ItemType& type = *known;
    for (const std::string& need : type.Needs)
        if (has.AmountOf(need) == 0) return AttemptToHave(need, base, definitions, say);
    if (type.Tag == "Tech")
        return (void)say("c " + idOf(type.TechType == "ACA" ? "Academy" : "Research", type.TechType) + " b," + name);
    if (type.IsStack()) {  // an item that is made of scrap, which recycled ships also bring
        if (const server::BaseObject* box = base.Find("BOX_MISS_01")) say("cab " + ToText(box->Id));
        for (const auto& [recipe, made] : definitions.Types())
            if (made.Tag == "Recipe" && made.Product == name
                && say("c " + idOf("Workshop") + " crf," + recipe + ",0").ends_with(",ad,res\n")
                && has.Available("Scrap") < 20) {
                build("HullA");
                std::vector<int> ships;
                for (const server::BaseObject& object : base.Objects)
                    if (object.Type == "HullA") ships.push_back(object.Id);
                for (int ship : ships)
                    if (say("c " + ToText(ship) + " r").find(",ad,") == std::string::npos) break;
            }
        return;
    }
    if (type.Tag == "Hull") return build(name);
    if (!type.FitsInto.empty()) {  // fits it into the first building that has a free slot
        for (const server::BaseObject& object : std::list(base.Objects)) {
            const server::ItemType* module = definitions.Find(object.Type);
            const auto holds = [&](int id) {
                const server::BaseObject* part = base.Find(id);
                return part && part->Type == name;
            };
            if (!module || !module->IsModule() || std::ranges::any_of(object.Fitted, holds)) continue;
            for (const std::string& slot : module->Slots) {
                if (std::ranges::find(type.FitsInto, slot.substr(0, 2)) == type.FitsInto.end()) continue;
                const std::string design = say("c " + ToText(object.Id) + " e");
                const server::BaseObject* draft = base.Find("EditModuleEquipment");
                if (!draft || design.find(",ad,") != design.npos) continue;
                const std::string id = ToText(draft->Id);
                say("c " + id + " e," + slot + "," + name);
                if (say("c " + id + " y,0").find(",ad,") == std::string::npos) return;
            }
        }
        return;
    }
    for (const server::BaseObject& object : base.Objects)
        if (const server::ItemType* old = definitions.Find(object.Type); old && old->UpgradesTo == name)
            return (void)say("c " + ToText(object.Id) + " u");
    for (const auto& [before, old] : definitions.Types())
        if (old.UpgradesTo == name && old.IsModule()) return AttemptToHave(before, base, definitions, say);
    const std::string made = say("n " + name);
    if (!made.starts_with("n,")) return;
    const std::string id = made.substr(2, made.find(',', 2) - 2);
    constexpr int SIDE = 20, BRIDGE_X = 13, BRIDGE_Y = 5;
    std::vector<int> cells(SIDE * SIDE);  // sorted by their distance from the bridge, since there is power near it
    std::iota(cells.begin(), cells.end(), 0);
    std::ranges::stable_sort(
        cells, {}, [](int cell) { return std::hypot(cell % SIDE - BRIDGE_X, cell / SIDE - BRIDGE_Y); });
    for (const int cell : cells)
        if (base.Find(std::stoi(id))->IsToPlace)
            say("c " + id + " m," + ToText(cell % SIDE) + "," + ToText(cell / SIDE) + ",0");
}

}  // namespace qd
