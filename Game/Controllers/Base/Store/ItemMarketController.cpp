#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Game/Controllers/Base/Store/MarketOffer.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Game/Utils/Stats/FleetCommanderXP.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include <ranges>

namespace qd {

// seconds before the player can buy the same item again
static constexpr double FAKE_RESTOCK_TIME = 2;
static constexpr std::string_view ANALYTICS_DIRECT_PURCHASE = "item_market_direct";

const LineTable<ItemMarketController> ItemMarketController::EVENTS(
    {
        // the keys of all categories in their order: KEY;KEY
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnSortedCategories>("catl")},
        // what the item contains
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnItemContents>("ict")},
        // what the item costs
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnItemAllCost>("iac")},
        // what the player must have to buy the item
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnItemDepends>("idp")},
        // the item's statistics are out of date
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnClearStats>("css")},
        // all items of the category were sent; there are COUNT
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnEndItemList>("eil")},
        // in how many seconds this group of goods is for sale, and until when
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnInventoryTimes>("invt")},
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnPurchaseSuccess>("pps")},
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnPurchaseFail>("ppf")},
        // the player has bought an item by a link
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnDirectPurchaseSuccess>("dps")},
        // the player lacks something for this purchase
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnDirectPurchaseFail>("dpf")},
        // nobody can buy what the link names
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnDirectPurchaseFailFatal>("dpff")},
        // the store's pages, each with its place: PAGE:PLACE;PAGE:PLACE
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnStorePages>("smp")},
        // an offer, the link to its item, and its looks
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnOfferInfo>("oi")},
        // how long the offer is still open
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnOfferTimes>("ot")},
        // all values of the offer were sent
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnEndOfOfferInfo>("eoo")},
        // the offer is gone
        {decltype(EVENTS)::On<&ItemMarketController::ResponseOnDeleteOfferInfo>("doi")},
    },
    2);
const PropertyTable<ItemMarketController> ItemMarketController::PROPERTIES{
    {decltype(PROPERTIES)::On<&ItemMarketController::SetCategoryKey>("*.key")},
    {decltype(PROPERTIES)::On<&ItemMarketController::SetCategoryLook>("*.visType")},
    {decltype(PROPERTIES)::On<&ItemMarketController::SetCategoryEnabled>("*.enabled")},
    {decltype(PROPERTIES)::On<&ItemMarketController::SetSaleBanner>("*.saleBanner")},
    {decltype(PROPERTIES)::On<&ItemMarketController::SetSaleBanner>("*.saleBannerParam")},
    {decltype(PROPERTIES)::On<&ItemMarketController::SetTheme>("*.itemTheme")},
    {decltype(PROPERTIES)::On<&ItemMarketController::SetTheme>("*.consTheme")},
    {decltype(PROPERTIES)::On<&ItemMarketController::SetTheme>("*.itemTitle")},
    {decltype(PROPERTIES)::On<&ItemMarketController::SetTheme>("*.itemDescription")},
    {decltype(PROPERTIES)::On<&ItemMarketController::SetInventory>("*.inv")},
    {decltype(PROPERTIES)::On<&ItemMarketController::SetHasNewStoreItem>("hasNewStoreItem")},
};

static std::string ItemsOf(std::string_view category) { return "cat." + std::string(category) + ".itms"; }

ItemMarketController::ItemMarketController()
    : SaleNoticeController(
          {"iam.id", "iam.tagTheme", "iam.tagParam", "iam.tagText", "iam.remainingTime", "iam.timer"}) {}

void ItemMarketController::Init() {
    SaleNoticeController::Init();
    SetActive("static", 1);
    SetHasNewStoreItem(0);
}

void ItemMarketController::Dispose() {
    if (IsDisposed()) return;
    for (const Purchase& purchase : mPurchases) purchase.Answer->Dispose();
    SaleNoticeController::Dispose();
}

void ItemMarketController::OnPropertySet(Text name, const Value& value) {
    PROPERTIES.Dispatch(*this, name, value);
    if (!IsDisposed()) SaleNoticeController::OnPropertySet(name, value);
}

void ItemMarketController::OnNotifTypeChanged() {
    if (const Ref<BaseController> base = Controller()) base->OnMarketNotifChanged.Raise(*this);
}

// ---- Values from the server ----

