#pragma once
#include "Game/Controllers/Base/Events/SectorEvents.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

// An event in which victories earn points that buy prizes. Each prize is a container "prizes.ID" of this object's node.
// Prizes with a higher "order" only open once the player has claimed a prize with the next lower "order".
//
// In some events, many players collect points together. To claim a prize there, the player must have earned at least
// "least" of these points. "own" is how many points the player has earned, and "ownMissing" how many more they need.
class DestroyCargoEventController : public NonResidentialSectorEventController {
    using Text = std::string_view;
public:
    struct Prize {
        std::string Id;
        int Order, SortOrder;
    };

    void Init() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || NonResidentialSectorEventController::DispatchEvent(line);
    }
    void OnPropertySet(Text name, const Value& value) override;

    void RequestPrizes() const;                                   // `OnPrizesLoaded` is raised with the answer
    const std::vector<Prize>& Prizes() const { return mPrizes; }  // sorted by "order"
    std::string PrizePath(Text id) const { return Path() + ".prizes." + std::string(id); }
    // How often the player can claim this prize now. This depends on the player's points and storage, and on the
    // prize's own limit.
    int MostToClaim(Text prizeId) const;
    bool CanClaim(Text prizeId, int amount = 1) const { return amount >= 1 && amount <= MostToClaim(prizeId); }
    // Whether the player has enough points for a prize that they haven't claimed. Boxes and other items that always fit
    // into the storage don't count.
    bool HasUnclaimedPrizes() const;
    void ClaimEventPrize(Text prizeId, int amount = 1);

    // Whether the player must choose a side before the event goes on.
    bool NeedsSelectFaction() const;
    void SelectFactionID(Text factionId) const;  // `OnFactionSelected` is raised with the server's answer

    // Writes links into this event's node. "baseEncounter" and "civilWar" lead to events that belong to this one.
    // "nonResidentialSectorTheme" leads to the values of the sector in which this event takes place.
    void SetupAssociatedEventLink();

    // Turns the remaining points into resources. For `ASK`, the server answers how many resources that brings. For
    // `CONVERT`, it may refuse because the player's storage can't hold all of them.
    enum class Step { ASK, CONVERT, CONVERT_ANYWAY };
    void TryClaimResources(Step step);
    Event<int> OnRefundDataSent;  // how many points are left
    Event<> OnPrizesLoaded, OnPrizesChanged;
    Event<Text> OnFactionSelected;
private:
    static constexpr Logger log = Log::GetLoggerForClass<DestroyCargoEventController>();
    static const LineTable<DestroyCargoEventController> EVENTS;
    static const PropertyTable<DestroyCargoEventController> PROPERTIES;
    void ResponseOnPrizeList(LineSubject, Text ids);
    void ResponseOnPrizesSent(LineSubject);
    void ResponseOnRefund(LineSubject, int points);
    void ShowRefund();
    void ResponseOnNoStorage(LineSubject);
    static void OnLossAnswered(Text button, Text eventId);
    void ResponseOnPoints() { mConverting->End(); }
    void EndConverting(int step);
    void ShowTaking(Text prizeId, int isTaking);
    void OnEventTimesUpdated() override { RefreshActiveTiers(); }
    void SetTheme(Text name, const Value& value);
    void SetFaction(Text faction);
    void TellOfPoints();
    void Describe() const;
    void DescribePrize(Text id, Context& prize, Context& type) const;
    void RefreshActiveTiers();
    bool IsOpen(size_t prize) const;
    int MostToClaim(const Context& prize) const;
    std::vector<Prize> mPrizes;
    const Ref<PendingOrder> mConverting = New<PendingOrder>();
};

// A points event in which computer fleets attack the player's own base. Victories raise "rage". Once it has reached
// "reqRage", the player can start the attack. "attackStarted" is 1 during the attack.
class NPCAttackPlayerBaseEventController : public DestroyCargoEventController {
public:
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    bool CanStartAttack() const;
    void StartAttack();
private:
    void Show(float seconds);
    void ResponseOnAttackOver() { Node().SetItem("attackStarted", 0); }
    Countdown mAttackTimer{*this, "attackTimer"};
};

}  // namespace qd
