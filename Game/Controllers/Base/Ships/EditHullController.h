#pragma once
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/EditSession.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class ModifiedPrice;
class ShipFactoryController;

// An unsaved design of a ship: a new one, or the refit of one that the player has. The server keeps it; there is one at
// a time. Its node inherits from the original. It ends when the player builds or leaves it.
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
    bool IsReady() const { return !mDesignKind.empty(); }  // the server has sent all of it
    bool IsRefit() const { return mDesignKind == "rh"; }
    // ids of the design's components that use up one of the player's items
    const std::vector<std::string>& EquipmentTokens() const { return mSession.Tokens(); }

    bool CanEquipItem(Text itemType) const override;
    // Which weapons could not fire any more: the item itself, or others that lose a booster.
    int CheckEquipWarning(Text slotId, Text itemType) const;
    struct Range {
        float Min, Max;
    };
    Range GetWeaponRange(const Context& weapon, Text excludedSlotId = {}, const Context* added = nullptr) const;

    // ---- Orders ----

    enum class Warnings { SHOWN, SKIPPED };
    // False when the player is warned first. `onSucceeded` or `onFailed` is called in any case.
    bool EquipToHull(
        Text slotId, Text itemType, Ref<Call> onSucceeded, Ref<Call> onFailed, Warnings warnings = Warnings::SHOWN);
    // Orders the ship, and ends the design once the factory has begun. If the server refuses the order, the design
    // stays open.
    void BuildShip(bool isInstant);
    bool IsOrdered() const { return mIsOrdered; }  // and the server hasn't answered yet
    void BuyResourcesAndBuild();                   // the server offers what is missing for coins, and then builds
    void NoteOffer();                              // the server's offer has come, and the player is asked about it
    void AwaitBought(Text offerId);                // the player has accepted the offer, which orders the ship as well
    void Cancel() { mSession.Cancel(); }
    // Cancels the design, unless it has been ordered: then it waits for the answer.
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
    // Waits for the answer to an order. `answersFor`: the id that a refusal would name. False while the last order
    // still waits.
    bool Await(Text answersFor);
    void OnOrderTaken();
    void OnWaited();
    bool mIsOrdered = false, mIsLeft = false;
    const Ref<PendingOrder> mAnswer = New<PendingOrder>();
    EditSession mSession{*this};
    std::string mDesignKind;                  // "eh" or "rh", once the server has said all of it
    std::vector<Ref<ModifiedPrice>> mPrices;  // of what is new, and of the whole ship
};

}  // namespace qd
