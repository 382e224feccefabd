#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/Ships.h"
#include "Platform/Base/Clock.h"

namespace qd::server {
namespace {

// The same word can mean different orders for different kinds of objects. The first order that fits is used, so the
// sequence of these tables matters.
const HandlerTables* const ALL_HANDLERS[] = {&MODULE_HANDLERS, &RESEARCH_HANDLERS, &FLEET_HANDLERS, &SHIP_HANDLERS,
    &ITEM_HANDLERS, &MISSION_HANDLERS, &RAID_HANDLERS, &INVITE_HANDLERS, &FIGHT_HANDLERS, &BOOKMARK_HANDLERS,
    &BLITZ_HANDLERS, &HUNT_HANDLERS, &ACTIVITY_HANDLERS};

const WorkHandler* FindWorkHandler(std::string_view tag) {
    for (const HandlerTables* handlers : ALL_HANDLERS)
        for (const WorkHandler& work : handlers->Works)
            if (work.Tag == tag) return &work;
    return nullptr;
}

// ---- What all that takes time has in common ----

const char* Cancel(BaseChange& base, BaseObject& object, const Words& values) {
    if (object.Work.Tag.empty() || object.Work.Tag != values[0]) return "over";
    const Activity work = std::exchange(object.Work, {});
    base.Tell("ac", object.Id, work.Tag);
    base.Give(work.Paid);
    if (const WorkHandler* row = FindWorkHandler(work.Tag); row && row->Undo) row->Undo(base, object, work);
    return nullptr;
}

const char* Hurry(BaseChange& base, BaseObject& object, const Words& values) {
    if (object.Work.Tag.empty() || object.Work.Tag != values[0]) return "over";
    const Amounts coins{
        {"Coins", base.Known.CoinsFor(static_cast<double>(object.Work.End - Clock::UnixMilliseconds()) / 1000)}};
    if (!base.CanPay(coins)) return "res";
    base.Pay(coins);
    base.Tell("aa", object.Id, object.Work.Tag, 0);
    End(base, object);
    return nullptr;
}

// Tells the client what the player would get back for cancelling.
const char* AskCancel(BaseChange& base, BaseObject& object, const Words&) {
    if (object.Work.Tag.empty()) return "over";
    // Includes zeros, which replace the numbers of an earlier answer.
    for (const std::string_view resource : STORED) {
        const auto paid = std::ranges::find(object.Work.Paid, resource, &Amounts::value_type::first);
        base.Tell('i', object.Id, "cancelRefundCost." + std::string(resource),
            paid == object.Work.Paid.end() ? 0 : paid->second);
    }
    base.Tell('v', object.Id, "mcd");
    return nullptr;
}

constexpr OrderHandler COMMON[] = {{"*", "c", 1, &Cancel}, {"*", "a", 1, &Hurry}, {"*", "cr", 0, &AskCancel}};

// ---- Finding the row ----

bool Takes(const BaseChange& base, const BaseObject& object, const OrderHandler& order) {
    if (order.ObjectKind == "*" || order.ObjectKind == KindOf(base, object)) return true;
    const ItemType* type = base.Known.Find(object.Type);
    return order.ObjectKind == "Module" && type && type->IsModule();
}

const char* ObeyWith(BaseChange& base, BaseObject& object, const Words& words) {
    const Words values(words.begin() + 1, words.end());
    const auto run = [&](std::span<const OrderHandler> orders, const char*& reason) {
        for (const OrderHandler& order : orders) {
            if (order.Word != words[0] || values.size() < order.MinValues || order.ObjectKind.empty()
                || !Takes(base, object, order))
                continue;
            reason = order.Run(base, object, values);
            return true;
        }
        return false;
    };
    const char* reason = nullptr;
    for (const HandlerTables* handlers : ALL_HANDLERS)
        if (run(handlers->Orders, reason)) return reason;
    return run(COMMON, reason) ? reason : "unknown";
}

const OrderHandler* FindOrderForBase(std::string_view word) {
    for (const HandlerTables* handlers : ALL_HANDLERS)
        for (const OrderHandler& order : handlers->Orders)
            if (order.ObjectKind.empty() && order.Word == word) return &order;
    return nullptr;
}

int MostAt(const BaseChange& base, const ItemType& type, int bridgeLevel) {
    if (!type.IsModule()) return type.Max;
    // The level of the bridge decides how many modules the player can have. A bridge that is being built or upgraded
    // counts with its new level.
    if (type.Tag == "Outpost") bridgeLevel = std::max(bridgeLevel, type.Level);
    int most = type.Most.empty() ? 0 : type.Most[std::min(static_cast<size_t>(bridgeLevel), type.Most.size()) - 1];
    // Buildings that were upgraded from this type count as well.
    for (const ItemType* next = &type; !next->UpgradesTo.empty(); next = base.Known.Find(next->UpgradesTo))
        most -= base.AmountOf(next->UpgradesTo);
    return std::max(most, 0);
}

}  // namespace

std::string_view KindOf(const BaseChange& base, const BaseObject& object) {
    const ItemType* type = base.Known.Find(object.Type);
    return type ? std::string_view(type->Tag) : object.Type;
}

void End(BaseChange& base, BaseObject& object) {
    const Activity work = std::exchange(object.Work, {});
    if (const WorkHandler* row = FindWorkHandler(work.Tag)) row->End(base, object, work);
}

const char* RunOrder(BaseChange& base, std::string_view line) {
    const Words words = Split(line, ' ');
    int id = 0;
    if (words[0] != "c") {
        BaseObject nobody;
        const OrderHandler* order = FindOrderForBase(words[0]);
        return order && words.size() > order->MinValues
            ? order->Run(base, nobody, Words(words.begin() + 1, words.end()))
            : "unknown";
    }
    if (words.size() != 3 || !FromText(words[1], id)) return "unknown";
    BaseObject* object = base.Base.Find(id);
    if (object) return ObeyWith(base, *object, Split(words[2], ','));
    // Clients send these orders by themselves, also for objects that have just gone.
    static constexpr std::string_view UNASKED[] = {"exit", "uas", "uao", "tlcpr"};
    return std::ranges::count(UNASKED, words[2]) ? nullptr : "gone";
}

std::string WithBlanks(std::string_view word) {
    std::string text(word);
    std::ranges::replace(text, '_', ' ');
    return text;
}

Amounts AddCoinsIfInstant(const BaseChange& base, Amounts cost, double seconds, bool isInstant) {
    if (isInstant) cost.emplace_back("Coins", base.Known.CoinsFor(seconds));
    return cost;
}

const char* Buy(BaseChange& base, BaseObject& object, std::string_view tag, const Amounts& cost, double seconds,
    std::string_view about, bool isInstant) {
    const Amounts price = AddCoinsIfInstant(base, cost, seconds, isInstant);
    if (!base.CanPay(price)) return "res";
    base.Pay(price);
    if (!isInstant && seconds > 0) {
        base.Begin(object, tag, seconds, about, cost);
        return nullptr;
    }
    object.Work = {std::string(tag), 0, 0, std::string(about), {}};
    End(base, object);
    return nullptr;
}

void TellLimits(BaseChange& base) {
    const int level = base.BridgeLevel();
    int storage = 0;
    for (const BaseObject& object : base.Base.Objects)
        if (const ItemType* type = base.Known.Find(object.Type);
            type && !object.IsToPlace && object.Work.Tag != "build")
            storage += type->Storage;
    for (const auto& [name, type] : base.Known.Types()) {
        if (type.Tag == "Resource") {
            if (BaseObject* resource = base.Base.Find(name); resource && NumberIn(resource->Values, "max") != storage)
                base.Set(*resource, "max", storage);
            continue;
        }
        if (type.Tag == "Recipe" && base.AmountOf(name) != base.MayUse(type))
            base.SetAmountOf(name, "cur", base.MayUse(type));
        if (type.Tag == "Blueprint" || (type.Cost.empty() && type.Tag != "Formation")) continue;
        const int most = MostAt(base, type, level),
                  mayUse = base.MayUse(type) && !(type.Tag == "Tech" && base.AmountOf(name) > 0);
        const bool isNew = type.IsModule()
            && std::ranges::find(base.Base.Types, name, &std::pair<std::string, Properties>::first)
                == base.Base.Types.end();
        if (isNew || base.AmountOf(name, "max") != most) base.SetAmountOf(name, "max", most);
        if (base.AmountOf(name, "cb") != mayUse) base.SetAmountOf(name, "cb", mayUse);
    }
    UpdateFleets(base);
}

std::string BaseRules::Show(Player& player) const {
    DropDrafts(player.Base);
    // Stops the timer after which the server would ask the player for a name.
    if (BaseObject* info = player.Base.Find("PlayerInfo")) info->Work = {};
    BaseChange change(player.Base, mDefinitions);
    // A player who was away has as much time until the next raid as one who has seen the last raid.
    if (!std::exchange(player.Base.IsRaidSeen, true)) PauseRaids(player.Base);
    TellLimits(change);
    TellShips(change);
    TellReports(change);
    UpdateMissions(change);
    for (BaseObject& object : player.Base.Objects)
        // A new player's mine begins to dig when the player first signs in.
        if (!object.Since && KindOf(change, object) == "Production" && !object.IsToPlace && object.Work.Tag != "build")
            object.Since = Clock::UnixMilliseconds();
    UpdateAsteroids(change);
    const int64_t now = Clock::UnixMilliseconds();
    BaseObject* offer = player.Base.Find("NewPlayerIncentive");
    // The discount for new players begins at the first sign-in, too.
    if (offer && OfferEnd(*offer) == 0)
        change.Set(*offer, "until", Value(now + int64_t{1000} * NumberIn(offer->Values, "seconds")));
    change.Lines.clear();  // the whole base is sent below
    for (const BaseObject& object : player.Base.Objects) {
        // The production of a mine comes before the object's other work, since clients show the last work that they
        // receive.
        if (object.Since && KindOf(change, object) == "Production") change.SendMineState(object);
        if (!object.Work.Tag.empty()) change.Lines += ActivityLines(object);
        SendReservedParts(change, object);
        if (object.Type == DAILY_MISSION) TellTimeLeft(change, object);
    }
    TellDamage(change);
    if (offer && OfferEnd(*offer) > now) {
        change.Tell('s', offer->Id, "inc.timer", OfferEnd(*offer) - now);
        change.Tell('v', offer->Id, "fsp", 1);
    }
    return BaseLines(player, change.Lines);
}

bool BaseRules::IsOrderForBase(std::string_view word) { return FindOrderForBase(word) != nullptr; }

std::string BaseRules::Run(Base& base, std::string_view line) const {
    BaseChange change(base, mDefinitions);
    base.IsRaidSeen = true;  // the player isn't away, and so notices raids
    const char* reason = RunOrder(change, line);
    int id = 0;
    if (line.starts_with("c ")) (void)FromText(Split(line, ' ')[1], id);
    if (reason) change.Tell('v', id, "ad", reason);
    else {
        UpdateAsteroids(change);
        UpdateMissions(change);
    }
    return change.Lines;
}

std::string BaseRules::Finish(Base& base, int64_t& next) const {
    BaseChange change(base, mDefinitions);
    const int64_t now = Clock::UnixMilliseconds();
    std::vector<int> due;  // collected first, as finishing work may add and remove objects
    for (const BaseObject& object : base.Objects)
        if (!object.Work.Tag.empty() && object.Work.End <= now) due.push_back(object.Id);
    for (const int id : due)
        if (BaseObject* object = base.Find(id)) End(change, *object);
    if (!change.Lines.empty() || now >= base.Today.End()) {
        UpdateAsteroids(change);
        UpdateMissions(change);
    }
    next = std::min(BeginDueRaid(change), base.Today.End());
    for (const BaseObject& object : base.Objects)
        if (!object.Work.Tag.empty()) next = std::min(next, object.Work.End);
    return change.Lines;
}

}  // namespace qd::server
