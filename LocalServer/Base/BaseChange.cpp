#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Base/BaseRules.h"
#include "Platform/Base/Clock.h"
#include <cmath>

namespace qd::server {

std::string_view TextIn(const Properties& properties, std::string_view key) {
    const auto found = std::ranges::find(properties, key, &Properties::value_type::first);
    return found == properties.end() ? std::string_view() : found->second.Text();
}

std::string_view PlayerName(const Base& base) {
    const BaseObject* info = base.Find("PlayerInfo");
    return info ? TextIn(info->Values, "name") : std::string_view();
}

static void SetIn(Properties& properties, std::string_view key, const Value& value) {
    const auto found = std::ranges::find(properties, key, &Properties::value_type::first);
    if (found == properties.end()) properties.emplace_back(key, value);
    else found->second = value;
}

void BaseChange::TellEnd(const Activity& work, int id, std::string_view code, std::string_view what) {
    if (work.Seconds > 0 || work.Tag == "conship") Tell("vp", Clock::UnixMilliseconds(), 1, '|', id, code, what);
    else Tell('v', id, code, what);
}

void BaseChange::Set(BaseObject& object, std::string_view key, const Value& value) {
    SetIn(object.Values, key, value);
    AppendValueLine(Lines, ToText(object.Id), key, value);
}

// ---- What the player has ----

int BaseChange::AmountOf(std::string_view type, std::string_view key) const {
    const auto found = std::ranges::find(Base.Types, type, &std::pair<std::string, Properties>::first);
    return found == Base.Types.end() ? 0 : NumberIn(found->second, key);
}

void BaseChange::SetAmountOf(const std::string& type, std::string_view key, int number) {
    auto found = std::ranges::find(Base.Types, type, &std::pair<std::string, Properties>::first);
    if (found == Base.Types.end()) found = Base.Types.insert(found, {type, {}});
    SetIn(found->second, key, number);
    AppendValueLine(Lines, type, key, number);
}

bool BaseChange::MayUse(const ItemType& type) const {
    return std::ranges::all_of(type.Needs, [&](const std::string& need) { return AmountOf(need) > 0; });
}

static const char* AmountKeyOf(const ItemType* type) { return type && type->IsStack() ? "count" : "cur"; }

std::vector<int> ReservedParts(const BaseObject& factory) {
    std::vector<int> parts;
    if (factory.Work.Tag != "refitship") return parts;
    for (const std::string_view one : Split(factory.Work.About, ';'))
        if (int id = 0; one.starts_with('@') && FromText(one.substr(1), id)) parts.push_back(id);
    return parts;
}

std::vector<int> BaseChange::FreeParts(std::string_view type, const BaseObject* holder) const {
    std::vector<int> parts;
    for (const BaseObject& object : Base.Objects)
        if (object.Type == type) parts.push_back(object.Id);
    if (parts.empty()) return parts;
    for (const BaseObject& object : Base.Objects) {
        std::vector<int> used = ReservedParts(object);
        if (&object != holder && !object.DraftOf) used.insert(used.end(), object.Fitted.begin(), object.Fitted.end());
        std::erase_if(parts, [&](int id) { return std::ranges::find(used, id) != used.end(); });
    }
    return parts;
}

int BaseChange::Available(std::string_view type) const {
    if (const ItemType* known = Known.Find(type); known && known->IsReusable())
        return static_cast<int>(FreeParts(type).size());
    const BaseObject* object = Base.Find(type);
    return object ? NumberIn(object->Values, AmountKeyOf(Known.Find(type))) : 0;
}

int BaseChange::FreeStorage(std::string_view resource) const {
    const BaseObject* object = Base.Find(resource);
    return object ? std::max(NumberIn(object->Values, "max") - NumberIn(object->Values, "cur"), 0) : 0;
}

bool BaseChange::CanPay(const Amounts& cost) {
    Lacking.clear();
    for (const auto& [type, amount] : cost)
        if (const int missing = amount - Available(type); missing > 0) Lacking.emplace_back(type, missing);
    return Lacking.empty();
}

void BaseChange::Add(std::string_view type, int amount) {
    const ItemType* known = Known.Find(type);
    if (known && known->IsReusable()) return AddParts(std::string(type), amount);
    BaseObject* object = Base.Find(type);
    if (!object && amount > 0 && known && known->IsStack()) AppendObject(Lines, *(object = &Make(type)));
    if (!object || amount == 0) return;
    const int now = Available(type) + amount;
    Set(*object, AmountKeyOf(known), now);
    if (now == 0 && known && known->IsStack()) Remove(object->Id);
}

void BaseChange::AddParts(const std::string& type, int amount) {
    ChangeAmountOf(type, amount);
    for (int i = 0; i < amount; ++i) AppendObject(Lines, Make(type));
    const std::vector<int> free = amount < 0 ? FreeParts(type) : std::vector<int>();
    for (size_t i = 0; i < free.size() && static_cast<int>(i) < -amount; ++i) {
        Tell('v', free[i], "d");
        Remove(free[i]);
    }
}

void BaseChange::Pay(const Amounts& cost) {
    for (const auto& [type, amount] : cost) Add(type, -amount);
}

void BaseChange::Give(const Amounts& amounts) {
    for (const auto& [type, amount] : amounts) Add(type, amount);
}

void BaseChange::Grant(std::string_view name, int count) {
    const ItemType* type = Known.Find(name);
    if (!type || count <= 0) return;
    const std::string key(name);
    if (type->Tag == "Blueprint") return AddPieces(key, count);
    if (type->Tag == "Resource" || type->Tag == "Coins" || type->IsStack() || type->IsReusable())
        return Add(name, count);
    ChangeAmountOf(key, count);
    if (type->Tag != "TimeToken" && type->Tag != "FleetCommander")
        return TellLimits(*this);  // the player may now be able to build things that need this item
    for (int i = 0; i < count; ++i) {
        BaseObject& object = Make(name);
        if (type->Tag == "FleetCommander") object.Values = {{"level", 1}, {"xp", int64_t{0}}, {"fleetid", 0}};
        AppendObject(Lines, object);
        if (type->Tag == "FleetCommander") Tell("vp", Clock::UnixMilliseconds(), 1, name, '|', object.Id, "fca");
    }
}

void BaseChange::Refund(std::string_view name, int count) {
    const ItemType* type = Known.Find(name);
    Grant(name, type && type->Tag == "Resource" ? std::min(count, FreeStorage(name)) : count);
}

void BaseChange::DropYesterdaysCounts() {
    if (Clock::UnixMilliseconds() >= Base.Today.End()) Base.Today = {Clock::UnixMilliseconds() / DailyProgress::LENGTH};
}

constexpr std::string_view LEVEL_REWARD = "BOX_LEVEL_01";

void BaseChange::AddExperience(int experience) {
    BaseObject* info = Base.Find("PlayerInfo");
    if (!info || experience <= 0) return;
    const int total = NumberIn(info->Values, "xp") + experience;
    const auto before = static_cast<size_t>(std::max(NumberIn(info->Values, "playerLevel"), 1));
    const size_t level = Known.LevelFor(total, before);
    if (level != before) {
        Set(*info, "playerLevel", static_cast<int>(level));
        Set(*info, "xpMax", Value(static_cast<int64_t>(Known.ExperienceFor(level + 1))));
        Tell("vp", Clock::UnixMilliseconds(), 1, '|', -1, "lu", level, before);
        Grant(LEVEL_REWARD, static_cast<int>(level - before));
    }
    Set(*info, "xp", Value(static_cast<int64_t>(total)));
}

void BaseChange::AddPieces(const std::string& name, int pieces) {
    const int needed = Known.Find(name)->Pieces;
    if (AmountOf(name) > 0) return;
    BaseObject* blueprint = Base.Find(name);
    if (!blueprint) AppendObject(Lines, *(blueprint = &Make(name)));
    const int now = std::min(NumberIn(blueprint->Values, "curPieces") + pieces, needed);
    Set(*blueprint, "curPieces", now);
    Set(*blueprint, "completeCost.Coins.cost", (needed - now) * Definitions::COINS_A_PIECE);
    if (now < needed) return Tell("vp", Clock::UnixMilliseconds(), 1, '|', blueprint->Id, "bpp", name, pieces);
    SetAmountOf(name, "cur", 1);
    Tell("vp", Clock::UnixMilliseconds(), 1, '|', blueprint->Id, "bpc", name);
    TellLimits(*this);
}

// ---- Objects ----

void BaseChange::Begin(
    BaseObject& object, std::string_view tag, double seconds, std::string_view about, const Amounts& paid) {
    object.Work = {std::string(tag), seconds, Clock::UnixMilliseconds() + static_cast<int64_t>(seconds * 1000),
        std::string(about), paid};
    Lines += ActivityLines(object);
}

BaseObject& BaseChange::Make(std::string_view type) {
    // The parts of a new player's first ships have very high IDs, which `NextId` may reach after many years.
    while (Base.Find(Base.NextId)) ++Base.NextId;
    BaseObject& object = Base.Objects.emplace_back();
    object.Id = Base.NextId++;
    object.Type = type;
    return object;
}

void BaseChange::Remove(int id) {
    std::erase_if(Base.Objects, [id](const BaseObject& object) { return object.Id == id; });
}

void BaseChange::TellAgain(const BaseObject& object) {
    AppendObject(Lines, object);
    for (size_t slot = 0; slot < object.Fitted.size(); ++slot) AppendFitted(Lines, object, slot);
    if (!object.Work.Tag.empty()) Lines += ActivityLines(object);
}

bool BaseChange::IsBusyWith(std::initializer_list<std::string_view> tags) const {
    return std::ranges::any_of(
        Base.Objects, [&](const BaseObject& object) { return std::ranges::find(tags, object.Work.Tag) != tags.end(); });
}

int BaseChange::BridgeLevel() const {
    int level = 1;
    for (const BaseObject& object : Base.Objects)
        if (const ItemType* type = Known.Find(object.Type); type && type->Tag == "Outpost")
            level = std::max(level, type->Level);
    return level;
}

// The distance between two areas of the grid: columns plus rows.
static int StepsBetween(const GridArea& a, const GridArea& b) {
    const int aside = std::max({a.Left - b.Right + 1, b.Left - a.Right + 1, 0}),
              ahead = std::max({a.Top - b.Bottom + 1, b.Top - a.Bottom + 1, 0});
    return aside + ahead;
}

void BaseChange::SharePower() {
    struct Building {
        BaseObject* Object;
        GridArea Area;
        bool HasPower;
    };

    std::vector<Building> buildings;
    for (BaseObject& object : Base.Objects) {
        const ItemType* type = object.At.size() == 2 && !object.IsToPlace ? Known.Find(object.Type) : nullptr;
        if (type && type->IsModule())
            buildings.push_back(
                {&object, AreaOf(*type, object.At[0], object.At[1], object.Rotation), type->Tag == "Outpost"});
    }
    for (bool isSpreading = true; std::exchange(isSpreading, false);)
        for (Building& building : buildings)
            if (!building.HasPower && std::ranges::any_of(buildings, [&](const Building& near) {
                    return near.HasPower && StepsBetween(near.Area, building.Area) <= Base.PowerDistance;
                }))
                building.HasPower = isSpreading = true;
    for (const Building& building : buildings) {
        if (NumberIn(building.Object->Values, "powered") != building.HasPower)
            Set(*building.Object, "powered", int{building.HasPower});
        if (building.Object->Since) SetMineRunning(*building.Object, building.HasPower);
    }
}

void BaseChange::SetMineRunning(BaseObject& mine, bool hasPower) {
    if (hasPower == (mine.Stopped == 0)) return;
    const int64_t now = Clock::UnixMilliseconds();
    if (hasPower) mine.Since += now - mine.Stopped;
    mine.Stopped = hasPower ? 0 : now;
    SendMineState(mine);
}

// ---- Discounts ----

// Returns the share of the usual time that is left with the best discount in the list: 0.75 if it saves a quarter.
static float DiscountedTimeShare(const BaseObject& grants, const std::string& list, std::string_view category) {
    float left = 1;
    for (int i = 0; i < NumberIn(grants.Values, list + "modCount"); ++i) {
        const std::string place = list + "mods." + ToText(i) + ".";
        const bool isMeant = TextIn(grants.Values, place + "cat") == category
            && TextIn(grants.Values, place + "currency") == "time";
        if (isMeant) left = std::min(left, ValueIn(grants.Values, place + "multiplier", 1.f));
    }
    return left;
}

double BaseChange::SecondsWithDiscount(std::string_view category, double seconds) const {
    float left = 1;
    if (const BaseObject* offer = Base.Find("NewPlayerIncentive");
        offer && OfferEnd(*offer) > Clock::UnixMilliseconds())
        left = DiscountedTimeShare(*offer, "inc.", category);
    if (const BaseObject* ranks = Base.Find("VIP")) {
        const std::string rank(TextIn(ranks->Values, "level"));
        left = std::min(left, DiscountedTimeShare(*ranks, "table." + rank + ".modGroups.", category));
    }
    return left < 1 ? std::ceil(left * static_cast<float>(seconds)) : seconds;
}

int64_t OfferEnd(const BaseObject& offer) { return ValueIn(offer.Values, "until", int64_t()); }

// ---- Mines ----

GridArea AreaOf(const ItemType& type, int x, int y, int rotation) {
    const size_t turn = static_cast<size_t>(rotation);
    if (type.Sizes.empty()) return {x, y, x + 1, y + 1};
    const bool isListed = turn < type.Sizes.size(), isTurned = !isListed && rotation % 2 != 0;
    const auto& [width, height] = type.Sizes[isListed ? turn : 0];
    return {x, y, x + (isTurned ? height : width), y + (isTurned ? width : height)};
}

bool IsBeside(const GridArea& area, const BaseObject& asteroid) {
    if (asteroid.At.size() != 2) return false;
    const int x = asteroid.At[0], y = asteroid.At[1];
    return ((x == area.Left - 1 || x == area.Right) && y >= area.Top && y < area.Bottom)
        || ((y == area.Top - 1 || y == area.Bottom) && x >= area.Left && x < area.Right);
}

bool BaseChange::IsBeside(const BaseObject& mine, const BaseObject& asteroid) const {
    return mine.At.size() == 2
        && server::IsBeside(AreaOf(*Known.Find(mine.Type), mine.At[0], mine.At[1], mine.Rotation), asteroid);
}

double BaseChange::MiningRate(const BaseObject& mine) const {
    const ItemType& type = *Known.Find(mine.Type);
    int best = 0;
    if (mine.At.size() == 2) {
        const GridArea area = AreaOf(type, mine.At[0], mine.At[1], mine.Rotation);
        // the distance is checked first, since looking up a type takes longer
        for (const BaseObject& object : Base.Objects) {
            if (!server::IsBeside(area, object) || object.Work.Tag == Activity::USED_UP) continue;
            if (const ItemType* asteroid = Known.Find(object.Type)) best = std::max(best, asteroid->Power);
        }
    }
    return type.Rate * (1 + best / 100.0);
}

// When the mine last dug before the time `at`; 0: now.
static int64_t LastDug(const BaseObject& mine, int64_t at) {
    if (at == 0) at = Clock::UnixMilliseconds();
    return mine.Stopped ? std::min(mine.Stopped, at) : at;
}

int BaseChange::MineContent(const BaseObject& mine, int64_t at) const {
    const ItemType& type = *Known.Find(mine.Type);
    const double hours = static_cast<double>(std::max<int64_t>(LastDug(mine, at) - mine.Since, 0)) / 3'600'000;
    return static_cast<int>(std::min<double>(hours * MiningRate(mine) + 1e-6, type.Capacity));
}

void BaseChange::SetMineContent(BaseObject& mine, int amount, int64_t at) {
    mine.Since = LastDug(mine, at) - static_cast<int64_t>(std::ceil(amount * 3'600'000.0 / MiningRate(mine)));
}

void BaseChange::SendMineState(const BaseObject& mine) {
    const ItemType& type = *Known.Find(mine.Type);
    AppendValueLine(Lines, ToText(mine.Id), "cargo_capacity", type.Capacity);
    Tell('a', mine.Id, "prod", static_cast<double>(MineContent(mine)) / type.Capacity,
        type.Capacity * 3600.0 / MiningRate(mine), int{mine.Stopped != 0});
}

}  // namespace qd::server
