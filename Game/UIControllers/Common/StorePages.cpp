/*
 * Builds the list of store pages from two places in the context tree, the market's categories and
 * the pages listed by the server, and opens the dialog that fits a page. `List` turns usable
 * entries into page records, gives each a tab node and sorts them. Callers hand these records to
 * `CountNew`, which writes the numbers on the tabs, or to `Open`. The state lives in the context
 * tree, so the records can be made afresh at each call.
 */
#include "Game/UIControllers/Common/StorePages.h"
#include "Game/Doors/DialogStacking.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/StoreDialogs.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static constexpr std::string_view MENU = "dialog.StoreMenu", MARKET_CATEGORIES = "instances.base.ItemMarket.cat",
                                  THEMES = "/dialog.marketCategoryThemes.", STORE_TABS = "dialog.StoreMenu.tabs.";

// The prefix keeps a category apart from a server page of the same name, since both have their
// tabs under one node: the key "guns" gives "market_guns".
std::string StorePages::TabOfCategory(std::string_view key) { return "market_" + std::string(key); }

// A page's tab has a link to the title and picture of the page.
static void MakeTab(StorePageItemData& page, const std::string& name) {
    // The path has no leading slash, because it is used from the root; code that compares it with
    // a full path must add one. `ThemeContextPath` must be set before this call, as the link is
    // made from it.
    page.TabContextPath = std::string(STORE_TABS) + name;
    Context::Root().SetItem(page.TabContextPath + ".theme", ">" + page.ThemeContextPath);
}

static Ref<StorePageItemData> ReadCategory(const Context& category, const std::string& path) {
    const std::string look = category.GetValueOrElse("visType", "");
    // A category without "enabled" counts as switched off.
    if (look.empty() || category.GetValueOrElse("enabled", 0) != 1) return nullptr;
    const auto page = New<StorePageItemData>();
    page->Type = page->MarketCategory = category.GetValueOrElse("key", "");
    page->PageContextPath = path;
    page->ThemeContextPath = std::string(THEMES) + look;
    page->DialogTag = "MarketItem";
    page->DialogOpenOverride = "ItemMarket";
    // Without a "sortOrder" the page keeps the largest int and so goes to the end.
    page->SortOrder = category.GetValueOrElse("sortOrder", page->SortOrder);
    page->RequiresAmber = page->RequiresTemporalShard = true;
    MakeTab(*page, StorePages::TabOfCategory(page->Type));
    return page;
}

static Ref<StorePageItemData> ReadStorePage(Context& entry, const std::string& path) {
    const std::string type = entry.GetValueOrElse("type", "");
    // This is reset at each listing, even for an entry that is then left out.
    entry.SetItem("hasNew", 0);
    const Context* definition = type.empty() ? nullptr : Context::Root().Exists("dialog.storePages." + type);
    const std::string look = definition ? definition->GetValueOrElse("visualType", "") : "";
    // Without a definition `look` is empty, so the first test already returns and the null pointer
    // is not used.
    if (look.empty() || definition->GetValueOrElse("template", "").empty()) return nullptr;
    const auto page = New<StorePageItemData>();
    page->Type = type;
    page->PageContextPath = path;
    page->ThemeContextPath = std::string(THEMES) + look;
    page->Template = definition->GetValueOrElse("template", "");
    page->DialogTag = definition->GetValueOrElse("dialogTag", "");
    page->DialogOpenOverride = definition->GetValueOrElse("dialogOpenOverride", "");
    page->SortOrder = entry.GetValueOrElse("sortOrder", page->SortOrder);
    page->RequiresAmber = definition->GetValueOrElse("requiresAmber", 0) == 1;
    page->RequiresTemporalShard = definition->GetValueOrElse("requiresTemporalShard", 0) == 1;
    MakeTab(*page, type);
    return page;
}

