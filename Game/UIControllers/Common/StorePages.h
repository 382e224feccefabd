#pragma once
#include "Platform/Base/Object.h"

namespace qd {

// One page of the store: a category of the market, or a page that the server lists in "dialog.StoreMenu.storePages" and
// that has a definition.
struct StorePageItemData : ZelObject {
    std::string Type;              // the page's type, or the key of its category
    std::string TabContextPath;    // the node for `Parts/StoreTab`, with "theme" and the "count" of new items
    std::string PageContextPath;   // the node to which the page is bound
    std::string ThemeContextPath;  // the node with its title, description and picture
    std::string Template, DialogTag;
    std::string MarketCategory;
    std::string DialogOpenOverride;  // "BuyCoins", "Resources" and "ItemMarket" are opened by records of their own
    int SortOrder = std::numeric_limits<int>::max();
    bool RequiresAmber = false, RequiresTemporalShard = false;
};

namespace StorePages {

std::vector<Ref<StorePageItemData>> List();       // all pages in the order of their tabs
std::string TabOfCategory(std::string_view key);  // the name of a category's tab; other pages use their type
std::string BindString();                         // the values on which the list of pages depends
// Writes how many new items each page has. The shown page, whose tab's name is `shown`, has none.
void CountNew(const std::vector<Ref<StorePageItemData>>& pages, std::string_view shown);
// False if the page can't open, or not yet: before the coin store opens, the server is asked.
bool Open(const StorePageItemData& page);
// Opens the page of that type, or the first one. Tabs lead from there to the others, see `Parts/StoreTabs`.
void OpenStore(std::string_view type = {});

}  // namespace StorePages

}  // namespace qd
