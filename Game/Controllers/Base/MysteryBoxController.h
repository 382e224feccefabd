#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/HUDNotificationManager.h"

namespace qd {

// All boxes of one kind that the player holds. What is in one is drawn by the server when it is opened, and comes once
// the player takes it: until then "contents" has a row for each item.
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
    int NumItems() const { return mNumUnclaimedItems; }  // in the open one; -1: none was opened yet
    bool HaveBoxData() const { return mHaveBoxData; }    // one is open
    bool Displayed = false;                              // the player has seen what is in it
    // The notice of a box that has come. It ends when the boxes are fewer than their notices.
    void AddNotification(HUDNotificationItem& notice, bool isHistory = false);

    // ---- Orders ----

    void RequestOpen();
    void ForgetTaken();      // the open one, when it went with others or on the player's other device
    void RequestClaim();     // all that is in the open one
    static bool IsTaking();  // a claim is under way: its items aren't there yet
    void RequestDestroy();
    // Opens so many boxes of this kind, or all boxes, and takes what is in them. Then comes `OnAllMysteryBoxesOpened`.
    // Both return how many boxes that will be.
    int RequestOpenMultipleBoxes(int count);
    static int RequestOpenAll();
    void RequestPropBoxTest(int count);  // for developers: what so many would bring

    // ---- What is in the open one, and whether there is room for it ----

    void UpdateItemQuantities();  // shows what has no room; a resource comes whole
    bool CanClaimAllItems() const;
    int GetClaimableItemCount() const;  // without resources, which always may come

    Event<> OnMysteryBoxOpened, OnAllItemsClaimed;
    Event<int> OnBoxCountUpdate;
    static inline Event<> OnMysteryBoxUpdated;  // any of them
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
    int mCounted = 0;  // its part of "hud.numInventoryItems"
    bool mHaveBoxData = false;
};

}  // namespace qd
