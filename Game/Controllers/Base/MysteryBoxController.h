#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/HUDNotificationManager.h"

namespace qd {

// All boxes of one kind that the player has. When the player opens a box, the server chooses its contents, and the
// player has to take the items. Until then, "contents" in the data tree has a row for each item.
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
    // how many items are in the open box; -1: no box was opened yet
    int NumItems() const { return mNumUnclaimedItems; }
    bool HaveBoxData() const { return mHaveBoxData; }  // a box is open, and its items weren't taken yet
    bool Displayed = false;
    // Stores the notice about a new box.
    void AddNotification(HUDNotificationItem& notice, bool isHistory = false);

    // ---- Orders ----

    void RequestOpen();
    void ForgetTaken();  // call it when the open box's items were taken by another order or on another device
    void RequestClaim();
    static bool IsTaking();  // true until the server has sent the items of the box that was taken last
    void RequestDestroy();
    // Open `count` boxes of this kind, or all boxes of all kinds, and take their contents. Return how many boxes are
    // opened. `OnAllMysteryBoxesOpened` is raised with the result.
    int RequestOpenMultipleBoxes(int count);
    static int RequestOpenAll();
    void RequestPropBoxTest(int count);  // for developers: asks the server for the contents of `count` random boxes

    // ---- Items in the open box, and room for them ----

    // Marks the items for which the player has no room. Resources always have room.
    void UpdateItemQuantities();
    bool CanClaimAllItems() const;
    int GetClaimableItemCount() const;  // how many items the player has room for; resources don't count

    Event<> OnMysteryBoxOpened, OnAllItemsClaimed;
    Event<int> OnBoxCountUpdate;
    static inline Event<> OnMysteryBoxUpdated;  // also raised when boxes of another kind change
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
    std::vector<WeakRef<HUDNotificationItem>> mNotices;
    int mNumUnclaimedItems = -1, mCount = 0;
    int mCountWhenOpened = 0;
    int mCounted = 0;  // how many of these boxes "hud.numInventoryItems" includes now
    bool mHaveBoxData = false;
};

}  // namespace qd
