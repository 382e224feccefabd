#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "Platform/Base/Clock.h"
#include <cmath>

namespace qd::server {
namespace {

// ---- Crafting ----

const char* Craft(BaseChange& base, BaseObject& workshop, const Words& values) {
    const ItemType* recipe = base.Known.Find(values[0]);
    if (!recipe || recipe->Tag != "Recipe") return "type";
    if (!base.MayUse(*recipe)) return "need";
    if (!workshop.Work.Tag.empty() || workshop.IsToPlace) return "busy";
    const bool isInstant = IsSet(values, 1);
    const double seconds = base.SecondsWithDiscount("craft", recipe->Seconds);
    if (!base.CanPay(AddCoinsIfInstant(base, recipe->Cost, seconds, isInstant))) return "res";
    base.Set(workshop, "craftingRecipe", values[0]);
    return Buy(base, workshop, "craft", recipe->Cost, seconds, values[0], isInstant);
}

void EndCraft(BaseChange& base, BaseObject& workshop, const Activity& work) {
    const ItemType* recipe = base.Known.Find(work.About);
    if (!recipe) return;
    base.Grant(recipe->Product, 1);
    base.NoteToday(recipe->Tag);
    base.TellEnd(work, workshop.Id, "crf", recipe->Product);
    if (const BaseObject* made = base.Base.Find(recipe->Product);
        made && base.Known.Find(made->Type)->Tag == "MysteryBox")
        base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', workshop.Id, "mbrc", made->Id);
}

// ---- Scrapping what is held ----

const char* AskScrapItem(BaseChange& base, BaseObject& item, const Words&) {
    base.Tell('v', item.Id, "trd");
    return nullptr;
}

bool TakeHeld(BaseChange& base, std::string_view name, int count) {
    const ItemType* type = base.Known.Find(name);
    if (!type || count < 1 || !base.Base.Find(name)) return false;
    if (type->IsStack() || type->IsReusable()) {
        if (base.Available(name) < count) return false;
        base.Pay({{std::string(name), count}});
        return true;
    }
    if (type->Tag != "TimeToken" || base.AmountOf(name) < count) return false;
    for (int i = 0; i < count; ++i) {
        const int id = base.Base.Find(name)->Id;
        base.Tell('v', id, "d");
        base.Remove(id);
    }
    base.ChangeAmountOf(std::string(name), -count);
    return true;
}

const char* ScrapItem(BaseChange& base, BaseObject& item, const Words& values) {
    int count = 1;
    if (!values.empty() && !FromText(values[0], count)) return "unknown";
    const std::string name = item.Type;  // `TakeHeld` may remove the object
    if (!TakeHeld(base, name, count)) return "gone";
    for (const auto& [resource, amount] : base.Known.Find(name)->Refund) base.Refund(resource, amount * count);
    return nullptr;
}

// "sri,TYPE,RESOURCE,COUNT" recycles items for a resource that the player has chosen.
const char* ScrapFor(BaseChange& base, BaseObject&, const Words& values) {
    int count = 0;
    const ItemType* type = base.Known.Find(values[0]);
    if (!type || !FromText(values[2], count)) return "gone";
    // An item without a refund of its own is worth as much as its `Product`.
    const ItemType* part = type->Refund.empty() ? base.Known.Find(type->Product) : type;
    if (!part) return "type";
    const auto refund = std::ranges::find(part->Refund, values[1], &Amounts::value_type::first);
    if (refund == part->Refund.end()) return "type";
    if (!TakeHeld(base, values[0], count)) return "gone";
    base.Refund(refund->first, refund->second * count);
    return nullptr;
}

// ---- Boxes. What is in one is settled when it is opened, and comes when the player takes it. ----

void RollBox(const BaseChange& base, std::string_view box, Won& won) {
    for (const auto& [type, count] : Roll(base, base.Known.InBox(box), Random::Shared(), won)) won[type] += count;
}

// How many more of an item the player can use: for a blueprint, the number of missing pieces.
int MostOfUse(const BaseChange& base, const std::string& name, const Won& won) {
    const ItemType* type = base.Known.Find(name);
    if (!type) return 0;
    if (type->Tag != "Blueprint") return std::numeric_limits<int>::max();
    const BaseObject* blueprint = base.Base.Find(name);
    const auto more = won.find(name);
    const int pieces = (blueprint ? NumberIn(blueprint->Values, "curPieces") : 0)
        + (more == won.end() ? 0 : more->second);
    return base.AmountOf(name) > 0 ? 0 : std::max(type->Pieces - pieces, 0);
}

bool IsOfUse(const BaseChange& base, const std::string& name, const Won& won) { return MostOfUse(base, name, won) > 0; }

void Take(BaseChange& base, const Won& won) {
    for (const auto& [type, count] : won) base.Grant(type, count);
}

const char* OpenBox(BaseChange& base, BaseObject& box, const Words&) {
    if (box.Work.About.empty()) {
        Won won;
        RollBox(base, box.Type, won);
        if (won.empty()) return "gone";
        box.Work.About = ToLine(won);
    }
    base.Tell('v', box.Id, "mo", box.Work.About);
    return nullptr;
}

const char* TakeFromBox(BaseChange& base, BaseObject& box, const Words&) {
    if (box.Work.About.empty()) return "over";
    Won won;
    ReadLine(std::exchange(box.Work.About, {}), won);
    Take(base, won);
    base.Pay({{box.Type, 1}});
    return nullptr;
}

const char* DropBox(BaseChange& base, BaseObject& box, const Words&) { return base.Remove(box.Id), nullptr; }

// Opens up to `most` boxes of a kind and takes all that is in them. Returns how many it has opened.
int OpenAll(BaseChange& base, std::string_view id, int most, Won& won) {
    int number = 0;
    BaseObject* box = FromText(id, number) ? base.Base.Find(number) : nullptr;
    if (!box || KindOf(base, *box) != "MysteryBox") return 0;
    const std::string type = box->Type;
    const int count = std::min(base.Available(type), most);
    if (count < 1) return 0;
    int opened = 0;
    // The player has opened one of these boxes before, but hasn't taken its content.
    if (!box->Work.About.empty()) {
        ReadLine(std::exchange(box->Work.About, {}), won);
        ++opened;
    }
    for (; opened < count; ++opened) RollBox(base, type, won);
    base.Pay({{type, count}});
    return count;
}

// "cab ID,ID": opens all boxes of the same kinds as the boxes with these IDs
const char* OpenAllBoxes(BaseChange& base, BaseObject&, const Words& values) {
    Won won;
    std::string opened;
    int failed = 0;
    for (std::string_view id : Split(values[0], ',')) {
        if (OpenAll(base, id, std::numeric_limits<int>::max(), won)) (opened += opened.empty() ? "" : ";") += id;
        else ++failed;
    }
    Take(base, won);
    base.Tell("cab", opened, failed, ToLine(won));
    return nullptr;
}

const char* OpenSomeBoxes(BaseChange& base, BaseObject&, const Words& values) {  // "cmb COUNT ID": open several boxes
    Won won;
    int count = 0;
    if (!FromText(values[0], count) || count < 1) return "unknown";
    const int opened = OpenAll(base, values[1], count, won);
    Take(base, won);
    base.Tell("cmb", opened, ToLine(won), count - opened);
    return nullptr;
}

const char* ShowBox(BaseChange& base, BaseObject&, const Words& values) {  // "my TYPE": show what a box can contain
    std::string always, random;
    std::vector<BoxItem> items;  // without items that the player can't get any more
    std::ranges::copy_if(base.Known.InBox(values[0]), std::back_inserter(items),
        [&](const BoxItem& item) { return IsOfUse(base, item.Type, {}); });
    for (const BoxItem& item : items) {
        const bool isAlone = std::ranges::count(items, item.Group, &BoxItem::Group) == 1;
        std::string& list = isAlone ? always : random;
        list += fmt::format("{}{}:{}:{}:{}", list.empty() ? "" : ";", item.Type, item.Least, item.Most, item.Group);
    }
    base.Tell('v', -1, "my", values[0], items.empty() ? 0 : 1, always, random);
    return nullptr;
}

// ---- Time tokens: "t,WORK,TOKEN" ----

const char* Shorten(BaseChange& base, BaseObject& object, const Words& values) {
    int id = 0;
    BaseObject* token = FromText(values[1], id) ? base.Base.Find(id) : nullptr;
    const ItemType* type = token ? base.Known.Find(token->Type) : nullptr;
    if (!type || type->Tag != "TimeToken") return "gone";
    if (object.Work.Tag.empty() || object.Work.Tag != values[0]) return "over";
    if (type->Queue != object.Work.Tag) return "type";
    base.Tell('v', id, "d");
    base.ChangeAmountOf(token->Type, -1);
    base.Remove(id);
    const int64_t now = Clock::UnixMilliseconds();
    object.Work.End = std::max(object.Work.End - static_cast<int64_t>(type->Reduction * 1000), now);
    const double left = static_cast<double>(object.Work.End - now) / 1000;
    base.Tell("aa", object.Id, object.Work.Tag, static_cast<int>(std::ceil(left)));
    if (left <= 0) End(base, object);
    return nullptr;
}

// ---- For coins ----

const char* CompleteBlueprint(BaseChange& base, BaseObject&, const Words& values) {  // "bp TYPE": complete a blueprint
    const BaseObject* blueprint = base.Base.Find(values[0]);
    const ItemType* type = base.Known.Find(values[0]);
    if (!blueprint || !type || type->Tag != "Blueprint") return "gone";
    const int missing = type->Pieces - NumberIn(blueprint->Values, "curPieces");
    if (missing <= 0) return "over";
    const Amounts coins{{"Coins", missing * Definitions::COINS_A_PIECE}};
    if (!base.CanPay(coins)) return "res";
    base.Pay(coins);
    base.Grant(values[0], missing);
    return nullptr;
}

// "dp TYPE": buys something that other items need, such as repair drones
const char* BuyNeed(BaseChange& base, BaseObject&, const Words& values) {
    const ItemType* type = base.Known.Find(values[0]);
    if (!type || type->Tag != "Dependency" || type->Cost.empty()) return "type";
    if (base.AmountOf(values[0]) > 0) return "done";
    if (!base.CanPay(type->Cost)) return "res";
    base.Pay(type->Cost);
    base.SetAmountOf(std::string(values[0]), "cur", 1);
    TellLimits(base);
    return nullptr;
}

// ---- Missing resources: the player may buy them, then the order is given again ----

int CoinsForLacking(const BaseChange& base) {  // the price in coins of what is missing; 0: coins can't replace it
    double total = 0;
    for (const auto& [name, missing] : base.Lacking) {
        const ItemType* type = base.Known.Find(name);
        if (!type || type->Tag != "Resource") return 0;
        total += missing;
    }
    return Definitions::CoinsForResources(total);
}

const char* OrOffer(BaseChange& base, std::string_view purchaserType, const std::string& line) {
    const char* reason = RunOrder(base, line);
    if (!reason || std::string_view(reason) != "res") return reason;
    BaseObject* offer = base.Base.Find("BuyBulkResources");
    const int coins = CoinsForLacking(base);
    if (!offer || coins == 0) return reason;
    int total = 0;
    for (const auto& [name, missing] : base.Lacking) total += missing;
    offer->Work.About = line;
    base.Set(*offer, "resCost", coins);
    base.Set(*offer, "totalRes", total);
    base.Set(*offer, "purchaserType", ">!/objects." + std::string(purchaserType));
    base.Tell('v', offer->Id, "bps");
    return nullptr;
}

const char* AcceptOffer(BaseChange& base, BaseObject& offer, const Words&) {
    const std::string line = std::exchange(offer.Work.About, {});
    if (line.empty()) return "over";
    const char* reason = RunOrder(base, line);
    if (!reason || std::string_view(reason) != "res") return reason;
    const Amounts missing = base.Lacking, coins{{"Coins", CoinsForLacking(base)}};
    // The player never pays more than the price that the client has shown.
    if (coins[0].second == 0 || coins[0].second > NumberIn(offer.Values, "resCost") || !base.CanPay(coins))
        return "res";
    base.Pay(coins);
    base.Give(missing);
    return RunOrder(base, line);
}

const char* DeclineOffer(BaseChange&, BaseObject& offer, const Words&) { return offer.Work.About.clear(), nullptr; }

const char* OfferForEdit(BaseChange& base, BaseObject& draft, const Words&) {
    return OrOffer(base, base.Base.Find(draft.DraftOf)->Type, fmt::format("c {} y,0", draft.Id));
}

const char* OfferForUpgrade(BaseChange& base, BaseObject& module, const Words&) {
    return OrOffer(base, module.Type, fmt::format("c {} u", module.Id));
}

const char* OfferForModule(BaseChange& base, BaseObject&, const Words& values) {
    return OrOffer(base, values[0], fmt::format("n {}", values[0]));
}

const char* OfferForResearch(BaseChange& base, BaseObject& lab, const Words& values) {
    return OrOffer(base, values[0], fmt::format("c {} b,{}", lab.Id, values[0]));
}

const char* OfferForCraft(BaseChange& base, BaseObject& workshop, const Words& values) {
    return OrOffer(base, values[0], fmt::format("c {} crf,{},0", workshop.Id, values[0]));
}

const char* OfferForRepair(BaseChange& base, BaseObject& yard, const Words& values) {
    return OrOffer(base, yard.Type, fmt::format("c {} f,{},0", yard.Id, values[0]));
}

constexpr OrderHandler ITEM_ORDERS[] = {
    // clang-format off
    {"Workshop", "crf", 1, &Craft}, {"Workshop", "prc", 1, &OfferForCraft}, {"Workshop", "sri", 3, &ScrapFor}, {"Workshop", "st", 3, &ScrapFor},
    {"Consumable", "rd", 0, &AskScrapItem}, {"Consumable", "r", 0, &ScrapItem}, {"TimeToken", "rd", 0, &AskScrapItem}, {"TimeToken", "r", 0, &ScrapItem},
    {"MysteryBox", "o", 0, &OpenBox}, {"MysteryBox", "cla", 0, &TakeFromBox}, {"MysteryBox", "r", 0, &DropBox},
    {"", "cab", 1, &OpenAllBoxes}, {"", "cmb", 2, &OpenSomeBoxes}, {"", "my", 1, &ShowBox},
    {"*", "t", 2, &Shorten}, {"", "bp", 1, &CompleteBlueprint}, {"", "dp", 1, &BuyNeed},
    {"BuyBulkResources", "y", 0, &AcceptOffer}, {"BuyBulkResources", "c", 0, &DeclineOffer},
    {"EditHullEquipment", "pr", 0, &OfferForEdit}, {"RefitHullEquipment", "pr", 0, &OfferForEdit}, {"EditModuleEquipment", "pr", 0, &OfferForEdit},
    {"Module", "pr", 0, &OfferForUpgrade}, {"", "nr", 1, &OfferForModule}, {"Research", "prr", 1, &OfferForResearch}, {"Academy", "prr", 1, &OfferForResearch},
    {"RepairYard", "prf", 1, &OfferForRepair},
    // clang-format on
};
constexpr WorkHandler ITEM_WORKS[] = {{"craft", &EndCraft}};

}  // namespace

const HandlerTables ITEM_HANDLERS{ITEM_ORDERS, ITEM_WORKS};

Amounts Roll(const BaseChange& base, std::span<const BoxItem> items, Random& random, const Won& won) {
    std::map<int, std::vector<const BoxItem*>> groups;
    for (const BoxItem& item : items)
        if (IsOfUse(base, item.Type, won)) groups[item.Group].push_back(&item);
    Amounts rolled;
    for (const auto& [group, choice] : groups) {
        const BoxItem& item = *choice[static_cast<size_t>(random.Range(0, static_cast<int>(choice.size())))];
        rolled.emplace_back(
            item.Type, std::min(random.Range(item.Least, item.Most + 1), MostOfUse(base, item.Type, won)));
    }
    return rolled;
}

}  // namespace qd::server
