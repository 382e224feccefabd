#include "LocalServer/Store/Shop.h"
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Maps/Maps.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/Store/LoyaltyRanks.h"
#include "LocalServer/Store/WelcomeGifts.h"
#include "LocalServer/World/Story.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr std::string_view CRATES = "scrap";  // the category of the market that sells crates

Amounts ReadAmounts(const Json& list) {
    Amounts amounts;
    for (const Json& one : list) amounts.emplace_back(one.at(0).get<std::string>(), one.at(1).get<int>());
    return amounts;
}

std::string ToLine(const Amounts& amounts) {
    std::string line;
    for (const auto& [type, count] : amounts) line += fmt::format("{}{}:{}", line.empty() ? "" : ";", type, count);
    return line;
}

Amounts Times(Amounts amounts, int count) {
    for (auto& [type, amount] : amounts) amount *= count;
    return amounts;
}

int CoinsIn(const Amounts& costs) {
    const auto coins = std::ranges::find(costs, "Coins", &Amounts::value_type::first);
    return coins == costs.end() ? 0 : coins->second;
}

enum class Shown { BY_ITS_WINDOW, BY_A_TOAST };

// Announces what was bought. Boxes and blueprints are left out, since they have messages of their own.
void TellBought(BaseChange& base, const Amounts& things, Shown shown) {
    for (const auto& [name, amount] : things) {
        const ItemType* type = base.Known.Find(name);
        if (amount < 1 || !type || type->Tag == "MysteryBox" || type->Tag == "Blueprint") continue;
        const BaseObject* held = base.Base.Find(name);
        base.Tell("vp", Clock::UnixMilliseconds(), shown == Shown::BY_A_TOAST ? 1 : 2, '|', -1, "mp", name, amount,
            held ? held->Id : 0);
    }
}

}  // namespace

void Shop::Load() {
    if (!mCategories.empty()) return;
    const Json rules = mCommunity.Read("Store");
    if (!rules.is_object()) return;
    const auto readItem = [](const Json& json) {
        return Item{.Key = json.value("key", "crate"),
            .Holds = ReadAmounts(json.at("holds")),
            .Costs = ReadAmounts(json.at("costs")),
            .AWeek = json.value("aWeek", 1),
            .Bridge = json.value("bridge", 2)};
    };
    for (const Json& json : rules.at("categories")) {
        Category category{.Key = json.at("key"), .Look = json.at("theme")};
        for (const Json& item : json.at("items")) category.Items.push_back(readItem(item));
        mCategories.push_back(std::move(category));
    }
    for (const Json& crate : rules.at("crates").at("weeks")) {
        mCrates.push_back(readItem(crate));
        mCrates.back().Title = fmt::format("ITEM_CRATE_{}", mCrates.size());
    }
    mOffersFromDay = rules.at("rules").at("firstOffer").at("day");
    const Json& resources = rules.at("resources");
    for (const Json& one : resources.at("items")) {
        const std::string type = one.at(0);
        const int amount = one.at(1);
        mGoods.push_back(
            {fmt::format("STO_{}_{}", type, amount), {{type, amount}}, Definitions::CoinsForResources(amount), 0});
    }
    const Json& rest = resources.at("rest");
    mGoods.push_back({"STO_REST", {}, rest.at("coins"), rest.at("hours")});
    for (const Json& pack : rules.at("packages").at("offers"))
        mPacks.push_back({.Sku = pack.at("sku"),
            .Look = pack.at("visual"),
            .Holds = ReadAmounts(pack.value("holds", Json::array())),
            .Coins = pack.value("coins", 0),
            .Available = pack.value("available", 1),
            .FromDay = pack.value("fromDay", 1),
            .EveryDays = pack.value("everyDays", 7),
            .Order = pack.value("order", 0)});
}

// ---- How many of a thing a player may still buy ----

std::string Shop::OfferIdOf(const Pack& pack) const { return fmt::format("{}_{}", pack.Sku, PeriodOf(pack.EveryDays)); }

int Shop::PeriodOf(int everyDays) const {
    return (mCommunity.GetCalendar().DayOf(Clock::UnixMilliseconds()) - 1) / std::max(everyDays, 1);
}

