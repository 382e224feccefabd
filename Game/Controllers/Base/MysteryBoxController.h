#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/HUDNotificationManager.h"

namespace qd {

// All boxes of one kind that the player has. When a box is opened, the server chooses its contents, and the player has
// to take them. Until then "contents" has a row for each item.
class MysteryBoxController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text TAG = "MysteryBox";
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    void OnPropertySet(Text name, const Value& value) override;

    int Count() const { return mCount; }
    int NumItems() const { return mNumUnclaimedItems; }  // how many items are in the open box; -1: none was opened yet
    bool HaveBoxData() const { return mHaveBoxData; }    // a box is open
    bool Displayed = false;                              // the player has seen what is in the open box
    // Keeps the notice about a new box, to end it when there are fewer boxes than notices.
    void AddNotification(HUDNotificationItem& notice, bool isHistory = false);

    // ---- Orders ----

    void RequestOpen();
    void ForgetTaken();      // forgets the open box if its items were taken together with others, or on another device
    void RequestClaim();     // takes all items of the open box
    static bool IsTaking();  // true until the server has sent the items that were taken last
    void RequestDestroy();
    // These functions open `count` boxes of this kind, or all boxes, and take their contents. They return how many
    // boxes that will be. `OnAllMysteryBoxesOpened` is raised with the result.
    int RequestOpenMultipleBoxes(int count);
    static int RequestOpenAll();
    void RequestPropBoxTest(int count);  // for developers: asks the server what `count` boxes would contain

    // ---- The items in the open box, and whether there is room for them ----

    // marks the items for which the player has no room; there is always room for resources
    void UpdateItemQuantities();
    bool CanClaimAllItems() const;
    int GetClaimableItemCount() const;  // how many items the player has room for, not counting resources

    Event<> OnMysteryBoxOpened, OnAllItemsClaimed;
    Event<int> OnBoxCountUpdate;
    static inline Event<> OnMysteryBoxUpdated;  // raised for any kind of box
private:
    static constexpr Logger log = Log::GetLoggerForClass<MysteryBoxController>();
    static const LineTable<MysteryBoxController> EVENTS;
    bool ResponseOnOpened(std::optional<Text> items);
    void ResponseOnDeleted();
    bool ReadContents(Text items, std::string& problem);
    void CountInHud(int count);
    int CountOfOthers() const;
    template <class Visit> void IterateContentsContext(const Visit& visit) const;
    void KeepNotices(int most);
    std::vector<WeakRef<HUDNotificationItem>> mNotices;  // the oldest first
    int mNumUnclaimedItems = -1, mCount = 0;
    int mCountWhenOpened = 0;
    int mCounted = 0;  // how many boxes of this kind are counted in "hud.numInventoryItems"
    bool mHaveBoxData = false;
};

}  // namespace qd