// Creates a category's list of items when the server sends "cat.CATEGORY.key". The name of an item's key has more dots.
void ItemMarketController::SetCategoryKey(Text name, Text) {
    if (!name.starts_with("cat.") || std::ranges::count(name, '.') != 2) return;
    Node().Get<ContextList>(std::string(name.substr(0, name.rfind('.'))) + ".itms");
}

void ItemMarketController::SetCategoryLook(Text name, Text look) {
    Node().SetItem(std::string(name.substr(0, name.rfind('.'))) + ".themePath",
        ">/dialog.marketCategoryThemes." + std::string(look));
}

void ItemMarketController::SetCategoryEnabled(Text, int isEnabled) {
    if (isEnabled == 1) OnMarketCategoryEnabled.Raise();
}

void ItemMarketController::SetSaleBanner(Text name, Text) {
    const Ref<Context> place = Node().Get(name.substr(0, name.rfind('.')));
    ContextUtils::CreateSaleTagContext(
        *place, place->GetValueOrElse("saleBanner", ""), place->GetValueOrElse("saleBannerParam", ""));
}

void ItemMarketController::SetTheme(Text name, Text theme) {
    static constexpr struct {
        // The server sends the key of a theme, as a value whose name ends with `Ending`. The client writes a link to
        // this theme beside the value. The name of the link ends with `To`.
        Text Ending, Place, OrElse, To;
    } THEMES[] = {{".itemTheme", "dialog.marketItemTheme.", "MARKET_ITEM_THEME_SINGLE", ".theme"},
        {".consTheme", "dialog.consumableCostTheme.", "CONSUMABLE_COST_THEME_DEFAULT", ".consThemeData"},
        {".itemTitle", "dialog.itemTitle.", "ITEM_TITLE_DEFAULT", ".itemTitleData"},
        {".itemDescription", "dialog.itemPackDescription.", "ITEM_DESCR_DEFAULT", ".itemDescriptionData"}};
    const auto& row = *std::ranges::find_if(THEMES, [&](const auto& each) { return name.ends_with(each.Ending); });
    std::string place = std::string(row.Place) + std::string(theme);
    if (theme.empty() || !Context::Root().Exists(place)) place = std::string(row.Place) + std::string(row.OrElse);
    Node().SetItem(std::string(name.substr(0, name.rfind('.'))) + std::string(row.To), ">!/" + place);
}

void ItemMarketController::SetInventory(Text name, Text inventory) {
    GetInventoryTimers(inventory);
    Node().SetItem(std::string(name) + "Data", ">/" + FullContextStr() + ".inv." + std::string(inventory));
}

// ---- The listing ----

void ItemMarketController::RequestInventoryContents(Text category) {
    mRequestedCategory = category;
    if (!NextToOrder()) ListNext();
}

void ItemMarketController::ResponseOnSortedCategories(LineSubject, std::optional<Text> keys) {
    mSortedCategoryKeys.clear();
    for (const Text key : Split(keys.value_or(""), ';'))
        if (!key.empty()) mSortedCategoryKeys.emplace_back(key);
}

// Adds the values that only some offers have. Experience for a commander is sold as a number of hits on enemies, so the
// offer says which level these enemies have.
static void AddMore(Context& row, const std::vector<std::string_view>& fields, const std::string& stats) {
    const std::string offerType = row.GetValueOrElse("offerType", "");
    const bool isHull = offerType == "prefittedHull"
        || (offerType == "item" && row.GetValueOrElse("type.tag", "") == "Hull");
    int level = 0;
    if (isHull) {
        const size_t parts = (fields.size() - 2) / 2;
        row.SetItem("hullComponents.count", static_cast<int>(parts));
        for (size_t i = 0; i < parts; ++i)
            row.SetPlainText("hullComponents." + std::to_string(i),
                std::string(fields[2 + 2 * i]) + ":" + std::string(fields[3 + 2 * i]));
        row.SetItem("shipStats", stats);
    } else if (offerType == "fleetCommanderXP" && fields.size() > 2 && FromText(fields[2], level))
        row.SetItem("targetLevel", level);
}

// If all pieces of a blueprint are sold together, they are shown as one whole blueprint.
static void MarkWholeBlueprint(Context& row) {
    const bool isWhole = row.GetValueOrElse("type.tag", "") == "Blueprint"
        && row.GetValueOrElse("quantity", 0) >= row.GetValueOrElse("type.pieces", 0);
    if (isWhole) row.SetItem("quantity", 1);
    row.SetItem("isWhole", isWhole ? 1 : 0);
    row.SetItem("invCategoryData",
        isWhole ? ">!/categories.BlueprintFull"
                : ">!/objects." + row.GetValueOrElse("type.type", "") + ".invCategoryData");
}