int Shop::LeftOf(const Player& player, const std::string& key, int most, int everyDays) const {
    const auto& had = player.Social.Shop.Had;
    const auto found = had.find(fmt::format("{} {}", key, PeriodOf(everyDays)));
    return std::max(most - (found == had.end() ? 0 : found->second), 0);
}

void Shop::Count(Player& player, const std::string& key, int count, int period) {
    auto& had = player.Social.Shop.Had;
    const std::string now = fmt::format("{} {}", key, period);
    std::erase_if(had, [&](const auto& entry) { return entry.first != now && entry.first.starts_with(key + ' '); });
    had[now] += count;
}

std::vector<Shop::Item> Shop::ItemsOf(std::string_view key) const {
    const auto category = std::ranges::find(mCategories, key, &Category::Key);
    if (category == mCategories.end()) return {};
    std::vector<Item> items = category->Items;
    if (key == CRATES && !mCrates.empty())
        items.insert(items.begin(), mCrates[static_cast<size_t>(PeriodOf(7)) % mCrates.size()]);
    return items;
}

// ---- What clients ask ----

void Shop::OnConnected(Player& player) {
    Load();
    const BaseObject* market = player.Base.Find("ItemMarket");
    if (!market) return;
    std::string lines, keys;
    int order = 10;
    const std::string id = ToText(market->Id);
    for (const Category& category : mCategories) {
        const std::string place = "cat." + category.Key;
        AppendValueLine(lines, id, place + ".key", Value(category.Key));
        AppendValueLine(lines, id, place + ".visType", Value(category.Look));
        AppendValueLine(lines, id, place + ".sortOrder", order++);
        AppendValueLine(lines, id, place + ".enabled", 1);
        (keys += keys.empty() ? "" : ";") += category.Key;
    }
    AppendLine(lines, 'v', id, "catl", keys);
    AppendLine(lines, 'v', id, "smp", "resources:20;coins:30");
    TellPlaces(lines);
    if (const BaseObject* info = SecondsWithoutRaids(player) > 0 ? player.Base.Find("PlayerInfo") : nullptr)
        AppendValueLine(lines, ToText(info->Id), "protection", SecondsWithoutRaids(player));
    BaseChange base = mCommunity.Change(player);
    if (mCommunity.HasNeighbours() && IsAtLeisure(player, base)) {
        ShowCrate(player, base, *market);
        ShowPack(player, base);
    }
    mCommunity.TellBase(player, lines + base.Lines);
}

// Tells clients where the market sells each part, so that they can show this to a player who lacks the part. For
// example, "scrap.3" means the item with the index 3 in the category "scrap".
void Shop::TellPlaces(std::string& lines) const {
    for (const Category& category : mCategories) {
        const std::vector<Item> items = ItemsOf(category.Key);
        for (size_t i = 0; i < items.size(); ++i) {
            const ItemType* type = mCommunity.GetCore().GetDefinitions().Find(items[i].Holds[0].first);
            if (!type || !type->IsStack() || !items[i].Title.empty()) continue;
            AppendValueLine(
                lines, items[i].Holds[0].first, "inMarketList.0", Value(fmt::format("{}.{}", category.Key, i)));
            AppendValueLine(lines, items[i].Holds[0].first, "inMarketCount", 1);
        }
    }
}

void Shop::HandleLine(Player& player, const Words& words, std::string_view) {
    Load();
    std::string lines;
    if (words[0] == "s") return ListGoods(player);
    if (words[0] == "tos" && words.size() > 1) {
        ShopRecord& shop = player.Social.Shop;
        const bool isPack = words[1].starts_with("pack_");
        const auto isShown = [&](const Pack& pack) { return OfferIdOf(pack) == words[1]; };
        if (isPack && std::ranges::none_of(mPacks, isShown)) return;
        if (isPack) player.Social.StoryDates[story::SAW + std::string(words[1])] = 1;
        else shop.Shown = words[1];
        shop.ShownDay = mCommunity.GetCalendar().DayOf(Clock::UnixMilliseconds());
        return mCommunity.SaveSoon(player);
    }
    if (const BaseObject* store = words[0] == "cs" ? player.Base.Find("BuyCoins") : nullptr)
        AppendLine(lines, 'v', store->Id, "bc");
    if (const BaseObject* market = words[0] == "isid" ? player.Base.Find("ItemMarket") : nullptr)
        AppendValueLine(lines, ToText(market->Id), "storeSessionId", ++player.Social.Shop.StoreVisits);
    if (!lines.empty()) mCommunity.TellBase(player, lines);
}

