#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/SessionValue.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

const LineTable<MysteryBoxController> MysteryBoxController::EVENTS(
    {
        // what is in the box that the player has opened
        {decltype(EVENTS)::On<&MysteryBoxController::ResponseOnOpened>("mo")},
        {decltype(EVENTS)::On<&MysteryBoxController::ResponseOnDeleted>("d")},
    },
    2);

void MysteryBoxController::Init() {
    BaseObjectController::Init();
    Write({{"numItems", -1}, {"type.count", 0}, {"why", ""}, {"giver", ""}});
}

// ---- Number of boxes ----

void MysteryBoxController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    if (IsDisposed() || name != "count" || !value.Read(mCount)) return;
    Node().SetItem("type.count", mCount);
    CountInHud(mCount);
    KeepNotices(std::max(mCount, 0));
    OnBoxCountUpdate.Raise(mCount);
    OnMysteryBoxUpdated.Raise();
    if (mCount < 1) return Dispose();
    const Ref<BaseController> base = Controller();
    if (!base || IsDisposed()) return;
    base->OnMysteryBoxReady.Raise(*this);
}

// Stores a notice about a new box. In a new session, the server also repeats notices about boxes that were already
// opened. So if there are more notices than boxes, the oldest notices are removed. While there is no box, all notices
// stay, since a notice may come before its box.
void MysteryBoxController::AddNotification(HUDNotificationItem& notice, bool isHistory) {
    mNotices.emplace_back(&notice);
    if (isHistory && mCount > 0) KeepNotices(mCount);
}

// Ends the oldest notices until only `most` are left. Players can also open a box without its notice, which would then
// stay.
void MysteryBoxController::KeepNotices(int most) {
    std::erase_if(mNotices, [](const auto& notice) { return !notice || !notice->IsQueued(); });
    while (static_cast<int>(mNotices.size()) > most) {
        const Ref<HUDNotificationItem> oldest = mNotices.front().Hold();
        mNotices.erase(mNotices.begin());
        if (oldest) oldest->End();
    }
}

// The server may replace this object with another one for the same type of box. Returns how many boxes the other object
// has; 0 if there is none.
int MysteryBoxController::CountOfOthers() const {
    const Ref<BaseController> base = Controller();
    const std::string type = Node().GetValueOrElse("type.type", "");
    const auto* other = base ? base->FindObj<MysteryBoxController>([&](const MysteryBoxController& each) {
        return &each != this && !each.IsDisposed() && each.Node().GetValueOrElse("type.type", "") == type;
    })
                             : nullptr;
    return other ? other->Count() : 0;
}

void MysteryBoxController::CountInHud(int count) {
    const int change = count - std::exchange(mCounted, count);
    if (change)
        Context::Root().SetItem(
            "hud.numInventoryItems", Context::Root().GetValueOrElse("hud.numInventoryItems", 0) + change);
}

// ---- Opening a box ----

bool MysteryBoxController::ResponseOnOpened(std::optional<Text> items) {
    const std::string type = Node().GetValueOrElse("type.type", "");
    log.Info("Opening box: ", type);
    std::string problem;
    if (ReadContents(items.value_or(""), problem)) {
        mHaveBoxData = true;
        mCountWhenOpened = mCount;
        OnMysteryBoxOpened.Raise();
        // Dialogs wait until the number of items changes. This event tells them that the items have come, even if the
        // last box had equally many.
        doors::RootView::OnOrderAnswered.Raise();
        return false;  // false: other objects also handle this line
    }
    log.Remote("CRITICAL.MysteryBoxController.DispatchEvent", problem);
    log.Error("BOX FAILED : ", type);
    Dispose();
    return true;
}

bool MysteryBoxController::ReadContents(Text items, std::string& problem) {
    if (items.empty()) return problem = "Base server sent empty 'mo' event", false;
    std::vector<std::pair<std::string, int>> won;
    for (const Text entry : Split(items, ';')) {
        const std::vector<Text> fields = Split(entry, ':');
        int quantity = 0;
        // The player also gets an item that the client can't read. The dialog just doesn't show it.
        if (fields.size() < 2) log.Error("Invalid Item in Strongbox: ", entry);
        else if (!DefinitionOf(fields[0])) {
            log.Error("Client missing data for strongbox item: ", fields[0]);
            log.Remote("CRITICAL.MysteryBoxController.DispatchEvent", "Client missing data for strongbox item");
        } else if (!FromText(fields[1], quantity)) log.Error("Item has invalid quantity. Recieved ", fields[1]);
        else won.emplace_back(fields[0], quantity);
    }
    if (won.empty()) return problem = "strongbox has no valid items after processing", false;
    const Ref<ContextList> contents = Node().Get<ContextList>("contents");
    contents->Clear();
    for (const auto& [type, quantity] : won) {
        const auto row = New<ContextMap>();
        contents->SetItem(IContextList::ADD_TO_LIST_STR, ContextValue(row));
        GameContextUtils::CreateSubItemContext(*row, type);
        row->SetItem("quantity", quantity);
        row->SetItem("originalQuantity", quantity);
    }
    mNumUnclaimedItems = static_cast<int>(won.size());
    Node().SetItem("numItems", mNumUnclaimedItems);
    return true;
}

