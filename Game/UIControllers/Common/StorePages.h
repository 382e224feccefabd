#pragma once
#include "Platform/Base/Object.h"

namespace qd {

// One page of the store: a category of the market, or what the server lists in "dialog.StoreMenu.storePages" and the
// definitions describe.
struct StorePageItemData : ZelObject {
    std::string Type;              // or the category's key
    std::string TabContextPath;    // "theme" and the "count" of new things, for `Parts/StoreTab`
    std::string PageContextPath;   // what it is bound to
    std::string ThemeContextPath;  // its title, description and picture
    std::string Template, DialogTag;
    std::string MarketCategory;
    std::string DialogOpenOverride;  // "BuyCoins", "Resources", "ItemMarket": opened by their records
    int SortOrder = std::numeric_limits<int>::max();
    bool RequiresAmber = false, RequiresTemporalShard = false;
};

namespace StorePages {

std::vector<Ref<StorePageItemData>> List();       // in their order
std::string TabOfCategory(std::string_view key);  // the name of its tab; those of other pages are their types
std::string BindString();                         // what the list follows from
// Writes how many new things each page has. The page that is shown (`shown`: its tab's name) has none.
void CountNew(const std::vector<Ref<StorePageItemData>>& pages, std::string_view shown);
// False while the page can't open, or doesn't yet: for the coin store the server is asked first.
bool Open(const StorePageItemData& page);
// The page of that type, else the first one. There is no menu before them: `Parts/StoreHead` leads from one to the
// next.
void OpenStore(std::string_view type = {});

}  // namespace StorePages

}  // namespace qd
