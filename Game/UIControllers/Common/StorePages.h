#pragma once
#include "Platform/Base/Object.h"

namespace qd {

// One page of the store. It is a category of the market, or a page that the server lists in
// "dialog.StoreMenu.storePages" and that has a definition.
struct StorePageItemData : ZelObject {
    std::string Type;            // the page's type; for the market, the key of the category
    std::string TabContextPath;  // the node for `Parts/StoreTab`; contains "theme" and the "count" of new items
    std::string PageContextPath;
    std::string ThemeContextPath;  // the node with the page's title, description and picture
    std::string Template, DialogTag;
    std::string MarketCategory;
    // The name of a dialog that `StorePages::Open` opens in its own way, such as "BuyCoins". If empty, `Template` is
    // opened.
    std::string DialogOpenOverride;
    int SortOrder = std::numeric_limits<int>::max();
    bool RequiresAmber = false, RequiresTemporalShard = false;
};

namespace StorePages {

std::vector<Ref<StorePageItemData>> List();
// the name of a category's tab; the tabs of other pages are named by their type
std::string TabOfCategory(std::string_view key);
std::string BindString();
// Writes how many new items each page has. `shown` is the tab of the page that the player sees, whose items no longer
// count as new.
void CountNew(const std::vector<Ref<StorePageItemData>>& pages, std::string_view shown);
// Returns false if the page can't open now. The coin store opens only when the server has answered.
bool Open(const StorePageItemData& page);
// Opens the page of this type, or the first page if `type` is empty.
void OpenStore(std::string_view type = {});

}  // namespace StorePages

}  // namespace qd
