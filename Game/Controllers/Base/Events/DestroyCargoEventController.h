#pragma once
#include "Game/Controllers/Base/Events/TimedEncounter.h"

namespace qd {

// An event in which victories earn points, and points prizes. The server lists the prizes: each is a container
// "prizes.ID" of this object's node, with its definition as "type" and what it brings as "reward". Those of an order
// open once one of the order below was claimed.
class DestroyCargoEventController : public TimedEncounter {
    using Text = std::string_view;
public:
    struct Prize {
        std::string Id;
        int Order;
    };

    void Init() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || TimedEncounter::DispatchEvent(line);
    }
    void OnPropertySet(Text name, const Value& value) override;

    void RequestPrizes() const;                                   // `OnPrizesLoaded` tells when they are there
    const std::vector<Prize>& Prizes() const { return mPrizes; }  // those that are reached first come first
    std::string PrizePath(Text id) const { return "/" + FullContextStr() + ".prizes." + std::string(id); }
    bool CanClaim(Text prizeId) const;
    bool HasUnclaimedPrizes() const;  // that would be lost; the player has room for boxes at any time
    void ClaimEventPrize(Text prizeId);

    // What is left of the points becomes resources. The server answers with what that brings, or that there is no room
    // for all of it.
    enum class Step { ASK, CONVERT, CONVERT_ANYWAY };
    void TryClaimResources(Step step) const;
    Event<int> OnRefundDataSent;  // points that are left
    Event<> OnStorageEvent, OnPrizesLoaded, OnPrizesChanged;
private:
    static constexpr Logger log = Log::GetLoggerForClass<DestroyCargoEventController>();
    static const LineTable<DestroyCargoEventController> EVENTS;
    void ResponseOnPrizeList(LineSubject, Text ids);
    void ResponseOnPrizesSent(LineSubject);
    void ResponseOnRefund(LineSubject, int points) { OnRefundDataSent.Raise(points); }
    void ResponseOnNoStorage(LineSubject) { OnStorageEvent.Raise(); }
    void OnEventTimesUpdated() override { RefreshActiveTiers(); }
    void RefreshActiveTiers();
    bool IsOpen(size_t prize) const;
    bool CanClaimPrize(const Context& prize) const;
    std::vector<Prize> mPrizes;
};

}  // namespace qd
