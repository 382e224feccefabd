#pragma once
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/EditSession.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class ModifiedPrice;
class ShipFactoryController;

// An unsaved design of a ship: a new ship, or the refit of one that the player has. The server keeps one design at a
// time. The design's node inherits from that of the original. The design ends when the player orders the ship or closes
// the design.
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
    // ids of the design's components that use up one of the player's items
    const std::vector<std::string>& EquipmentTokens() const { return mSession.Tokens(); }

    bool CanEquipItem(Text itemType) const override;
    // Which weapons could no longer fire if the item were put into the slot: the item itself, or others that lose a
    // booster.
    int CheckEquipWarning(Text slotId, Text itemType) const;
    struct Range {
        float Min, Max;
    };
    Range GetWeaponRange(const Context& weapon, Text excludedSlotId = {}, const Context* added = nullptr) const;

    // ---- Orders ----

    enum class Warnings { SHOWN, SKIPPED };
    // False if the player is asked first. Either `onSucceeded` or `onFailed` is called in any case.
    bool EquipToHull(
        Text slotId, Text itemType, Ref<Call> onSucceeded, Ref<Call> onFailed, Warnings warnings = Warnings::SHOWN);
    // Orders the ship, and ends the design once the factory has begun. If the server refuses the order, the design
    // stays open.
    void BuildShip(bool isInstant);
    bool IsOrdered() const { return mIsOrdered; }  // the ship was ordered, and the server hasn't answered yet
    void BuyResourcesAndBuild();     // asks the server to sell what is missing, and then to build the ship
    void NoteOffer();                // the server's offer has come, and the player is asked whether they accept it
    void AwaitBought(Text offerId);  // the player has accepted the offer, which also orders the ship
    void Cancel() { mSession.Cancel(); }
    // Cancels the design. If the ship has been ordered, that waits for the server's answer.
    void Leave();

    Event<> OnTokensChanged;
protected:
    void OnComponentEquipped(const EquipedComponent& entry) override;
private:
    static const LineTable<EditHullController> EVENTS;
    void ResponseOnReady(Text kind);
    void ResponseOnNewDesign() { ResponseOnReady("eh"); }
    void ResponseOnRefit() { ResponseOnReady("rh"); }
    void ResponseOnCostReset(LineSubject, std::optional<Text> path) { mSession.ForgetTimes(path); }
    void Equip(Text slotId, Text itemType, Ref<Call> onSucceeded, Ref<Call> onFailed, int warnings);
    void OnEquipWarningPopupCheck(
        Text button, Text slotId, Text itemType, Ref<Call> onSucceeded, Ref<Call> onFailed, int warnings);

    Ref<ShipFactoryController> Factory() const;
    void FollowFactory();
    void LeaveFactory();
    // Begins to wait for the answer to an order. `answersFor` is the id that a refusal would name. False: an earlier
    // order hasn't been answered yet.
    bool Await(Text answersFor);
    void OnOrderTaken();
    void OnWaited();
    bool mIsOrdered = false, mIsLeft = false;
    const Ref<PendingOrder> mAnswer = New<PendingOrder>();
    EditSession mSession{*this};
    // "eh" for a new ship, "rh" for a refit; empty until the server has sent the whole design
    std::string mDesignKind;
    std::vector<Ref<ModifiedPrice>> mPrices;  // the price of the new parts, and that of the whole ship
};

}  // namespace qd