void ItemMarketController::ReadEntries(const std::string& item, Text list, Text entries) {
    const bool isContents = list == "contents";
    const std::string place = item + "." + std::string(list);
    std::vector<Ref<Context>> rows;
    bool isComplete = true;
    int index = -1;
    for (const Text entry : Split(entries, ';')) {
        if (entry.empty()) continue;
        ++index;
        const std::vector<Text> fields = Split(entry, ':');
        int quantity = 0;
        if (fields.size() < 2 || !FromText(fields[1], quantity) || !DefinitionOf(fields[0])) {
            log.Error("An entry of ", place, " can't be read: ", entry);
            isComplete = false;
            continue;
        }
        const auto row = New<ContextMap>();
        GameContextUtils::CreateSubItemContext(*row, fields[0]);
        row->SetItem("quantity", quantity);
        row->SetItem("offerType", Node().GetValueOrElse(item + ".offerTypes." + std::to_string(index), "item"));
        if (isContents) {
            AddMore(*row, fields, ">/" + FullContextStr() + "." + item + ".shipStats." + std::to_string(index));
            MarkWholeBlueprint(*row);
        }
        rows.emplace_back(row);
    }
    // all at once, so that the cards on the screen change together
    Node().Get<ContextList>(place)->Replace(rows);
    Node().SetItem(item + ".allCount", index + 1);
    if (isContents) Node().SetPlainText(item + ".holds", entries);
    else Node().SetItem(item + ".hasUnknownCost", isComplete ? 0 : 1);
}

void ItemMarketController::ResponseOnItemContents(LineSubject, Text item, std::optional<Text> entries) {
    ReadEntries(std::string(item), "contents", entries.value_or(""));
}

void ItemMarketController::ResponseOnItemAllCost(LineSubject, Text item, std::optional<Text> entries) {
    ReadEntries(std::string(item), "allCost", entries.value_or(""));
}

void ItemMarketController::ResponseOnItemDepends(LineSubject, Text item, std::optional<Text> depends) {
    Node().SetPlainText(std::string(item) + ".depends", depends.value_or(""));
}

void ItemMarketController::ResponseOnClearStats(LineSubject, Text item) {
    for (const char* list : {".shipStats", ".offerTypes"}) Node().ClearData(std::string(item) + list);
}

// Removes the items that follow the first `count` ones, since they are no longer sold.
void ItemMarketController::DropFrom(Text category, int count) {
    std::vector<std::string> places;
    if (const Context* items = Node().Exists(ItemsOf(category)))
        for (const std::string_view key : items->Keys())
            if (int index = 0; FromText(key, index) && index >= count)
                places.push_back(ItemsOf(category) + "." + std::string(key));
    for (const std::string& place : std::views::reverse(places)) Node().ClearData(place);
}

void ItemMarketController::ResponseOnEndItemList(LineSubject, Text category, int count) {
    DropFrom(category, count);
    if (const Context* items = Node().Exists(ItemsOf(category)))
        for (const std::string_view key : items->Keys()) ShowState(ItemsOf(category) + "." + std::string(key));
    if (mRequestedCategory == category) mRequestedCategory.clear();
    if (const auto listed = std::ranges::find(mListed, category); listed != mListed.end()) mListed.erase(listed);
    // An order needs the item's position in the latest listing, so it waits if the category was requested again.
    const bool isLatest = std::ranges::find(mListed, category) == mListed.end();
    if (const Purchase* next = NextToOrder(); next && next->What.Category == category && isLatest) {
        for (Purchase* each = NextToOrder(); each && each->What.Category == category; each = NextToOrder())
            Order(*each);
        ListNext();
    }
    OnCategoryItemsLoaded.Raise(category, count);
}

// An inventory is a group of goods that the market sells only for a limited time. Returns the timers for its beginning
// and end.
ItemMarketController::Inventory& ItemMarketController::GetInventoryTimers(Text id) {
    const std::string place = "inv." + std::string(id);
    Inventory& times = mInventories[std::string(id)];
    if (times.Start) return times;
    times.Start = std::make_unique<Countdown>(*this, place + ".start");
    times.End = std::make_unique<Countdown>(*this, place + ".end");
    times.Start->Stop(), times.End->Stop();
    return times;
}