void MysteryBoxController::ResponseOnDeleted() {
    log.Info("Mystery box deleted by server command");
    Dispose();
}

// ---- Room for the items ----

template <class Visit> void MysteryBoxController::IterateContentsContext(const Visit& visit) const {
    const auto* contents = CurrentContext() ? dynamic_cast<const ContextList*>(Node().Exists("contents")) : nullptr;
    if (!contents) return log.Error("Box has no contents.");
    for (const ContextValue value : contents->GetValueIterator())
        if (Context* item = value.GetContext()) visit(*item);
        else log.Remote("ERROR.MysteryBoxController.IterateContentsContext", "Invalid type in contents");
}

static bool IsResource(const Context& item) { return item.GetValueOrElse("type.tag", "") == "Resource"; }

static bool ExceedsStorage(const Context& item) {
    const Context* type = item.Exists("type");
    if (!type || IsResource(item)) return false;
    bool hasSoftCap = false;
    const int room = GameContextUtils::GetRemainingTillMax(*type, hasSoftCap);
    const bool comesInPieces = type->GetValueOrElse("tag", "") == "Blueprint";
    return room < (hasSoftCap || comesInPieces ? 1 : item.GetValueOrElse("quantity", 0));
}

void MysteryBoxController::UpdateItemQuantities() {
    IterateContentsContext([](Context& item) { item.SetItem("isFull", ExceedsStorage(item) ? 1 : 0); });
}

bool MysteryBoxController::CanClaimAllItems() const {
    bool canClaim = true;
    IterateContentsContext([&](const Context& item) { canClaim &= !ExceedsStorage(item); });
    return canClaim;
}

int MysteryBoxController::GetClaimableItemCount() const {
    int count = 0;
    IterateContentsContext([&](const Context& item) { count += !IsResource(item) && !ExceedsStorage(item); });
    return count;
}

// ---- Orders ----

void MysteryBoxController::RequestOpen() { Comms()->OpenMysteryBox(Id()); }

void MysteryBoxController::ForgetTaken() {
    if (mCount < mCountWhenOpened) mHaveBoxData = false;
}

static SessionValue<WeakRef<PendingOrder>> sTaking;

// Whether the server still has to acknowledge that the items of the last box were taken. All items that come until then
// are from that box.
bool MysteryBoxController::IsTaking() { return *sTaking && (*sTaking)->IsWaiting(); }

void MysteryBoxController::RequestClaim() {
    if (mNumUnclaimedItems < 0) return;
    mNumUnclaimedItems = 0;
    Write({{"why", ""}, {"giver", ""}});  // the next box may have another reason and sender
    Comms()->ClaimAllMysteryBoxItems(Id());
    // the box's dialog closes at once, so none of its buttons waits for the answer
    const auto order = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    if (order->BeginWithAck(Id())) *sTaking = order.Get();
    if (mCount == 0) return Dispose();
    Displayed = mHaveBoxData = false;
    OnMysteryBoxUpdated.Raise();
    OnAllItemsClaimed.Raise();
}

void MysteryBoxController::RequestDestroy() {
    Comms()->DestroyMysteryBox(Id());
    Dispose();
}

int MysteryBoxController::RequestOpenMultipleBoxes(int count) {
    const Ref<BaseGatewayConnection> comms = Comms();
    if (!comms) return -1;
    comms->OpenMultipleMysteryBoxes(Id(), count);
    return count;
}

int MysteryBoxController::RequestOpenAll() {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return -1;
    std::string ids;
    int count = 0;
    for (const auto& object : base->AllObjects())
        if (const auto* box = dynamic_cast<const MysteryBoxController*>(object.Get()); box && !box->IsDisposed()) {
            (ids += ids.empty() ? "" : ",") += box->Id();
            count += box->Count();
        }
    if (!ids.empty()) base->BaseComms()->OpenAllMysteryBoxes(ids);
    return count;
}

void MysteryBoxController::RequestPropBoxTest(int count) { Comms()->TestMysteryBoxesProps(Id(), count); }

void MysteryBoxController::Dispose() {
    if (IsDisposed()) return;
    KeepNotices(0);
    CountInHud(0);
    // The definition counts the boxes that take up room. The boxes of this object don't count any more.
    if (CurrentContext()) Node().SetItem("type.count", CountOfOthers());
    BaseObjectController::Dispose();
    OnMysteryBoxUpdated.Raise();
}

}  // namespace qd
