#pragma once
#include "LocalServer/Social/SocialService.h"
#include "Platform/Base/JsonForward.h"

namespace qd::server {

// Sells everything that players can buy: the items of the market, resources, protection from raids, and packs of coins.
// Coins are play money, so these packs are free. `Community/Store.json` has the prices, and how many of each can be
// bought a week. What a player has bought is saved with the player.
class Shop : public SocialService {
public:
    explicit Shop(Community& community) : SocialService(community, {"s", "cs", "ct", "ft", "isid", "tos"}) {}
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnConnected(Player& player) override;

    bool IsForSale(const Player& player, std::string_view sku);
    void GivePack(Player& player, std::string_view sku);  // call this after the player has paid for the pack
    // Returns true if the receipt's goods have been given, now or earlier, even if another player got them.
    bool TakeReceipt(Player& player, std::string_view sku, std::string_view order);
    std::vector<std::string> Skus();
    void EndRaidPause(Player& player) const;
private:
    // An item of the market, such as a crate. Each week, the market sells another crate.
    struct Item {
        std::string Key = {}, Title = {};
        Amounts Holds = {}, Costs = {};
        int AWeek = 1, Bridge = 1;
    };
    struct Category {
        std::string Key = {}, Look = {};
        std::vector<Item> Items = {};
    };
    // Something that is sold for coins: resources, or a truce of some hours.
    struct Goods {
        std::string Type = {};
        Amounts Holds = {};
        int Coins = 0, HoursWithoutRaids = 0;
    };
    struct Pack {
        std::string Sku = {}, Look = {};
        Amounts Holds = {};
        int Coins = 0, Available = 1, FromDay = 1, EveryDays = 7, Order = 0;
    };

    void Load();  // reads `Store.json` at the first call
    std::vector<Item> ItemsOf(std::string_view category) const;
    int LeftOf(const Player& player, const std::string& key, int most, int everyDays) const;
    static void Count(Player& player, const std::string& key, int count, int period);
    int PeriodOf(int everyDays) const;
    // Returns the id of the pack's present offer. A new offer with another id begins every `EveryDays` days.
    std::string OfferIdOf(const Pack& pack) const;

    bool IsOnSale(const Player& player, const Pack& pack) const;
    bool IsAtLeisure(const Player& player, const BaseChange& base) const;
    const Pack* FindNewPack(const Player& player) const;  // the next pack whose offer opens by itself; null: none
    void ShowPack(const Player& player, BaseChange& base) const;
    void ShowCrate(const Player& player, BaseChange& base, const BaseObject& market) const;
    void ListItem(const Player& player, BaseChange& base, const BaseObject& market, std::string_view category,
        size_t index) const;
    void TellPlaces(std::string& lines) const;
    void ListGoods(Player& player) const;
    void ListCategory(Player& player, BaseChange& base, const BaseObject& market, std::string_view category) const;
    void ListOffers(const Player& player, BaseChange& base, BaseObject& store, std::string_view request) const;
    // Sells an item. Returns null, or the reason why that isn't possible.
    const char* Sell(Player& player, BaseChange& base, const std::string& category, const Item& item, int count) const;
    const char* BuyByKey(Player& player, BaseChange& base, const BaseObject& market, std::string_view key) const;
    const char* BuyItem(Player& player, BaseChange& base, BaseObject& market, const Words& words);
    bool IsRaidPauseSold(const Player& player) const;
    const char* BuyGoods(Player& player, BaseChange& base, std::string_view id) const;

    std::vector<Category> mCategories;
    std::vector<Item> mCrates;
    int mOffersFromDay = 1;  // no offer opens by itself before this day of the `Calendar`
    std::vector<Goods> mGoods;
    std::vector<Pack> mPacks;
};

}  // namespace qd::server