void ItemMarketController::ResponseOnInventoryTimes(LineSubject, Text id, float start, float end) {
    Inventory& times = GetInventoryTimers(id);
    SetActive(id, end > 0 && start <= 0 ? 1 : 0);
    times.Start->Stop(), times.End->Stop();
    if (start > 0) times.Start->Start(start, 0, Call::Make<&ItemMarketController::SetActive>(this, id, 1));
    if (end > 0) times.End->Start(end, 0, Call::Make<&ItemMarketController::SetActive>(this, id, 0));
}

// Opens or closes an inventory, a group of goods. The server sends the times in advance, and timers then call this
// function.
void ItemMarketController::SetActive(Text inventory, int isActive) {
    Node().SetItem("inv." + std::string(inventory) + ".active", isActive);
    if (const Ref<BaseController> base = Controller()) base->NoteChange();
}

void ItemMarketController::ResponseOnStorePages(LineSubject, std::optional<Text> pages) {
    if (!pages) return;
    const Ref<ContextList> list = Context::Root().Get<ContextList>("dialog.StoreMenu.storePages");
    list->Clear();
    for (const Text page : Split(*pages, ';')) {
        const size_t colon = page.find(':');
        if (colon == page.npos) continue;
        const auto row = New<ContextMap>();
        row->SetPlainText("type", page.substr(0, colon));
        row->SetPlainText("sortOrder", page.substr(colon + 1));
        list->SetItem(IContextList::ADD_TO_LIST_STR, ContextValue(row));
    }
}

// ---- Purchases ----

void ItemMarketController::ShowState(const std::string& place) {
    if (!Node().Exists(place)) return;
    const bool isPending = std::ranges::find(mPurchases, place, &Purchase::Place) != mPurchases.end();
    const PurchaseState bought = place == mRestocked ? PurchaseState::PostPurchase : PurchaseState::None;
    Node().SetItem(place + ".pendingPurchase", static_cast<int>(isPending ? PurchaseState::PendingPurchase : bought));
}

void ItemMarketController::Restock(std::string place) {
    mRestock.End();
    ShowState(std::exchange(mRestocked, std::move(place)));
    ShowState(mRestocked);
    if (!mRestocked.empty())
        mRestock.Run(New<ScheduledCall>(Call::Make<&ItemMarketController::OnRestocked>(this), FAKE_RESTOCK_TIME));
}

std::string ItemMarketController::FindPlace(const WantedOffer& wanted) const {
    const std::string items = ItemsOf(wanted.Category);
    if (const Context* listing = Node().Exists(items))
        for (const std::string_view index : listing->Keys())
            if (const Context* offer = listing->Exists(index); offer && wanted.Each.Covers(QuoteOf(*offer)))
                return items + "." + std::string(index);
    return {};
}

const Context* ItemMarketController::FindOffer(const WantedOffer& wanted) const {
    const std::string place = FindPlace(wanted);
    return place.empty() ? nullptr : Node().Exists(place);
}

bool ItemMarketController::IsBuying(Text type) const {
    const auto holds = [&](const std::string& place) {
        if (const Context* contents = place.empty() ? nullptr : Node().Exists(place + ".contents"))
            for (const std::string_view key : contents->Keys())
                if (contents->GetValueOrElse(std::string(key) + ".type.type", "") == type) return true;
        return false;
    };
    return holds(mRestocked) || holds(mUnanswered)
        || std::ranges::any_of(mPurchases, [&](const Purchase& purchase) { return holds(purchase.Place); });
}

ItemMarketController::Purchase* ItemMarketController::NextToOrder() {
    const auto next = std::ranges::find(mPurchases, false, &Purchase::IsHandled);
    return next == mPurchases.end() ? nullptr : &*next;
}

bool ItemMarketController::RequestPurchase(WantedOffer wanted) {
    const bool isThere = std::ranges::any_of(mPurchases, [&](const Purchase& other) {
        return other.What.Category == wanted.Category && other.What.Each.Item == wanted.Each.Item;
    });
    if (isThere || IsDisposed()) return false;
    const bool isFirst = !NextToOrder();
    const std::string place = FindPlace(wanted);
    mPurchases.push_back({++mLastPurchase, std::move(wanted), place, New<PendingOrder>()});
    (void)mPurchases.back().Answer->Begin(
        Id(), Call::Make<&ItemMarketController::OnWaited>(this, mPurchases.back().Id));
    mPurchases.back().Answer->SetLossNotice(mPurchases.back().What.Name);
    ShowState(place);
    if (isFirst) ListNext();
    return true;
}

