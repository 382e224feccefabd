// Orders for ships and for the parts of modules. A design is an object of the base that is never saved. Each of the
// player's devices has only one design at a time.
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/Ships.h"

namespace qd::server {
namespace {

bool IsNothing(std::string_view part) { return part == "EmptyHullComponent" || part == "EmptyModuleComponent"; }

bool IsReusable(const BaseChange& base, std::string_view part) {
    const ItemType* type = base.Known.Find(part);
    return type && type->IsReusable();
}

// The slots of a hull, each with its part, or an empty text. While the parts are being built, this list is stored as
// the text "SLOT:PART;SLOT:PART;".
using Fit = std::vector<std::pair<std::string, std::string>>;

std::string ToLine(const Fit& fit) {
    std::string line;
    for (const auto& [slot, part] : fit) (((line += slot) += ':') += part) += ';';
    return line;
}

Fit ReadFit(std::string_view line) {
    Fit fit;
    for (std::string_view one : Split(line, ';'))
        if (const size_t colon = one.find(':'); colon != one.npos)
            fit.emplace_back(one.substr(0, colon), one.substr(colon + 1));
    return fit;
}

Fit FitOf(const BaseChange& base, const BaseObject& ship, const ItemType& hull) {
    Fit fit;
    for (const std::string& slot : hull.Slots) fit.emplace_back(slot, "");
    for (size_t i = 0; i < ship.Fitted.size() && i < ship.Slots.size(); ++i) {
        const auto place = std::ranges::find(fit, ship.Slots[i], &Fit::value_type::first);
        const BaseObject* part = base.Base.Find(ship.Fitted[i]);
        if (place != fit.end() && part && !IsNothing(part->Type)) place->second = part->Type;
    }
    return fit;
}

// Whether a booster improves a part. `one` has the categories that the booster improves, `other` has the part's
// categories. A booster without categories improves all parts.
bool BoostApplies(const std::vector<std::string>& one, const std::vector<std::string>& other) {
    return one.empty() || std::ranges::any_of(one, [&](const std::string& name) {
        return std::ranges::find(other, name) != other.end();
    });
}

struct TotalStats {
    int Mass = 0, Dps = 0, Armor = 0, Shield = 0, Speed = 0;
    std::string ShieldKind;
    int Recharge = 0, RechargeDelay = 0;
    // Types of the ships that this ship launches, separated by colons. The client adds their abilities to those of the
    // ship.
    std::string Launched = {};
};

TotalStats TotalStatsOf(const BaseChange& base, const ItemType& hull, const Fit& fit) {
    TotalStats sum{hull.Mass, hull.Dps, hull.Armor, hull.Shield, 0, hull.ShieldKind};
    double dps = 0, speed = 1;
    std::vector<const ItemType*> parts;
    for (const auto& [slot, part] : fit)
        if (const ItemType* type = base.Known.Find(part)) parts.push_back(type);
    for (const ItemType* type : parts) {
        double boost = 1;
        for (const ItemType* booster : parts)
            if (BoostApplies(booster->BoostKinds, type->BoostKinds)
                && BoostApplies(booster->BoostTypes, type->BoostTypes))
                boost += booster->DamageBoost;
        dps += type->Dps * boost;
        speed += type->SpeedBoost;
        sum.Mass += type->Mass;
        sum.Armor += type->Armor;
        sum.Shield += type->Shield;
        sum.Recharge += type->Recharge;
        sum.RechargeDelay = std::max(sum.RechargeDelay, type->RechargeDelay);
        if (!type->ShieldKind.empty()) sum.ShieldKind = type->ShieldKind;
        if (!type->Launches.empty()) sum.Launched += (sum.Launched.empty() ? "" : ":") + type->Launches;
    }
    sum.Dps += static_cast<int>(std::lround(dps));
    sum.Speed = static_cast<int>(std::lround(hull.Speed * speed));
    return sum;
}

void TellTotalStats(BaseChange& base, BaseObject& ship, const TotalStats& sum) {
    base.Set(ship, "mass", sum.Mass);
    base.Set(ship, "dps", sum.Dps);
    base.Set(ship, "spawnerTypes", sum.Launched);
    base.Set(ship, "armor_health", sum.Armor);
    base.Set(ship, "shield_health", sum.Shield);
    base.Set(ship, "shield_category", sum.ShieldKind);
    base.Set(ship, "shield_rechargeRate", static_cast<float>(sum.Recharge));
    base.Set(ship, "shield_rechargeDelay", static_cast<float>(sum.RechargeDelay));
    if (sum.Speed > 0) base.Set(ship, "speed", static_cast<float>(sum.Speed));
}

// The price of a design: the hull of a new ship, and the parts that the ship doesn't have yet. Spare parts of the
// player are used first and cost nothing.
struct Price {
    Amounts Cost;
    double Seconds = 0;
    std::vector<std::string> Spares = {};   // slots that get a spare part
    std::vector<std::string> Unknown = {};  // parts that the player can't make, since their research isn't done
};

void AddTo(Price& price, const ItemType& type) {
    price.Seconds += type.Seconds;
    for (const auto& [resource, amount] : type.Cost) {
        const auto found = std::ranges::find(price.Cost, resource, &Amounts::value_type::first);
        if (found == price.Cost.end()) price.Cost.emplace_back(resource, amount);
        else found->second += amount;
    }
}

Price PriceOf(const BaseChange& base, const ItemType& hull, const Fit& fit, const BaseObject* refitted) {
    Price price;
    if (!refitted) AddTo(price, hull);
    std::vector<std::string> owned;
    if (refitted)
        for (const auto& [slot, part] : FitOf(base, *refitted, hull)) owned.push_back(part);
    std::map<std::string, int> spares;
    for (const auto& [slot, part] : fit) {
        const std::string spare = "TOK_" + part;
        if (const auto own = std::ranges::find(owned, part); own != owned.end()) owned.erase(own);
        else if (base.Known.Find(spare) && spares[spare] < base.Available(spare)) {
            ++spares[spare];
            price.Spares.push_back(slot);
        } else if (const ItemType* type = base.Known.Find(part)) {
            AddTo(price, *type);
            if (!base.MayUse(*type)) price.Unknown.push_back(part);
        }
    }
    for (const auto& [spare, count] : spares)
        if (count > 0) price.Cost.emplace_back(spare, count);
    return price;
}

// Fits the parts of a design into the ship. Most parts are created, but reusable ones are taken from those that aren't
// fitted anywhere, or from `source`, the ship that this one replaces.
void Equip(BaseChange& base, BaseObject& ship, const Fit& fit, bool hasEmpty, const BaseObject* source = nullptr) {
    if (!source) source = ship.DraftOf ? base.Base.Find(ship.DraftOf) : &ship;
    std::vector<int> kept;
    for (size_t i = 0; i < ship.Fitted.size(); ++i) {
        const auto wanted = std::ranges::find(fit, ship.Slots[i], &Fit::value_type::first);
        const BaseObject* part = base.Base.Find(ship.Fitted[i]);  // null if the part has been recycled meanwhile
        if (part && (wanted == fit.end() || wanted->second == part->Type)) kept.push_back(part->Id);
    }
    const int draftOf = ship.DraftOf ? ship.Id : 0;
    const ItemType* holder = base.Known.Find(ship.DraftOf ? base.Base.Find(ship.DraftOf)->Type : ship.Type);
    const std::string_view nothing = holder && holder->IsModule() ? "EmptyModuleComponent" : "EmptyHullComponent";
    for (const auto& [slot, part] : fit) {
        const auto place = std::ranges::find(ship.Slots, slot);
        const size_t index = static_cast<size_t>(place - ship.Slots.begin());
        const BaseObject* old = place == ship.Slots.end() ? nullptr : base.Base.Find(ship.Fitted[index]);
        const std::string_view wanted = part.empty() ? nothing : std::string_view(part);
        if (old ? old->Type == wanted : part.empty() && !hasEmpty) continue;
        const int oldId = old && !IsReusable(base, old->Type) ? old->Id : 0;
        int partId = 0;
        if (IsReusable(base, wanted)) {
            std::vector<int> free = base.FreeParts(wanted, source);
            std::erase_if(free, [&](int id) { return std::ranges::find(kept, id) != kept.end(); });
            if (free.empty()) continue;
            kept.push_back(partId = free[0]);
        } else {
            BaseObject& made = base.Make(wanted);
            made.DraftOf = draftOf, made.Device = ship.Device;
            if (const ItemType* type = base.Known.Find(wanted); type && type->Charges > 0)
                made.Values = {{"numCharges", type->Charges}};
            AppendObject(base.Lines, made);
            partId = made.Id;
        }
        if (index < ship.Fitted.size()) ship.Fitted[index] = partId;
        else {
            ship.Slots.push_back(slot);
            ship.Fitted.push_back(partId);
        }
        AppendFitted(base.Lines, ship, index);
        if (oldId) base.Remove(oldId);
    }
}

// ---- Designing ----

bool IsRefit(const BaseObject& draft) { return draft.Type != "EditHullEquipment"; }

bool IsOfModule(const BaseObject& draft) { return draft.Type == "EditModuleEquipment"; }

const ItemType& HullOf(const BaseChange& base, const BaseObject& draft) {
    return *base.Known.Find(base.Base.Find(draft.DraftOf)->Type);
}

void TellPrice(BaseChange& base, BaseObject& draft) {
    const ItemType& hull = HullOf(base, draft);
    const Fit fit = FitOf(base, draft, hull);
    const BaseObject* source = base.Base.Find(draft.DraftOf);
    const Price price = PriceOf(base, hull, fit, IsRefit(draft) ? source : nullptr);
    for (const char* resource : {"Ore", "Rads", "Zyn", "Void", "Amber"}) {
        const auto found = std::ranges::find(price.Cost, resource, &Amounts::value_type::first);
        base.Set(draft, std::string("cost.") + resource + ".cost", found == price.Cost.end() ? 0 : found->second);
    }
    base.Set(draft, "cost.Time.cost", static_cast<int>(price.Seconds));
    base.Set(draft, "fullCost.Time.cost", static_cast<int>(price.Seconds));
    std::string tokens;
    for (const std::string& slot : price.Spares)
        (tokens += tokens.empty() ? "" : ";") += ToText(
            draft.Fitted[static_cast<size_t>(std::ranges::find(draft.Slots, slot) - draft.Slots.begin())]);
    base.Set(draft, "tokens", tokens);
    base.Set(draft, "changed", !IsRefit(draft) || fit != FitOf(base, *source, hull) ? 1 : 0);
    TellTotalStats(base, draft, TotalStatsOf(base, hull, fit));
}

void Draft(BaseChange& base, std::string_view kind, int sourceId, const Fit& fit) {
    DropDrafts(base.Base);
    BaseObject& draft = base.Make(kind);
    draft.DraftOf = sourceId, draft.Device = base.Base.Device;
    AppendObject(base.Lines, draft);
    base.Set(draft, "_inherits", ">/instances.base." + ToText(sourceId));
    Equip(base, draft, fit, true);
    TellPrice(base, draft);
    if (IsOfModule(draft)) {
        base.Tell('v', draft.Id, "e");
        base.Tell('v', draft.Id, "end");
    } else base.Tell('v', draft.Id, IsRefit(draft) ? "rh" : "eh");
}

bool Fits(std::string_view hull, std::string_view slot, const ItemType& part) {
    return std::ranges::find(part.FitsInto, slot.substr(0, 2)) != part.FitsInto.end()
        && (part.OnlyFor.empty() || std::ranges::find(part.OnlyFor, hull) != part.OnlyFor.end());
}

bool MayMake(const BaseChange& base, std::string_view hull, std::string_view slot, const ItemType& part) {
    return part.Filter == "Equipment" && !part.Cost.empty() && !part.IsReusable() && base.MayUse(part)
        && Fits(hull, slot, part);
}

// The parts that the player can make for this slot and that add firepower, armour or a shield. The strongest come
// first.
std::vector<std::string> PartsFor(const BaseChange& base, std::string_view hull, std::string_view slot) {
    std::vector<std::pair<int, std::string>> parts;
    for (const auto& [name, part] : base.Known.Types())
        if (const int strength = part.Dps + part.Armor + part.Shield;
            strength > 0 && !part.IsConditional && MayMake(base, hull, slot, part))
            parts.emplace_back(strength, name);
    std::ranges::stable_sort(parts, std::greater(), &decltype(parts)::value_type::first);
    std::vector<std::string> names;
    for (auto& [strength, name] : parts) names.push_back(std::move(name));
    return names;
}

// Returns the parts with which a new design begins. They are the same as in the newest armed ship with this hull. If
// there is no such ship, they are the best parts that the player can pay for and the ship can carry. One gun is always
// included, so the player sees its price.
Fit FitToBeginWith(BaseChange& base, std::string_view type) {
    const ItemType& hull = *base.Known.Find(type);
    Fit fit, last;
    for (const std::string& slot : hull.Slots) fit.emplace_back(slot, "");
    for (const BaseObject& ship : base.Base.Objects)
        if (ship.Type == type && !ship.DraftOf)
            if (const Fit parts = FitOf(base, ship, hull); TotalStatsOf(base, hull, parts).Dps > hull.Dps) last = parts;

    const auto isGun = [&](const std::string& part) { return base.Known.Find(part)->Dps > 0; };
    std::vector<std::pair<std::string*, std::vector<std::string>>> choices;
    for (size_t i = 0; i < fit.size(); ++i) {
        const std::string& slot = fit[i].first;
        const ItemType* before = last.empty() ? nullptr : base.Known.Find(last[i].second);
        if (before && MayMake(base, type, slot, *before)) choices.push_back({&fit[i].second, {last[i].second}});
        else if (last.empty() || before) choices.emplace_back(&fit[i].second, PartsFor(base, type, slot));
    }
    std::erase_if(choices, [](const auto& choice) { return choice.second.empty(); });
    std::ranges::stable_partition(choices, [&](const auto& choice) { return isGun(choice.second.front()); });
    bool isArmed = false;
    for (const auto& [place, parts] : choices)
        for (const std::string& part : parts) {
            *place = part;
            const bool isNeeded = !isArmed && isGun(part) && &part == &parts.back();
            if (TotalStatsOf(base, hull, fit).Mass <= hull.MaxMass
                && (isNeeded || base.CanPay(PriceOf(base, hull, fit, nullptr).Cost))) {
                isArmed |= isGun(part);
                break;
            }
            place->clear();
        }
    return fit;
}

const char* DesignNew(BaseChange& base, BaseObject& factory, const Words& values) {
    const ItemType* hull = base.Known.Find(values[0]);
    if (!hull || hull->Tag != "Hull" || hull->Cost.empty()) return "type";
    if (!base.MayUse(*hull)) return "need";
    const std::string key = "hull." + std::string(values[0]);
    int sourceId = NumberIn(factory.Values, key);  // the example of the hull, to which designs of new ships refer
    if (!base.Base.Find(sourceId)) {
        const BaseObject& example = base.Make(values[0]);
        AppendObject(base.Lines, example);
        sourceId = example.Id;
        base.Set(factory, key, ToText(sourceId));
    }
    Draft(base, "EditHullEquipment", sourceId, FitToBeginWith(base, values[0]));
    return nullptr;
}

const char* DesignRefit(BaseChange& base, BaseObject&, const Words& values) {
    int id = 0;
    const BaseObject* ship = FromText(values[0], id) ? base.Base.Find(id) : nullptr;
    if (const char* reason = WhyNotChangeShip(base, ship)) return reason;
    Draft(base, "RefitHullEquipment", id, FitOf(base, *ship, *base.Known.Find(ship->Type)));
    return nullptr;
}

const char* DesignModule(BaseChange& base, BaseObject& module, const Words&) {
    if (base.Known.Find(module.Type)->Slots.empty()) return "type";
    if (!module.Work.Tag.empty() || module.IsToPlace) return "busy";
    Draft(base, "EditModuleEquipment", module.Id, FitOf(base, module, *base.Known.Find(module.Type)));
    return nullptr;
}

const char* FitPart(BaseChange& base, BaseObject& draft, const Words& values) {
    const ItemType& hull = HullOf(base, draft);
    if (std::ranges::find(hull.Slots, values[0]) == hull.Slots.end()) return "slot";
    const bool isEmptied = IsNothing(values[1]);
    if (!isEmptied) {
        const ItemType* part = base.Known.Find(values[1]);
        if (!part || (part->Cost.empty() && !part->IsReusable())
            || !Fits(base.Base.Find(draft.DraftOf)->Type, values[0], *part))
            return "slot";
        Fit wanted = FitOf(base, draft, hull);
        std::ranges::find(wanted, values[0], &Fit::value_type::first)->second = values[1];
        const Price price = PriceOf(base, hull, wanted, IsRefit(draft) ? base.Base.Find(draft.DraftOf) : nullptr);
        if (std::ranges::find(price.Unknown, values[1]) != price.Unknown.end()) return "need";
    }
    Equip(base, draft, {{std::string(values[0]), isEmptied ? "" : std::string(values[1])}}, true);
    const Fit fit = FitOf(base, draft, hull);
    // All parts of this type are fitted elsewhere.
    if (IsReusable(base, values[1]) && std::ranges::find(fit, Fit::value_type(values[0], values[1])) == fit.end())
        return "gone";
    TellPrice(base, draft);
    return nullptr;
}

// ---- Building ----

// Whether the reusable parts of a design are still free. The player may have used them on another device.
bool HasReusableParts(const BaseChange& base, const Fit& fit, const BaseObject& source) {
    std::map<std::string_view, size_t> needed;
    return std::ranges::all_of(fit, [&](const auto& entry) {
        return !IsReusable(base, entry.second)
            || ++needed[entry.second] <= base.FreeParts(entry.second, &source).size();
    });
}

BaseObject* FreeFactory(BaseChange& base, const char*& reason) {
    reason = "gone";
    for (BaseObject& object : base.Base.Objects) {
        if (KindOf(base, object) != "ShipFactory" || object.IsToPlace) continue;
        if (object.Work.Tag.empty()) return &object;
        reason = "busy";
    }
    return nullptr;
}

// Parts of a module are built where the module stands, without a factory.
const char* BuildIntoModule(BaseChange& base, BaseObject& draft, const Words& values) {
    BaseObject& module = *base.Base.Find(draft.DraftOf);
    if (!module.Work.Tag.empty()) return "busy";
    const ItemType& type = HullOf(base, draft);
    const Fit fit = FitOf(base, draft, type);
    if (TotalStatsOf(base, type, fit).Mass > type.MaxMass) return "mass";
    if (!HasReusableParts(base, fit, module)) return "gone";
    const Price price = PriceOf(base, type, fit, &module);
    if (!price.Unknown.empty()) return "need";
    const char* refused = Buy(base, module, "concomp", price.Cost, price.Seconds, ToLine(fit), IsSet(values, 0));
    if (!refused) DropDrafts(base.Base);
    return refused;
}

void EndModuleParts(BaseChange& base, BaseObject& module, const Activity& work) {
    const Fit fit = ReadFit(work.About);
    const auto paint = std::ranges::find_if(fit, [](const auto& entry) { return entry.first.starts_with("MS"); });
    if (paint != fit.end()) base.Set(module, "skin", paint->second);
    Equip(base, module, fit, false);
    TellTotalStats(base, module, TotalStatsOf(base, *base.Known.Find(module.Type), fit));
    base.TellEnd(work, module.Id, "ec", module.Type);
}

// Lists the reusable parts that are reserved for a refit, each as "@ID;".
std::string PromiseParts(const BaseChange& base, const BaseObject& ship, const Fit& fit) {
    std::vector<std::string> has;
    for (int part : ship.Fitted) has.push_back(base.Base.Find(part)->Type);
    std::map<std::string, size_t> taken;
    std::string promised;
    for (const auto& [slot, part] : fit) {
        if (!IsReusable(base, part)) continue;
        if (const auto own = std::ranges::find(has, part); own != has.end()) has.erase(own);
        else if (const std::vector<int> free = base.FreeParts(part); taken[part] < free.size())
            promised += "@" + ToText(free[taken[part]++]) + ";";
    }
    return promised;
}

const char* Build(BaseChange& base, BaseObject& draft, const Words& values) {
    const char* reason = nullptr;
    BaseObject* factory = FreeFactory(base, reason);
    if (!factory) return reason;
    const ItemType& hull = HullOf(base, draft);
    const Fit fit = FitOf(base, draft, hull);
    const bool isRefit = IsRefit(draft), isInstant = IsSet(values, 0);
    if (isRefit)
        if (const char* why = WhyNotChangeShip(base, base.Base.Find(draft.DraftOf))) return why;
    if (TotalStatsOf(base, hull, fit).Mass > hull.MaxMass) return "mass";
    if (!HasReusableParts(base, fit, *base.Base.Find(draft.DraftOf))) return "gone";
    const Price price = PriceOf(base, hull, fit, isRefit ? base.Base.Find(draft.DraftOf) : nullptr);
    if (!price.Unknown.empty()) return "need";  // the player has used up a spare part that the design needs
    if (!base.CanPay(AddCoinsIfInstant(base, price.Cost, price.Seconds, isInstant))) return "res";

    const int shipId = isRefit ? draft.DraftOf : base.Make(base.Base.Find(draft.DraftOf)->Type).Id;
    // Sent before the ship, so the client knows that the ship isn't finished yet.
    base.Set(*factory, "isConstructingRefit", isRefit ? 1 : 0);
    base.Set(*factory, "constructingId", shipId);
    if (!isRefit) {
        BaseObject& ship = *base.Base.Find(shipId);
        ship.Values = {{"health", 1.f}};
        AppendObject(base.Lines, ship);
        Equip(base, ship, fit, false);
        TellTotalStats(base, ship, TotalStatsOf(base, hull, fit));
    }
    base.Set(*factory, "constructing", ">/instances.base." + ToText(shipId));
    if (!isRefit) base.Set(*factory, "lastHullId", base.Base.Find(shipId)->Type);
    std::string about = ToText(shipId) + ";" + ToLine(fit);
    if (isRefit) about += PromiseParts(base, *base.Base.Find(shipId), fit);
    const char* refused = Buy(
        base, *factory, isRefit ? "refitship" : "conship", price.Cost, price.Seconds, about, isInstant);
    SendReservedParts(base, *factory);
    DropDrafts(base.Base);
    if (BaseObject* fleet = FleetOf(base.Base, shipId)) TellFleet(base, *fleet);
    return refused;
}

int ShipIn(const Activity& work) {
    int id = 0;
    return FromText(std::string_view(work.About).substr(0, work.About.find(';')), id) ? id : 0;
}

void Release(BaseChange& base, BaseObject& factory) {
    base.Set(factory, "constructingId", 0);
    base.Set(factory, "isConstructingRefit", 0);
}

void EndShip(BaseChange& base, BaseObject& factory, const Activity& work) {
    BaseObject* ship = base.Base.Find(ShipIn(work));
    if (!ship) return Release(base, factory);
    if (work.Tag == "refitship") {
        const ItemType& hull = *base.Known.Find(ship->Type);
        const Fit fit = ReadFit(work.About);
        Equip(base, *ship, fit, false);
        TellTotalStats(base, *ship, TotalStatsOf(base, hull, fit));
    }
    base.TellEnd(work, factory.Id, "cc", ToText(ship->Id));
    if (work.Tag == "conship") base.ChangeAmountOf(ship->Type, 1);
    Release(base, factory);
    if (BaseObject* fleet = FleetOf(base.Base, ship->Id)) TellFleet(base, *fleet);
}

void RemoveShip(BaseChange& base, int id) {
    const std::vector<int> parts = base.Base.Find(id)->Fitted;
    for (int part : parts)
        if (const BaseObject* object = base.Base.Find(part); object && !IsReusable(base, object->Type))
            base.Remove(part);
    base.Remove(id);
}

void UndoShip(BaseChange& base, BaseObject& factory, const Activity& work) {
    if (work.Tag == "conship" && base.Base.Find(ShipIn(work))) RemoveShip(base, ShipIn(work));
    Release(base, factory);
    if (BaseObject* fleet = FleetOf(base.Base, ShipIn(work))) TellFleet(base, *fleet);
}

const char* Leave(BaseChange& base, BaseObject&, const Words&) { return DropDrafts(base.Base), nullptr; }

// ---- Scrapping ----

const char* AskScrap(BaseChange& base, BaseObject& ship, const Words&) {
    if (const char* reason = WhyNotChangeShip(base, &ship)) return reason;
    base.Tell('v', ship.Id, "srd");
    return nullptr;
}

const char* Scrap(BaseChange& base, BaseObject& ship, const Words&) {
    if (const char* reason = WhyNotChangeShip(base, &ship)) return base.TellAgain(ship), reason;
    for (const auto& [what, amount] : base.Known.Find(ship.Type)->Refund) base.Refund(what, amount);
    base.ChangeAmountOf(ship.Type, -1);
    BaseObject* fleet = FleetOf(base.Base, ship.Id);
    if (fleet) PutIntoFleet(base, *fleet, ship.Id, 0);
    DropDraftsOf(base.Base, ship.Id);
    base.Tell('v', ship.Id, "d");  // for the player's other devices, as this one has removed the ship already
    RemoveShip(base, ship.Id);
    return nullptr;
}

// ---- The next mark of a hull: "u,TOKEN" ----

const char* UpgradeShip(BaseChange& base, BaseObject& old, const Words& values) {
    if (const char* reason = WhyNotChangeShip(base, &old)) return reason;
    int token = 0;
    const BaseObject* kit = FromText(values[0], token) ? base.Base.Find(token) : base.Base.Find(values[0]);
    const ItemType* type = kit ? base.Known.Find(kit->Type) : nullptr;
    const ItemType* next = type ? base.Known.Find(type->Product) : nullptr;
    if (!next || next->Tag != "Hull" || base.Known.Find(old.Type)->UpgradesTo != type->Product) return "type";
    DropDraftsOf(base.Base, old.Id);
    BaseObject& ship = base.Make(type->Product);
    base.Pay({{kit->Type, 1}});
    ship.Values = {{"health", HealthOf(old)}, {"xp", Value(int64_t{NumberIn(old.Values, "xp")})}};
    AppendObject(base.Lines, ship);
    const Fit fit = FitOf(base, old, *next);  // the next version of a hull has all slots of the present one
    Equip(base, ship, fit, false, &old);
    TellTotalStats(base, ship, TotalStatsOf(base, *next, fit));
    base.ChangeAmountOf(old.Type, -1);
    base.ChangeAmountOf(ship.Type, 1);
    base.Tell('v', ship.Id, "u", old.Id);
    if (BaseObject* fleet = FleetOf(base.Base, old.Id)) PutIntoFleet(base, *fleet, old.Id, ship.Id);
    RemoveShip(base, old.Id);
    return nullptr;
}

constexpr OrderHandler SHIP_ORDERS[] = {
    // clang-format off
    {"ShipFactory", "e", 1, &DesignNew}, {"ShipFactory", "f", 1, &DesignRefit}, {"ShipFactory", "fm", 1, &DesignRefit},
    {"EditHullEquipment", "e", 2, &FitPart}, {"RefitHullEquipment", "e", 2, &FitPart}, {"EditHullEquipment", "y", 0, &Build},
    {"RefitHullEquipment", "y", 0, &Build}, {"EditHullEquipment", "c", 0, &Leave}, {"RefitHullEquipment", "c", 0, &Leave},
    {"Hull", "rd", 0, &AskScrap}, {"Hull", "r", 0, &Scrap}, {"Hull", "u", 1, &UpgradeShip},
    {"Module", "e", 0, &DesignModule}, {"EditModuleEquipment", "e", 2, &FitPart}, {"EditModuleEquipment", "y", 0, &BuildIntoModule},
    {"EditModuleEquipment", "c", 0, &Leave},
    // clang-format on
};
constexpr WorkHandler SHIP_WORKS[] = {
    {"conship", &EndShip, &UndoShip}, {"refitship", &EndShip, &UndoShip}, {"concomp", &EndModuleParts}};

}  // namespace

const HandlerTables SHIP_HANDLERS{SHIP_ORDERS, SHIP_WORKS};

const char* WhyNotChangeShip(const BaseChange& base, const BaseObject* ship) {
    // A hull without slots is only the mark for an empty place in a fleet.
    if (!ship || KindOf(base, *ship) != "Hull" || base.Known.Find(ship->Type)->Slots.empty() || ship->DraftOf
        || IsExample(base.Base, ship->Id))
        return "gone";
    if (IsBeingBuilt(base.Base, ship->Id)) return "busy";
    const BaseObject* fleet = FleetOf(base.Base, ship->Id);
    return fleet && !IsAtHome(*fleet) ? "out" : nullptr;
}

static Fit FitIn(const std::vector<std::string>& ship) {
    Fit fit;
    for (const std::string& part : std::span(ship).subspan(1))
        if (const size_t colon = part.find(':'); colon != part.npos)
            fit.emplace_back(part.substr(0, colon), part.substr(colon + 1));
    return fit;
}

bool MayBuild(const BaseChange& base, const std::vector<std::string>& ship) {
    const auto may = [&](std::string_view name) {
        const ItemType* type = base.Known.Find(name);
        return type && base.MayUse(*type);
    };
    return !ship.empty() && may(ship[0])
        && std::ranges::all_of(FitIn(ship), [&](const auto& slot) { return may(slot.second); });
}

Amounts CostOf(const BaseChange& base, const std::vector<std::string>& ship) {
    Price price;
    AddTo(price, *base.Known.Find(ship[0]));
    for (const auto& [slot, part] : FitIn(ship)) AddTo(price, *base.Known.Find(part));
    return price.Cost;
}

void AddShip(BaseChange& base, const std::vector<std::string>& ship) {
    BaseObject& made = base.Make(ship[0]);
    made.Values = {{"health", 1.f}};
    AppendObject(base.Lines, made);
    const Fit fit = FitIn(ship);
    Equip(base, made, fit, false);
    TellTotalStats(base, made, TotalStatsOf(base, *base.Known.Find(ship[0]), fit));
    base.ChangeAmountOf(ship[0], 1);
}

void TellShips(BaseChange& base) {
    for (BaseObject& ship : base.Base.Objects)
        if (const ItemType* hull = base.Known.Find(ship.Type);
            hull && hull->Tag == "Hull" && !IsExample(base.Base, ship.Id))
            TellTotalStats(base, ship, TotalStatsOf(base, *hull, FitOf(base, ship, *hull)));
}

void SendReservedParts(BaseChange& base, const BaseObject& factory) {
    std::string ids;
    for (int part : ReservedParts(factory)) (ids += ids.empty() ? "" : ";") += ToText(part);
    if (!ids.empty()) base.Tell('v', factory.Id, "pcu", ids);
}

void DropDrafts(Base& base) {
    std::erase_if(
        base.Objects, [&](const BaseObject& object) { return object.DraftOf && object.Device == base.Device; });
}

void DropDraftsOf(Base& base, int id) {
    std::vector<int> gone;  // the IDs of the object's drafts, whose parts are removed, too
    for (const BaseObject& object : base.Objects)
        if (object.DraftOf == id) gone.push_back(object.Id);
    std::erase_if(base.Objects, [&](const BaseObject& object) {
        return std::ranges::count(gone, object.Id) || std::ranges::count(gone, object.DraftOf);
    });
}

bool IsExample(const Base& base, int id) {
    return std::ranges::any_of(base.Objects, [id](const BaseObject& object) {
        return std::ranges::any_of(object.Values,
            [id](const auto& value) { return value.first.starts_with("hull.") && value.second.Text() == ToText(id); });
    });
}

bool IsBeingBuilt(const Base& base, int id) {
    return std::ranges::any_of(base.Objects, [id](const BaseObject& object) {
        return (object.Work.Tag == "conship" || object.Work.Tag == "refitship") && ShipIn(object.Work) == id;
    });
}

}  // namespace qd::server
