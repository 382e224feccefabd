#pragma once
#include "Game/Controllers/Base/Events/SectorEvents.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

// An event in which victories earn points, which buy prizes. The server lists the prizes: each is a container
// "prizes.ID" of this object's node, with its definition as "type" and the item as "reward". Prizes with a higher
// "order" open once a prize with the order before was claimed. If many players share the points, a prize also asks for
// points that the player has earned alone: "own" is how many they have, "least" how many they need, and "ownMissing"
// how many they lack. "shown" has the names of the event and its points.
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

    void RequestPrizes() const;                                   // `OnPrizesLoaded` is raised once they are there
    const std::vector<Prize>& Prizes() const { return mPrizes; }  // in the order in which they open
    std::string PrizePath(Text id) const { return Path() + ".prizes." + std::string(id); }
    // How often a prize can be claimed now. That depends on the player's points, the prize's limit, and how many of the
    // item the player may have.
    int MostToClaim(Text prizeId) const;
    bool CanClaim(Text prizeId, int amount = 1) const { return amount >= 1 && amount <= MostToClaim(prizeId); }
    // Whether the player has points for a prize that they can still claim. Boxes and other items for which there is
    // always room don't count.
    bool HasUnclaimedPrizes() const;
    void ClaimEventPrize(Text prizeId, int amount = 1);

    // Whether the event asks the player to choose a side first.
    bool NeedsSelectFaction() const;
    void SelectFactionID(Text factionId) const;  // `OnFactionSelected` is raised once the server has taken it

    // Makes "baseEncounter", "civilWar" and "nonResidentialSectorTheme" redirects to the events that belong to this
    // one.
    void SetupAssociatedEventLink();

    // Turns the remaining points into resources. The server answers how much that brings, or that the player lacks room
    // for all of it.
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

// A points event in which fleets attack the player's own base. The player has to provoke them enough, and then starts
// the attack. "attackStarted" is 1 while it goes on.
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