void ItemMarketController::ListNext() {
    const Purchase* next = NextToOrder();
    const std::string category = next ? next->What.Category : std::exchange(mRequestedCategory, {});
    if (category.empty()) return;
    mListed.push_back(category);
    Comms()->List(Id(), category);
}

// Orders the item, but only if the market still sells it as the player has seen it, and for no more than the player has
// agreed to pay.
void ItemMarketController::Order(Purchase& purchase) {
    const std::string place = FindPlace(purchase.What);
    purchase.IsHandled = true;
    if (place.empty()) {
        log.Warn("It can't be bought any more: ", purchase.What.Category, ", ", purchase.What.Each.Item);
        PriceQuote::ShowNothingBought(purchase.What.Name);
        return purchase.Answer->End();
    }
    ShowState(std::exchange(purchase.Place, place));
    ShowState(place);
    Comms()->PurchaseFromStoreQuantity(Id(), place.substr(place.rfind('.') + 1), purchase.What.Quantity);
    purchase.Answer->NoteSent();
}

void ItemMarketController::OnWaited(int id) {
    const auto found = std::ranges::find(mPurchases, id, &Purchase::Id);
    if (found == mPurchases.end()) return;
    const Purchase ended = std::move(*found);
    mPurchases.erase(found);
    ShowState(ended.Place);
    if (ended.IsHandled) mUnanswered = ended.Place;
    else {
        mListed.clear();  // these listings were requested too long ago, and won't come any more
        ListNext();
    }
    OnPurchaseCompleted.Raise(false, ended.Place, ended.What.Category);
}

void ItemMarketController::EndPurchase(bool isBought, Text item, Text category) {
    const std::string place = ItemsOf(category) + "." + std::string(item);
    log.Info("Purchase completed. Success: ", isBought, ", PackId: ", item, ", CategoryId: ", category);
    if (!Node().Exists(place)) return log.Error("There is no item ", place);
    const auto found = std::ranges::find_if(
        mPurchases, [&](const Purchase& purchase) { return purchase.IsHandled && purchase.Place == place; });
    if (found != mPurchases.end()) {  // if not found, the purchase was given up before this answer came
        if (!isBought) PriceQuote::ShowNothingBought(found->What.Name);
        found->Answer->Dispose();
        mPurchases.erase(found);
    }
    if (mUnanswered == place) mUnanswered.clear();
    if (isBought) Restock(place);
    else ShowState(place);
    OnPurchaseCompleted.Raise(isBought, place, category);
}

FleetCommanderController* ItemMarketController::CommanderOf(const Context& type) {
    const std::string name = type.GetValueOrElse("type", "");
    const auto isThat = [&](const FleetCommanderController& each) {
        return each.Node().GetValueOrElse("type.type", "") == name;
    };
    FleetCommanderController* commander = name.empty() ? nullptr : FindInBase<FleetCommanderController>(isThat);
    return commander && commander->Node().GetValueOrElse("level", 0) > 0 ? commander : nullptr;
}

ItemMarketController::Gain ItemMarketController::CommanderGain(
    const Context& content, const Context& type, int quantity) {
    const FleetCommanderController* commander = CommanderOf(type);
    if (!commander) return {};
    const int level = commander->Node().GetValueOrElse("level", 0);
    const int64_t before = FleetCommanderXP::GetFleetCommanderTotalXP(
        level, commander->Node().GetValueOrElse("xp", int64_t{0}));
    const FleetCommanderXP::HitXPResult hits = FleetCommanderXP::GetFleetCommanderHitXPBonus(
        content.GetValueOrElse("targetLevel", 0), quantity, level, before,
        type.GetValueOrElse("maxLevel", FleetCommanderXP::NO_LIMIT));
    return {hits.Count, hits.EndXP - before, hits.EndLevel};
}

ItemMarketController::CanPurchaseResult ItemMarketController::CheckCanPurchase(const Context& item, int packs) const {
    CanPurchaseResult result;
    const auto* contents = dynamic_cast<const ContextList*>(item.Exists("contents"));
    if (!contents) return result;
    for (const ContextValue value : contents->GetValueIterator()) {
        const Context* content = value.GetContext();
        const Context* type = content ? content->Exists("type") : nullptr;
        const int wanted = content ? content->GetValueOrElse("quantity", 0) * packs : 0;
        if (!type || wanted < 1) continue;
        bool hasSoftCap = false;
        int room = GameContextUtils::GetRemainingTillMax(*type, hasSoftCap);
        if (content->GetValueOrElse("offerType", "") == "fleetCommanderXP")
            room = CommanderGain(*content, *type, wanted).Count;
        result.IsAnythingClaimable |= room > 0;
        const int kept = room > 0 && hasSoftCap ? GameContextUtils::GetRemainingInLife(*type) : room;
        if (kept < wanted) result.AtMaxErrors.push_back({wanted, kept, type->GetValueOrElse("type", "")});
    }
    return result;
}

