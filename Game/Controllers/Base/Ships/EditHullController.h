#pragma once
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/EditSession.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class ModifiedPrice;
class ShipFactoryController;

// An unsaved design of a ship: a new ship, or the refit of an existing one. The server keeps only one design at a time.
// The design ends when the player orders the ship or closes the design's dialog.
class EditHullController : public BaseShipController {
    using Text = std::string_view;
public:
    enum WarningFlag { None = 0, InvalidRange = 1, InvalidOtherRange = 2 };

    EditHullController();
    ~EditHullController() override;
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override { return EVENTS.Dispatch(*this, line); }
    void OnPropertySet(Text name, const Value& value) override;
    bool IsEditPreview() const override { return true; }
    bool IsReady() const { return !mDesignKind.empty(); }  // the server has sent the whole design
    bool IsRefit() const { return mDesignKind == "rh"; }
    // The ids of the items that this design takes from the player's inventory.
    const std::vector<std::string>& EquipmentTokens() const { return mSession.Tokens(); }

    bool CanEquipItem(Text itemType) const override;
    // Returns a warning if weapons couldn't fire any more with this item in the slot. `InvalidRange` is about the item
    // itself. `InvalidOtherRange` is about the ship's other weapons: a booster can change their range.
    int CheckEquipWarning(Text slotId, Text itemType) const;
    struct Range {
        float Min, Max;
    };
    Range GetWeaponRange(const Context& weapon, Text excludedSlotId = {}, const Context* added = nullptr) const;

    // ---- Orders ----

    enum class Warnings { SHOWN, SKIPPED };
    // Puts the item into the slot, and then calls `onSucceeded` or `onFailed`. Returns false if the player has to
    // answer a question first.
    bool EquipToHull(
        Text slotId, Text itemType, Ref<Call> onSucceeded, Ref<Call> onFailed, Warnings warnings = Warnings::SHOWN);
    // Orders the ship. The design stays open until the factory has begun the ship.
    void BuildShip(bool isInstant);
    bool IsOrdered() const { return mIsOrdered; }  // the server hasn't answered the order yet
    void BuyResourcesAndBuild();     // asks the server for an offer to buy the missing resources and build the ship
    void NoteOffer();                // call it when the server has sent the offer, before the player answers
    void AwaitBought(Text offerId);  // call it when the player has accepted the offer, which also orders the ship
    void Cancel() { mSession.Cancel(); }
    // Cancels the design. If the ship was ordered, this waits for the server's answer.
    void Leave();

    Event<> OnTokensChanged;
protected:
    void OnComponentEquipped(const EquipedComponent& entry) override;
private:
    static const LineTable<EditHullController> EVENTS;
    void ResponseOnReady(Text kind);
    void ResponseOnNewDesign() { ResponseOnReady("eh"); }
    void ResponseOnRefit() { ResponseOnReady("rh"); }
    void ResponseOnTimesChanged(LineSubject, std::optional<Text> path) { mSession.ForgetTimes(path); }
    void Equip(Text slotId, Text itemType, Ref<Call> onSucceeded, Ref<Call> onFailed, int warnings);
    void OnEquipWarningPopupCheck(
        Text button, Text slotId, Text itemType, Ref<Call> onSucceeded, Ref<Call> onFailed, int warnings);

    Ref<ShipFactoryController> Factory() const;
    void FollowFactory();
    void LeaveFactory();
    // Waits for the answer to an order. Returns false if an earlier order has no answer yet. If the server refuses the
    // order, its answer contains the id `answersFor`.
    bool Await(Text answersFor);
    void OnOrderTaken();
    void OnWaited();
    bool mIsOrdered = false, mIsLeft = false;
    const Ref<PendingOrder> mAnswer = New<PendingOrder>();
    EditSession mSession{*this};
    // "eh" for a new ship, "rh" for a refit; empty until the server has sent the whole design.
    std::string mDesignKind;
    std::vector<Ref<ModifiedPrice>> mPrices;  // the price of the new parts, and the price of the whole ship
};

}  // namespace qd