const char* Shop::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) {
    const std::string_view word = words[0];
    if (object.Type == "ItemMarket") {
        Load();
        if (word == "l" && words.size() > 1) return ListCategory(player, base, object, words[1]), nullptr;
        if (word == "p" && words.size() > 2) return BuyItem(player, base, object, words);
        if (word == "pd" && words.size() > 1) return BuyByKey(player, base, object, words[1]);
    } else if (object.Type == "BuyCoins") {
        if (word == "go" && words.size() > 1) return ListOffers(player, base, object, words[1]), nullptr;
    } else if (object.Type == "Store") {
        if (word == "c") return base.Tell('v', object.Id, "sc"), nullptr;
        // "p" with a negative number is an order to repair the whole base, so the store doesn't handle it.
        if (word == "p" && words.size() > 1 && !words[1].starts_with('-')) return BuyGoods(player, base, words[1]);
    }
    return NOT_HANDLED;
}

// ---- The market ----

void Shop::ListItem(
    const Player& player, BaseChange& base, const BaseObject& market, std::string_view category, size_t index) const {
    const Item item = ItemsOf(category)[index];
    const std::string id = ToText(market.Id), place = fmt::format("cat.{}.itms.{}", category, index);
    const auto tell = [&](const char* key, const Value& value) {
        AppendValueLine(base.Lines, id, place + "." + key, value);
    };
    tell("key", Value(item.Key));
    tell("id", Value(ToText(index)));
    tell("coins", CoinsIn(item.Costs));
    tell("available", LeftOf(player, fmt::format("{}.{}", category, item.Key), item.AWeek, 7));
    tell("inv", Value("static"));
    if (!item.Title.empty()) tell("itemTitle", Value(item.Title));
    base.Tell('v', id, "idp", place, fmt::format("MOD_REB_POP_{:02}", item.Bridge));
    base.Tell('v', id, "ict", place, ToLine(item.Holds));
    base.Tell('v', id, "iac", place, ToLine(item.Costs));
}

void Shop::ListCategory(Player& player, BaseChange& base, const BaseObject& market, std::string_view category) const {
    player.Social.Shop.Listed = category;
    player.Social.Shop.ListedWeek = PeriodOf(7);
    const size_t count = ItemsOf(category).size();
    for (size_t i = 0; i < count; ++i) ListItem(player, base, market, category, i);
    base.Tell('v', market.Id, "eil", category, count);
}

// Whether an offer can open by itself: no gifts are waiting, and the base isn't damaged.
bool Shop::IsAtLeisure(const Player& player, const BaseChange& base) const {
    BaseChange damage(base.Base, base.Known);
    TellDamage(damage);
    return damage.Lines.empty() && !mCommunity.Get<WelcomeGifts>().IsAnyWaiting(player);
}

const Shop::Pack* Shop::FindNewPack(const Player& player) const {
    const auto isNew = [&](const Pack& pack) {
        return !pack.Holds.empty() && IsOnSale(player, pack)
            && !player.Social.StoryDates.contains(story::SAW + OfferIdOf(pack));
    };
    const auto found = std::ranges::find_if(mPacks, isNew);
    return found == mPacks.end() ? nullptr : &*found;
}

// Shows the player a new offer of the coin store. Each offer opens by itself once, and at most one does so in a day.
void Shop::ShowPack(const Player& player, BaseChange& base) const {
    const int day = mCommunity.GetCalendar().DayOf(Clock::UnixMilliseconds());
    const BaseObject* manager = base.Base.Find("PurchaseManager");
    const Pack* pack = FindNewPack(player);
    if (!manager || !pack || day <= mOffersFromDay || base.BridgeLevel() < 2 || player.Social.Shop.ShownDay == day
        || base.Lines.find("iam.id") != base.Lines.npos)
        return;
    const std::string id = ToText(manager->Id);
    const auto tell = [&](const std::string& key, const Value& value) {
        AppendValueLine(base.Lines, id, "featuredOffer." + key, value);
    };
    for (size_t i = 0; i < pack->Holds.size(); ++i) {
        tell(fmt::format("bonuses.{}.type", i), Value(pack->Holds[i].first));
        tell(fmt::format("bonuses.{}.quantity", i), pack->Holds[i].second);
    }
    tell("count", static_cast<int>(pack->Holds.size()));
    tell("coins", pack->Coins);
    tell("sku", Value(pack->Sku));
    tell("offerId", Value(pack->Sku));
    tell("groupId", Value(OfferIdOf(*pack)));
    AppendValueLine(base.Lines, id, "saleNotifType", Value("closable"));
}

