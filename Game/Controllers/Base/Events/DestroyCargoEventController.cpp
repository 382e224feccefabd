#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"

namespace qd {

const LineTable<DestroyCargoEventController> DestroyCargoEventController::EVENTS(
    {
        {decltype(EVENTS)::On<&DestroyCargoEventController::ResponseOnPrizeList>("lpe")},
        {decltype(EVENTS)::On<&DestroyCargoEventController::ResponseOnPrizesSent>("lp")},
        {decltype(EVENTS)::On<&DestroyCargoEventController::ResponseOnRefund>("er")},
        {decltype(EVENTS)::On<&DestroyCargoEventController::ResponseOnNoStorage>("es")},
    },
    2);

void DestroyCargoEventController::Init() {
    TimedEncounter::Init();
    for (const char* key : {"isPrize", "canConvert", "points", "canOpenStoreEarly", "hasClaimable"})
        Node().SetItem(key, 0);
}

void DestroyCargoEventController::OnPropertySet(Text name, const Value& value) {
    TimedEncounter::OnPropertySet(name, value);
    if (IsDisposed()) return;
    if (name == "points" || name.ends_with(".claimed")) RefreshActiveTiers();
    else if (name == "hasClaimable" || name == "canConvert")
        Controller()->OnTimedEncounterNotifChanged.Raise(*this, true);
}

// ---- Its prizes ----

void DestroyCargoEventController::RequestPrizes() const { Comms()->ListPrizes(Id()); }

void DestroyCargoEventController::ResponseOnPrizeList(LineSubject, Text ids) {
    mPrizes.clear();
    for (const Text id : Split(ids, ';')) {
        const std::string name(id), definition = FullContextStr() + ".prizeData." + name;
        const Context* type = Context::Root().Exists(definition);
        if (!type) continue;
        Context& prize = *Node().Get("prizes." + name);
        if (!prize.Item("isPrize")) {
            for (const auto& [key, text] : {std::pair("id", name), {"type", ">!/" + definition},
                     {"reward", ">!/" + definition + ".instanceType"}, {"owner", ">/" + FullContextStr()}})
                prize.SetItem(key, text);
            prize.SetItem("isPrize", 1);
        }
        if (const int order = type->GetValueOrElse("order", -1); order >= 0) mPrizes.push_back({name, order});
    }
    std::ranges::stable_sort(mPrizes, {}, &Prize::Order);
    RefreshActiveTiers();
}

void DestroyCargoEventController::ResponseOnPrizesSent(LineSubject) {
    RefreshActiveTiers();
    OnPrizesLoaded.Raise();
}

// One order below, at least one must be claimed, or the player has all that it brings.
bool DestroyCargoEventController::IsOpen(size_t prize) const {
    bool hasAll = true, hasBelow = false;
    for (const Prize& below : mPrizes) {
        if (below.Order != mPrizes[prize].Order - 1) continue;
        const Context& node = *Node().Exists("prizes." + below.Id);
        if (node.GetValueOrElse("claimed", 0) > 0) return true;
        hasBelow = true;
        hasAll &= node.GetValueOrElse("reward.cur", 0) > 0;
    }
    return !hasBelow || hasAll;
}

// "canClaim" says which of them the player can have, "barStartValue" where the way to each begins, and "next" leads to
// the one that comes next.
void DestroyCargoEventController::RefreshActiveTiers() {
    const int points = Node().GetValueOrElse("points", 0);
    int below = 0;
    std::string next;
    for (size_t i = 0; i < mPrizes.size(); ++i) {
        Context& prize = *Node().Get("prizes." + mPrizes[i].Id);
        const int cost = prize.GetValueOrElse("type.cost", 0);
        const bool isOpen = !ShopClosed() && IsOpen(i),
                   isClaimed = prize.GetValueOrElse("claimed", 0) >= prize.GetValueOrElse("type.maxClaim", 1);
        prize.SetItem("tierUnlocked", isOpen ? 1 : 0);
        prize.SetItem("lockReason", ShopClosed() ? "closed" : isOpen ? "" : "prevGrpLocked");
        prize.SetItem("barStartValue", below);
        prize.SetItem("missing", std::max(cost - points, 0));
        prize.SetItem("canClaim", CanClaim(mPrizes[i].Id) ? 1 : 0);
        prize.SetItem("isClaimed", isClaimed ? 1 : 0);
        prize.SetItem("state", isClaimed ? "claimed" : CanClaim(mPrizes[i].Id) ? "ready" : isOpen ? "open" : "locked");
        if (next.empty() && cost > points) next = mPrizes[i].Id;
        below = cost;
    }
    Node().SetItem("hasNext", next.empty() ? 0 : 1);
    if (!next.empty()) Node().SetItem("next", ">" + PrizePath(next));
    OnPrizesChanged.Raise();
}

bool DestroyCargoEventController::CanClaimPrize(const Context& prize) const {
    const int points = Node().GetValueOrElse("points", 0), most = prize.GetValueOrElse("reward.max", 0);
    if (ShopClosed() || points == 0 || prize.GetValueOrElse("tierUnlocked", 0) == 0
        || prize.GetValueOrElse("type.cost", points + 1) > points)
        return false;
    if (prize.GetValueOrElse("claimed", 0) >= prize.GetValueOrElse("type.maxClaim", 1)) return false;
    if (prize.GetValueOrElse("reward.tag", "") == "Blueprint" && prize.GetValueOrElse("reward.cur", 1) != 0)
        return false;
    return most < 1 || prize.GetValueOrElse("reward.cur", 0) < most;
}

bool DestroyCargoEventController::CanClaim(Text prizeId) const {
    const Context* prize = Node().Exists("prizes." + std::string(prizeId));
    return prize && CanClaimPrize(*prize);
}

bool DestroyCargoEventController::HasUnclaimedPrizes() const {
    static constexpr Text KEPT[] = {"Resource", "MysteryBox", "PersistentComponent", "PersistentWeapon"};
    return std::ranges::any_of(mPrizes, [&](const Prize& prize) {
        const Context& node = *Node().Exists("prizes." + prize.Id);
        return CanClaimPrize(node) && std::ranges::find(KEPT, node.GetValueOrElse("reward.tag", "")) == std::end(KEPT);
    });
}

void DestroyCargoEventController::ClaimEventPrize(Text prizeId) {
    if (!CanClaim(prizeId)) return log.Error("Unable to claim prize ", prizeId);
    Controller()->OnEventPrizeClaim.Raise(*this);
    Comms()->ClaimEventPrize(Id(), prizeId, 1);
}

void DestroyCargoEventController::TryClaimResources(Step step) const {
    if (ShopClosed() || HasUnclaimedPrizes())
        return log.Error(
            "Unable to claim resources: ", ShopClosed() ? "the shop has closed" : "there are unclaimed prizes");
    Comms()->ConvertEventPoints(Id(), static_cast<int>(step));
}

}  // namespace qd