// ---- Purchases through links ----

static void LogDirectPurchase(
    std::string_view phase, std::string_view step, std::string_view id, std::string_view reason = {}) {
    const auto about = New<ValueMap>();
    if (!reason.empty()) about->Set("reasonId", reason);
    AnalyticsService::Inst().LogFunnel(ANALYTICS_DIRECT_PURCHASE, phase, step, id, about);
}

void ItemMarketController::RequestDirectPurchase(Text key) { Comms()->PurchaseFromStoreDirect(Id(), key); }

void ItemMarketController::ResponseOnDirectPurchaseSuccess(LineSubject, Text key) {
    LogDirectPurchase(AnalyticsFunnelPhases::PHASE_END, "completed_direct_purchase", key);
}

void ItemMarketController::ResponseOnDirectPurchaseFail(LineSubject, Text key, Text reason, Text category) {
    LogDirectPurchase(AnalyticsFunnelPhases::PHASE_STEP, "not_enough_to_purchase", key, reason);
    if (const Ref<BaseController> base = Controller())
        base->OnMarketDirectPurchaseFail.Raise(key, category, reason, *this);
}

void ItemMarketController::ResponseOnDirectPurchaseFailFatal(LineSubject, Text key, Text reason) {
    log.Remote(
        "ERROR.ItemMarketController.ResponseOnDirectPurchaseFailFatal", "Failed direct purchase of '", key, "'.");
    LogDirectPurchase(AnalyticsFunnelPhases::PHASE_CANCEL, "failed_start_purchase", key, reason);
    PriceQuote::ShowNothingBought("[/s.market_link_gone]");
}

// ---- Offers with a notice ----

void ItemMarketController::NoteIAMSeen() { Comms()->SetTriggedrOfferSeen(ActiveIAMId(), 1); }

Context& ItemMarketController::OfferData(Text id) {
    const std::string place = "offerInfo." + std::string(id);
    if (!Node().Exists(place)) {
        const Ref<Context> node = Node().Get(place);
        node->SetItem("marketLink", "");
        node->SetItem("theme", ">!/dialog.zezuRoduSectorActivityTheme.ACTIVITY_THEME_DEFAULT_BLANK");
    }
    std::unique_ptr<Countdown>& timer = mOfferTimers[std::string(id)];
    if (!timer) timer = std::make_unique<Countdown>(*this, place + ".timer");
    return Node().At(place);
}

void ItemMarketController::ResponseOnOfferInfo(LineSubject, Text id, Text link, Text theme) {
    Context& offer = OfferData(id);
    offer.SetPlainText("marketLink", link);
    const std::string place = "dialog.zezuRoduSectorActivityTheme." + std::string(theme);
    if (Context::Root().Exists(place)) offer.SetItem("theme", ">!/" + place);
    else log.Remote("ERROR.OfferAdditionalData.SetTheme", "Offer theme data is invalid: ", theme);
}

void ItemMarketController::ResponseOnOfferTimes(LineSubject, Text id, float seconds) {
    OfferData(id);
    mOfferTimers.find(id)->second->Start(seconds, 0, Call::Make<&ItemMarketController::DeleteOfferData>(this, id));
}

void ItemMarketController::ResponseOnEndOfOfferInfo(LineSubject, Text id) {
    const std::string place = "offerInfo." + std::string(id);
    Context* offer = Node().Exists(place);
    const Ref<BaseController> base = Controller();
    if (offer && base) base->OnMarketOfferDataLoaded.Raise(id, FullContextStr() + "." + place, *offer);
}

void ItemMarketController::DeleteOfferData(Text id) {
    if (const auto timer = mOfferTimers.find(id); timer != mOfferTimers.end()) timer->second->End();
    Node().ClearData("offerInfo." + std::string(id));
    if (const Ref<BaseController> base = Controller()) base->OnMarketOfferDataDeleted.Raise(id);
}

}  // namespace qd