// The offer of the market's weekly crate opens by itself once in the week. On the last days, a notice reminds the
// player.
void Shop::ShowCrate(const Player& player, BaseChange& base, const BaseObject& market) const {
    const int day = mCommunity.GetCalendar().DayOf(Clock::UnixMilliseconds());
    const std::vector<Item> items = ItemsOf(CRATES);
    if (day < mOffersFromDay || items.empty() || base.BridgeLevel() < items[0].Bridge
        || LeftOf(player, fmt::format("{}.{}", CRATES, items[0].Key), items[0].AWeek, 7) == 0)
        return;
    const std::string offer = fmt::format("crate_{}", PeriodOf(7)), id = ToText(market.Id);
    const bool isNew = player.Social.Shop.Shown != offer, isLastCall = (day - 1) % 7 >= 5;
    if (!isNew && !isLastCall) return;
    if (isNew) {
        ListItem(player, base, market, CRATES, 0);
        AppendValueLine(base.Lines, id, "iam.id", Value(offer));
    }
    AppendValueLine(base.Lines, id, "iam.item.categoryId", Value(std::string(CRATES)));
    AppendValueLine(base.Lines, id, "iam.item.index", 0);
    AppendValueLine(base.Lines, id, "saleNotifTheme", Value("NOTIF_CRATE"));
    AppendValueLine(base.Lines, id, "saleNotifType", Value("closable"));
}

const char* Shop::Sell(
    Player& player, BaseChange& base, const std::string& category, const Item& item, int count) const {
    const std::string key = category + "." + item.Key;
    if (count < 1 || count > LeftOf(player, key, item.AWeek, 7) || base.BridgeLevel() < item.Bridge) return "gone";
    const Amounts price = Times(item.Costs, count);
    if (!base.CanPay(price)) return CoinsIn(price) ? "coins" : "res";
    base.Pay(price);
    for (const auto& [type, amount] : item.Holds) {
        base.Grant(type, amount * count);
        if (const BaseObject* box = base.Base.Find(type); box && base.Known.Find(type)->Tag == "MysteryBox")
            // Tells clients that the box can be opened.
            base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', box->Id, "mbrc", box->Id);
    }
    Count(player, key, count, PeriodOf(7));
    return nullptr;
}

// Handles the order "p,PLACE,COUNT", which buys an item of the category that the player sees. The market has other
// items each week. If a new week has begun since the client got the list, nothing is sold.
const char* Shop::BuyItem(Player& player, BaseChange& base, BaseObject& market, const Words& words) {
    size_t place = 0;
    int count = 0;
    const std::string category = player.Social.Shop.Listed;
    const std::vector<Item> items = ItemsOf(category);
    if (!FromText(words[1], place) || !FromText(words[2], count) || place >= items.size()) return "unknown";
    const bool isSold = player.Social.Shop.ListedWeek == PeriodOf(7)
        && !Sell(player, base, category, items[place], count);
    if (isSold) {
        TellBought(base, Times(items[place].Holds, count), Shown::BY_ITS_WINDOW);
        const int left = LeftOf(player, category + "." + items[place].Key, items[place].AWeek, 7);
        const std::string id = ToText(market.Id);
        AppendValueLine(base.Lines, id, fmt::format("cat.{}.itms.{}.available", category, place), left);
        if (category == CRATES && place == 0 && left == 0)  // once the crate is sold out, no notice reminds of it
            AppendValueLine(base.Lines, id, "saleNotifType", Value("none"));
    }
    return base.Tell('v', market.Id, isSold ? "pps" : "ppf", place, category, count), nullptr;
}

