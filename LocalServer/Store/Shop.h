#pragma once
#include "LocalServer/Social/SocialService.h"
#include "Platform/Base/JsonForward.h"

namespace qd::server {

// All that is sold to players: the market's categories, packs of resources, hours without raids, and coins for play
// money. `Community/Store.json` says what, for how much, and how many a week. What a player has bought is saved with
// the player.
class Shop : public SocialService {
public:
    explicit Shop(Community& community) : SocialService(community, {"s", "cs", "ct", "ft", "isid", "tos"}) {}
    void Hear(Player& player, const Words& words, std::string_view line) override;
    const char* Obey(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void Arrive(Player& player) override;

    bool IsForSale(const Player& player, std::string_view sku);                      // coins or a pack, for money
    void GivePack(Player& player, std::string_view sku);                             // after it is paid
    bool TakeReceipt(Player& player, std::string_view sku, std::string_view order);  // true: they have its goods
    std::vector<std::string> Skus();
    void EndRest(Player& player) const;
private:
    // A thing in the market. The crate comes first, and is another one each week.
    struct Item {
        std::string Key = {}, Title = {};
        Amounts Holds = {}, Costs = {};
        int AWeek = 1, Bridge = 1;
    };
    struct Category {
        std::string Key = {}, Look = {};
        std::vector<Item> Items = {};
    };
    // Resources, or some hours without raids.
    struct Goods {
        std::string Type = {};
        Amounts Holds = {};
        int Coins = 0, RestHours = 0;
    };
    struct Pack {
        std::string Sku = {}, Look = {};
        Amounts Holds = {};
        int Coins = 0, Available = 1, FromDay = 1, EveryDays = 7, Order = 0;
    };

    void Load();  // when it is first needed
    std::vector<Item> ItemsOf(std::string_view category) const;
    int LeftOf(const Player& player, const std::string& key, int most, int everyDays) const;
    static void Count(Player& player, const std::string& key, int count, int period);
    int PeriodOf(int everyDays) const;
    std::string GroupOf(const Pack& pack) const;  // "pack_toolbox_3": the offer of these two weeks

    bool IsOnSale(const Player& player, const Pack& pack) const;
    bool IsAtLeisure(const Player& player, const BaseChange& base) const;
    const Pack* FindNewPack(const Player& player) const;  // the next one that opens by itself
    void ShowPack(const Player& player, BaseChange& base) const;
    void ShowCrate(const Player& player, BaseChange& base, const BaseObject& market) const;
    void ListItem(const Player& player, BaseChange& base, const BaseObject& market, std::string_view category,
        size_t index) const;
    void TellPlaces(std::string& lines) const;  // where the market has each part
    void ListGoods(Player& player) const;
    void ListCategory(Player& player, BaseChange& base, const BaseObject& market, std::string_view category) const;
    void ListOffers(const Player& player, BaseChange& base, BaseObject& store, std::string_view request) const;
    // null: it is sold; else why not
    const char* Sell(Player& player, BaseChange& base, const std::string& category, const Item& item, int count) const;
    const char* BuyByKey(Player& player, BaseChange& base, const BaseObject& market, std::string_view key) const;
    const char* BuyItem(Player& player, BaseChange& base, BaseObject& market, const Words& words);
    bool IsRestSold(const Player& player) const;
    const char* BuyGoods(Player& player, BaseChange& base, std::string_view id) const;

    std::vector<Category> mCategories;
    std::vector<Item> mCrates;
    int mCratesFrom = 1;  // the first day on which they open by themselves
    std::vector<Goods> mGoods;
    std::vector<Pack> mPacks;
};

}  // namespace qd::server
