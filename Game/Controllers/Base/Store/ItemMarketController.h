#pragma once
#include "Game/Controllers/Base/Store/SaleNoticeController.h"
#include "Game/Utils/Prices/PriceQuote.h"

namespace qd {

class FleetCommanderController;

class PendingOrder;

// The item market. An order only has the position of an item in the latest listing, and the server may sell another
// item there by now. So before each order, this class requests the category's listing again and looks for the item that
// the player wants. If the purchase fails, the player gets a message.
class ItemMarketController : public SaleNoticeController {
public:
    static constexpr Text TAG = "ItemMarket", NODE_PATH = "instances.base.ItemMarket";
    enum class PurchaseState { None, PendingPurchase, PostPurchase };  // the values of an item's "pendingPurchase"

    // What the player has agreed to buy.
    struct WantedOffer {
        std::string Category;
        PriceQuote Each = {};
        int Quantity = 1;
        std::string Name = {};  // the name that the player has seen
        int Lost = 0;           // how many items of a pack the player can't get for lack of room
    };
    struct PurchaseAtMaxError {
        int Requested = 0, WillGet = 0;
        std::string TypeName;
    };
    struct CanPurchaseResult {
        bool IsAnythingClaimable = false;
        std::vector<PurchaseAtMaxError> AtMaxErrors;
    };

    ItemMarketController();
    void Init() override;
    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || SaleNoticeController::DispatchEvent(line);
    }

    const std::vector<std::string>& SortedCategoryKeys() const { return mSortedCategoryKeys; }
    // Asks the server for the category's listing. `OnCategoryItemsLoaded` is raised with the answer.
    void RequestInventoryContents(Text category);
    bool RequestPurchase(WantedOffer wanted);  // false: the player is already buying this item
    void RequestDirectPurchase(Text itemKey);  // for links that lead directly to an item
    void NoteIAMSeen();  // call it when the player has seen the special offer, whose dialog opens by itself
    const Context* FindOffer(const WantedOffer& wanted) const;
    bool IsBuying(Text type) const;
    CanPurchaseResult CheckCanPurchase(const Context& item, int quantity) const;
    // What a commander gains from experience that the player buys; all 0 if the player doesn't have the commander.
    struct Gain {
        int Count = 0;  // how many of the bought items are of use to the commander
        int64_t XP = 0;
        int Level = 0;
    };
    static FleetCommanderController* CommanderOf(const Context& type);
    static Gain CommanderGain(const Context& content, const Context& type, int quantity);

    Event<Text, int> OnCategoryItemsLoaded;
    // Whether the player has bought the item, the item's path below "instances.base.ItemMarket", and its category.
    Event<bool, Text, Text> OnPurchaseCompleted;
    Event<> OnMarketCategoryEnabled;
private:
    struct Inventory {
        std::unique_ptr<Countdown> Start, End;
    };
    // A purchase, from the player's confirmation to the server's answer.
    struct Purchase {
        int Id;
        WantedOffer What;
        std::string Place;  // the item's path below "instances.base.ItemMarket"
        Ref<PendingOrder> Answer;
        // True once the order was sent, or the item has turned out to be gone. Until then, the purchase waits for a new
        // listing of its category.
        bool IsHandled = false;
    };

    static constexpr Logger log = Log::GetLoggerForClass<ItemMarketController>();
    static const LineTable<ItemMarketController> EVENTS;
    static const PropertyTable<ItemMarketController> PROPERTIES;
    void OnNotifTypeChanged() override;

    void ResponseOnSortedCategories(LineSubject, std::optional<Text> keys);
    void ResponseOnItemContents(LineSubject, Text item, std::optional<Text> entries);
    void ResponseOnItemAllCost(LineSubject, Text item, std::optional<Text> entries);
    void ResponseOnItemDepends(LineSubject, Text item, std::optional<Text> depends);
    void ResponseOnClearStats(LineSubject, Text item);
    void DropFrom(Text category, int count);
    void ResponseOnEndItemList(LineSubject, Text category, int count);
    void ResponseOnInventoryTimes(LineSubject, Text inventory, float start, float end);
    void ResponseOnPurchaseSuccess(LineSubject, Text item, Text category) { EndPurchase(true, item, category); }
    void ResponseOnPurchaseFail(LineSubject, Text item, Text category) { EndPurchase(false, item, category); }
    void ResponseOnDirectPurchaseSuccess(LineSubject, Text key);
    void ResponseOnDirectPurchaseFail(LineSubject, Text key, Text reason, Text category);
    void ResponseOnDirectPurchaseFailFatal(LineSubject, Text key, Text reason);
    void ResponseOnStorePages(LineSubject, std::optional<Text> pages);
    void ResponseOnOfferInfo(LineSubject, Text id, Text link, Text theme);
    void ResponseOnOfferTimes(LineSubject, Text id, float seconds);
    void ResponseOnEndOfOfferInfo(LineSubject, Text id);
    void ResponseOnDeleteOfferInfo(LineSubject, Text id) { DeleteOfferData(id); }

    void SetCategoryKey(Text name, Text key);
    void SetCategoryLook(Text name, Text look);
    void SetCategoryEnabled(Text name, int isEnabled);
    void SetSaleBanner(Text name, Text banner);
    void SetTheme(Text name, Text theme);
    void SetInventory(Text name, Text inventory);
    void SetHasNewStoreItem(int hasNew) { Context::Root().SetItem("hud.hasNewStoreItem", hasNew); }

    Inventory& GetInventoryTimers(Text inventory);
    void ReadEntries(const std::string& item, Text list, Text entries);
    void EndPurchase(bool isBought, Text item, Text category);
    void ShowState(const std::string& place);
    void Restock(std::string place);
    void OnRestocked() { Restock({}); }
    std::string FindPlace(const WantedOffer& wanted) const;
    Purchase* NextToOrder();
    void ListNext();
    void Order(Purchase& purchase);
    void OnWaited(int id);
    void SetActive(Text inventory, int isActive);
    Context& OfferData(Text id);
    void DeleteOfferData(Text id);

    std::vector<std::string> mSortedCategoryKeys;
    std::map<std::string, Inventory, std::less<>> mInventories;
    std::map<std::string, std::unique_ptr<Countdown>, std::less<>> mOfferTimers;
    std::vector<Purchase> mPurchases;
    int mLastPurchase = 0;
    // The category that a dialog wants to show. The categories of purchases are requested first.
    std::string mRequestedCategory;
    std::vector<std::string> mListed;  // categories whose listings were requested and haven't come yet
    std::string mRestocked;            // the position of the item that the player has just bought
    // The position of the item whose purchase was given up. The server may still answer it.
    std::string mUnanswered;
    Countdown mRestock{*this};
};

}  // namespace qd