const char* Shop::BuyByKey(Player& player, BaseChange& base, const BaseObject& market, std::string_view key) const {
    for (const Category& category : mCategories)
        for (const Item& item : ItemsOf(category.Key)) {
            if (item.Key != key) continue;
            // This purchase comes from a web link. It can't spend coins, since the player hasn't confirmed a price.
            const char* reason = CoinsIn(item.Costs) ? "coins" : Sell(player, base, category.Key, item, 1);
            if (reason) return base.Tell('v', market.Id, "dpf", key, reason, category.Key), nullptr;
            base.Tell('v', market.Id, "dps", key);
            return TellBought(base, item.Holds, Shown::BY_A_TOAST), nullptr;
        }
    return base.Tell('v', market.Id, "dpff", key, "gone"), nullptr;
}

// ---- Resources and hours without raids ----

// Ends a truce that the player has bought. The next raid comes when it would have come without the truce, but some
// minutes from now at the earliest.
void Shop::EndRaidPause(Player& player) const {
    constexpr int64_t A_WHILE = Calendar::HOUR / 6;
    ShopRecord& shop = player.Social.Shop;
    if (SecondsWithoutRaids(player) <= 0) return;
    shop.NoRaidsUntil = 0;
    player.Base.NextRaid = std::max(shop.RaidBefore, Clock::UnixMilliseconds() + A_WHILE);
    std::string lines;
    if (const BaseObject* info = player.Base.Find("PlayerInfo"))
        AppendValueLine(lines, ToText(info->Id), "protection", 0);
    mCommunity.TellBase(player, lines);
    mCommunity.GetMaps().TellHome(player);
}

// Whether the player can buy a truce now.
bool Shop::IsRaidPauseSold(const Player& player) const {
    const int64_t now = Clock::UnixMilliseconds();
    return player.Base.NextRaid != 0 && !mCommunity.GetCalendar().Latest("war", now).IsOn(now);
}

void Shop::ListGoods(Player& player) const {
    const BaseObject* store = player.Base.Find("Store");
    if (!store) return;
    std::string lines;
    const std::string id = ToText(store->Id);
    for (size_t i = 0; i < mGoods.size(); ++i) {
        const bool isSold = !mGoods[i].HoursWithoutRaids || IsRaidPauseSold(player);
        const std::string place = "obj." + mGoods[i].Type;
        AppendValueLine(lines, id, place + ".id", static_cast<int>(i) + 1);
        // Clients keep the goods of the previous list, even if they are left out here. A price of 0 hides those that
        // aren't for sale now.
        AppendValueLine(lines, id, place + ".cost", isSold ? -mGoods[i].Coins : 0);
        AppendValueLine(lines, id, place + ".amount", mGoods[i].Holds.empty() ? 1 : mGoods[i].Holds[0].second);
    }
    AppendLine(lines, 'v', id, "s");
    mCommunity.TellBase(player, lines);
}

static void PauseRaids(Player& player, BaseChange& base, int hours) {
    ShopRecord& shop = player.Social.Shop;
    shop.RaidBefore = base.Base.NextRaid;
    shop.NoRaidsUntil = Clock::UnixMilliseconds() + hours * Calendar::HOUR;
    base.Base.NextRaid = std::max(base.Base.NextRaid, shop.NoRaidsUntil);
    if (const BaseObject* info = base.Base.Find("PlayerInfo"))
        AppendValueLine(base.Lines, ToText(info->Id), "protection", SecondsWithoutRaids(player));
}

const char* Shop::BuyGoods(Player& player, BaseChange& base, std::string_view id) const {
    size_t number = 0;
    if (!FromText(id, number) || number < 1 || number > mGoods.size()) return "unknown";
    const Goods& goods = mGoods[number - 1];
    const bool isRaided = std::ranges::find(base.Base.Fights, 0, &Fight::Fleet) != base.Base.Fights.end();
    if (goods.HoursWithoutRaids && (!IsRaidPauseSold(player) || SecondsWithoutRaids(player) > 0 || isRaided))
        return "over";
    const Amounts price{{"Coins", goods.Coins}};
    for (const auto& [resource, amount] : goods.Holds)
        if (base.FreeStorage(resource) < amount) return "nesbuy";
    if (!base.CanPay(price)) return "res";
    base.Pay(price);
    for (const auto& [resource, amount] : goods.Holds) base.Grant(resource, amount);
    if (goods.HoursWithoutRaids) PauseRaids(player, base, goods.HoursWithoutRaids);
    return nullptr;
}

