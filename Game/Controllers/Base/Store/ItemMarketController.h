#pragma once
#include "Game/Controllers/Base/Store/SaleNoticeController.h"
#include <map>

namespace qd {

class FleetCommanderController;

// What others sell, by categories: the server lists one when it is asked for. Things are bought by category and key,
// since places in a listing change: before an order goes out, that key is looked for in the newest listing. One
// purchase of a thing is under way at a time. Dialogs read "cat.CATEGORY.itms.N" in its node, at
// "instances.base.ItemMarket".
class ItemMarketController : public SaleNoticeController {
public:
    static constexpr Text TAG = "ItemMarket", PLACE = "instances.base.ItemMarket";
    enum class PurchaseState { None, PendingPurchase, PostPurchase };  // "pendingPurchase" of an item

    // What the player has agreed to.
    struct Wish {
        std::string Category, Key;
        int Quantity = 1;
        int Coins = 0;  // at most, for all of them
    };
    struct PurchaseAtMaxError {
        int Requested = 0, WillGet = 0;
        std::string TypeName;
    };
    struct CanPurchaseResult {
        bool IsAnythingClaimable = false;
        std::vector<PurchaseAtMaxError> AtMaxErrors;  // what there is no room for
    };

    ItemMarketController();
    void Init() override;
    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || SaleNoticeController::DispatchEvent(line);
    }

    const std::vector<std::string>& SortedCategoryKeys() const { return mSortedCategoryKeys; }
    void RequestInventoryContents(Text category);  // then comes `OnCategoryItemsLoaded`
    bool RequestPurchase(const Wish& wish);        // false: it is being bought already
    void RequestDirectPurchase(Text itemKey);      // from a link
    void NoteIAMSeen();                            // the offer that shows itself
    CanPurchaseResult CheckCanPurchase(const Context& item, int quantity) const;
    static int RemainingCommanderXP(const Context& content, const Context& type, int quantity);

    Event<Text, int> OnCategoryItemsLoaded;
    Event<bool, Text, Text> OnPurchaseCompleted;  // whether, the key, and the category
    Event<> OnMarketCategoryEnabled;
private:
    struct Purchase {
        PurchaseState State = PurchaseState::None;
        std::unique_ptr<Countdown> Timer;
    };
    struct Inventory {
        std::unique_ptr<Countdown> Start, End;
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

    void ReadEntries(const std::string& item, Text list, Text entries);
    void EndPurchase(bool isBought, Text item, Text category);
    void SetState(const std::string& place, PurchaseState state);
    void OnPurchaseWaited(Text place) { SetState(std::string(place), PurchaseState::None); }
    bool SendWish();
    void GiveUp();
    void SetActive(Text inventory, int isActive) {
        Node().SetItem("inv." + std::string(inventory) + ".active", isActive);
    }
    Context& OfferData(Text id);
    void DeleteOfferData(Text id);

    std::vector<std::string> mSortedCategoryKeys;
    std::map<std::string, Purchase, std::less<>> mPurchases;  // by places of items
    std::map<std::string, Inventory, std::less<>> mInventories;
    std::map<std::string, std::unique_ptr<Countdown>, std::less<>> mOfferTimers;
    std::string mLastCategoryListing;
    std::optional<Wish> mWaiting;  // for a new listing
    Countdown mWaitingTimer{*this};
};

}  // namespace qd
