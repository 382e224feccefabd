// Lets the player drag parts between a list and the slots of a ship or building.
#pragma once
#include "Game/UIControllers/Common/PaperDoll/HullSlotGroup.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

class BaseObjectController;

// The parent of the list of parts and of the slots. Moves the dragged part with the finger, shows where it fits, and
// raises `OnEquip`. If a design is set, also sends the change to the server.
class OutfitArea : public ZelBehaviour {
    DESCRIBED(OutfitArea, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<HullSlotGroup>, m_Slots);
    FIELD(TemplateRef, m_Carried);              // shows the dragged part; must have a `ContextPathComponent`
    FIELD(WeakRef<SceneObject>, m_SkinButton);  // hidden if there is no slot for a skin
    METHOD(OnSkinPreviewPressed);
    DESCRIBED_END

    void SetDesign(BaseObjectController* design);
    BaseObjectController* Design() const { return mDesign.Get(); }
    // whether the player can drag the part, because they have it or can make it
    bool CanPickUp(std::string_view itemType) const;
    void PickUp(std::string_view itemType, std::string_view fromSlot);
    void Drag();
    void Drop();
    bool IsDragging() const { return mCarried != nullptr; }
    // Fits the part into the chosen slot, or into the best one if it doesn't fit there.
    void Equip(std::string_view itemType);
    // Call this when the player taps a part in the list. If they have tapped a slot before, the part goes into that
    // slot. If not, it goes into the next empty slot that they tap. A double tap always fits the part.
    void TapPart(std::string_view itemType);
    bool HasTapFitted() const { return mTapped.HasFitted; }
    // Fits the part into the best slot. If the player then taps another part, it replaces this one.
    void Suggest(std::string_view itemType);
    // The first weapon in the list that the player can have. Empty if there is none, or if the design has a weapon
    // already.
    std::string MissingWeapon() const;
    // Returns the weapon that the game should suggest: `wanted` if it is better than the weapon in its slot, or
    // `MissingWeapon` if `wanted` doesn't fit. Empty if there is nothing to suggest.
    std::string WeaponFor(std::string_view wanted) const;
    void Remove(std::string_view slotId);
    // Whether the server still has to answer a change of the design. Until then, the design's price isn't known.
    bool IsOrdering() const { return !mSteps.empty(); }
    // Calls `goOn` to leave the design. If the player would lose changes, a popup asks first. `button` is the label of
    // the button with which they confirm.
    void LeaveFor(std::string_view button, Ref<Call> goOn);
    // A sentence that names the parts that a refit destroys, or an empty text. Call `AskAboutLoss` before a refit is
    // ordered: it asks the player, or calls `goOn` at once if nothing is lost.
    std::string WhatIsLost() const;
    void AskAboutLoss(Ref<Call> goOn);
    // Call this when the player has ordered the changes of a design. The changes are then no longer restored when the
    // dialog opens again, unless the server refuses the order. `orderedOf` is the id of the design, or of the offer to
    // buy missing resources.
    static void NoteChangesOrdered(std::string_view orderedOf);
    static std::string WaitingShip();  // the hull of the new ship for which changes are stored, or empty
    void OnSkinPreviewPressed();
    void EquipSkin(std::string_view skinType) { Equip(skinType); }

    // Raised with the id of a slot and the type of the part that goes into it, or an empty type if the slot's part is
    // removed.
    Event<std::string_view, std::string_view> OnEquip;
    Event<> OnDesignChanged;
    Event<> OnOrdersChanged;
    Event<std::string_view> OnMissing;  // raised when the player wants to fit a part that they can't have yet
protected:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    void OnSlotClicked(HullSlot& slot);
    bool HasChanges() const;
    static void ForgetChanges();
    void KeepChanges() const;
    void TakeUpChanges();
    void GiveUp(Ref<Call> goOn);
    bool CanFit(const FittedSlot& slot, std::string_view itemType) const;
    bool IsSecondTap(std::string_view itemType);
    void Put(std::string_view itemType, const std::string& slotId);
    const FittedSlot* SkinSlot() const;
    void ShowSkinButton() {
        if (m_SkinButton) m_SkinButton->SetActive(mDesign && SkinSlot());
    }
    const Context* Carried() const { return Context::Root().Exists("objects." + mItem); }
    // One change of a slot. To move a part takes two steps: the server must remove it from the old slot first.
    struct Step {
        std::string Slot, Item;
        // Whether the part only moves to another slot. Then no warnings are shown.
        bool IsMove = false;
    };
    void Order(std::vector<Step> steps);
    void OrderNext();
    void OnSlotsChanged();
    void OnDenied(std::string_view id, std::string_view reason);
    void OnSent();
    void ForgetOrders();
    std::vector<Step> mSteps;       // the first step has been sent to the server, and the others wait for its answer
    float mLeft = 0;                // seconds until a popup says that the server doesn't answer; 0 if no step was sent
    bool mIsNoAnswerShown = false;  // the popup was shown, but the server may still do the step
    bool mIsTouched = false;  // the player has changed the design; a part that the game has suggested doesn't count
    bool mIsNew = false;      // the design was opened just now, and changes that were stored for it must be restored
    std::string mItem, mFrom;
    // What the player has tapped last. A tap on a slot fits the tapped part into it, and a tap on a part fits it into
    // the tapped slot.
    struct {
        std::string Part = {}, Slot = {}, LastPart = {};
        double Time = 0;
        int64_t Frame = 0;
        bool HasFitted = false;
    } mTapped;
    Ref<SceneObject> mCarried;
    WeakRef<HullSlot> mUnder;
    WeakRef<BaseObjectController> mDesign;
};

// A part that the player can drag, in a list or in a slot. Its path in the data tree leads to its definition.
class Item : public ZelBehaviour {
    DESCRIBED(Item, ZelBehaviour)
public:
    FIELD(WeakRef<HullSlot>, m_Slot);  // the slot with this part; not set for a part in a list
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);
    METHOD(OnClick);
    DESCRIBED_END
    void OnStartDrag();
    void OnDrag();
    void OnEndDrag();
    void OnClick();
    // for the tutorial
    static inline Event<Item&> OnItemStartDrag, OnItemStopDrag;
private:
    OutfitArea* Area() const { return Object().GetInAncestors<OutfitArea>(); }
    std::string ItemType() const;
    WeakRef<ScrollView> mScrolled;
};

}  // namespace qd