std::vector<Ref<StorePageItemData>> StorePages::List() {
    std::vector<Ref<StorePageItemData>> pages;
    // A place that doesn't exist adds nothing, so the list can be empty.
    const auto readAll = [&](const std::string& place, const auto& read) {
        const Context* all = Context::Root().Exists(place);
        if (!all) return;
        for (const std::string_view key : all->Keys()) {
            const std::string path = place + "." + std::string(key);
            Context* entry = Context::Root().Exists(path);
            if (const Ref<StorePageItemData> page = entry ? read(*entry, "/" + path) : nullptr) pages.push_back(page);
        }
    };
    readAll(std::string(MARKET_CATEGORIES), &ReadCategory);
    readAll(std::string(MENU) + ".storePages", &ReadStorePage);
    // The sort is stable: pages with equal order stay as read, market categories before server
    // pages. Orders 10, none and 5 become 5, 10, none.
    std::ranges::stable_sort(pages, {}, [](const Ref<StorePageItemData>& page) { return page->SortOrder; });
    return pages;
}

// Counts the new items of each page. For the market, the server sends only the sum for all categories. The market's
// first page shows this sum.
void StorePages::CountNew(const std::vector<Ref<StorePageItemData>>& pages, std::string_view shown) {
    Context& root = Context::Root();
    // The player sees the new offers in the coin store, so they no longer count as new.
    if (shown == "coins") root.SetItem("hud.hasNewOffers", 0);
    bool isMarketTold = false;
    for (const Ref<StorePageItemData>& page : pages) {
        const bool isMarket = page->DialogOpenOverride == "ItemMarket";
        const char* news = page->DialogOpenOverride == "BuyCoins" ? "hud.hasNewOffers" : "";
        // The flag changes only at a market page, because `isMarket` is tested first. With two
        // categories and a sum of 3, the first tab gets 3 and the second 0.
        if (isMarket && !std::exchange(isMarketTold, true)) news = "hud.hasNewStoreItem";
        // The reset must come before the count is read, so that the tab of the page in view shows
        // 0.
        if (*news && page->TabContextPath == std::string(STORE_TABS) + std::string(shown)) root.SetItem(news, 0);
        root.SetItem(page->TabContextPath + ".count", *news ? root.GetValueOrElse(news, 0) : 0);
    }
}

std::string StorePages::BindString() {
    std::string text;
    // Only categories that exist now get a binding, such as
    // "[/instances.base.ItemMarket.cat.guns.enabled]", so a text made earlier doesn't cover one
    // that is added later.
    if (const Context* categories = Context::Root().Exists(MARKET_CATEGORIES))
        for (const std::string_view key : categories->Keys())
            text += "[/" + std::string(MARKET_CATEGORIES) + "." + std::string(key) + ".enabled]";
    return text;
}

bool StorePages::Open(const StorePageItemData& page) {
    // The needs of the page are written to the menu node whichever way it opens, and they stay
    // there even if the result is false.
    if (Context* menu = Context::Root().Exists(MENU)) {
        menu->SetItem("requiresAmber", page.RequiresAmber ? 1 : 0);
        menu->SetItem("requiresTemporalShard", page.RequiresTemporalShard ? 1 : 0);
    }
    UIManager& manager = UIManager::Inst();
    const std::string& way = page.DialogOpenOverride;
    // The dialog from which the player has opened the store stays open behind it.
    const auto open = [&](const Ref<DialogInitProperties>& record) {
        constexpr int PLACE = 10;
        PutInFrontOfLarge(*record, PLACE, page.DialogTag);
        return manager.QueueDialog(record);
    };
    if (way == "BuyCoins") return manager.QueueDialog(New<CoinStoreInitData>());
    if (way == "Blueprints") return open(New<BlueprintsInitData>());
    if (way == "Resources") return open(New<ResourcesStoreInitData>());
    if (way == "ItemMarket") return open(New<ItemMarketInitData>(page.MarketCategory));
    // Pages with no override, or with a name not handled above, end here. Market pages must not,
    // since `ReadCategory` gives them no template.
    return manager.QueueDialog(page.DialogTag, page.Template, DialogLoadCall::EmptyCall(), 50, 0);
}

void StorePages::OpenStore(std::string_view type) {
    const std::vector<Ref<StorePageItemData>> pages = List();
    const auto wanted = std::ranges::find(pages, type, [](const auto& page) { return std::string_view(page->Type); });
    // A type that no page has also leads to the first page, and with no pages nothing opens. For a
    // category, the type is its bare key and not the name of its tab.
    if (!pages.empty()) Open(wanted == pages.end() ? *pages[0] : **wanted);
}

}  // namespace qd