// ---- Coins ----

bool Shop::IsOnSale(const Player& player, const Pack& pack) const {
    return mCommunity.GetCalendar().DayOf(Clock::UnixMilliseconds()) >= pack.FromDay
        && LeftOf(player, pack.Sku, pack.Available, pack.EveryDays) > 0;
}

bool Shop::IsForSale(const Player& player, std::string_view sku) {
    Load();
    const auto pack = std::ranges::find(mPacks, sku, &Pack::Sku);
    return pack != mPacks.end() && IsOnSale(player, *pack);
}

void Shop::ListOffers(const Player& player, BaseChange& base, BaseObject& store, std::string_view request) const {
    Json offers = Json::object();
    for (const Pack& pack : mPacks) {
        if (!IsOnSale(player, pack)) continue;
        Json bonuses = Json::array();
        for (const auto& [type, count] : pack.Holds)
            bonuses.push_back({{"item", type}, {"quantity", count}, {"order", bonuses.size()}});
        offers[pack.Sku] = {{"sku", pack.Sku}, {"coins", pack.Coins}, {"visual", pack.Look}, {"order", pack.Order},
            {"available", LeftOf(player, pack.Sku, pack.Available, pack.EveryDays)}, {"bonuses", bonuses}};
    }
    base.Set(store, "trans_id", NumberIn(store.Values, "trans_id") + 1);
    const std::string json = WriteJson(
        {{"offers", offers}, {"groupid", "play_money"}, {"store_theme", "SALE_THM_DEFAULT"}});
    base.Tell('v', store.Id, "off", request, 0, JsonForLine(json));
}

std::vector<std::string> Shop::Skus() {
    Load();
    std::vector<std::string> skus;
    for (const Pack& pack : mPacks) skus.push_back(pack.Sku);
    return skus;
}

// Gives the goods for a receipt, even if the pack is no longer for sale. Clients may send the same receipt again, but
// its goods are given only once.
bool Shop::TakeReceipt(Player& player, std::string_view sku, std::string_view order) {
    Load();
    const auto hasGoods = [&](const auto& one) {  // another player may have used this receipt first
        return std::ranges::find(one->Social.Shop.Paid, order) != one->Social.Shop.Paid.end();
    };
    if (std::ranges::any_of(mCommunity.GetCore().GetWorld().Players(), hasGoods)) return true;
    const bool isKnown = std::ranges::find(mPacks, sku, &Pack::Sku) != mPacks.end();
    if (order.empty() || !isKnown || !player.Base.Find("BuyCoins")) return false;
    player.Social.Shop.Paid.emplace_back(order);
    GivePack(player, sku);
    return true;
}

void Shop::GivePack(Player& player, std::string_view sku) {
    Load();
    const auto pack = std::ranges::find(mPacks, sku, &Pack::Sku);
    const BaseObject* store = player.Base.Find("BuyCoins");
    if (pack == mPacks.end() || !store) return;
    BaseChange base = mCommunity.Change(player);
    const BaseObject* manager = player.Base.Find("PurchaseManager");
    // The player has bought this pack, so its offer no longer opens by itself.
    if (manager && FindNewPack(player) == &*pack) {
        AppendValueLine(base.Lines, ToText(manager->Id), "featuredOffer.groupId", Value(""));
        AppendValueLine(base.Lines, ToText(manager->Id), "saleNotifType", Value("none"));
    }
    base.Grant("Coins", pack->Coins);
    for (const auto& [type, count] : pack->Holds) base.Grant(type, count);
    TellBought(base, {{"Coins", pack->Coins}}, Shown::BY_ITS_WINDOW);
    TellBought(base, pack->Holds, Shown::BY_ITS_WINDOW);
    Count(player, pack->Sku, 1, PeriodOf(pack->EveryDays));
    if (pack->Coins) mCommunity.Get<LoyaltyRanks>().CountCoinPurchase(player, base);
    base.Tell('v', store->Id, "ctc");
    mCommunity.TellBase(player, base);
    mCommunity.SaveSoon(player);
}

}  // namespace qd::server
