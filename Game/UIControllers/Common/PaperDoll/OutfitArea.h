// Dragging parts between a list and the slots of a paper doll.
#pragma once
#include "Game/UIControllers/Common/PaperDoll/HullSlotGroup.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

class BaseObjectController;

// Lies above both. It carries the part that is dragged, shows where it fits, and says what the player wants; with a
// design it orders that, and the slots follow the server's answer. What is dragged goes with it.
class OutfitArea : public ZelBehaviour {
    DESCRIBED(OutfitArea, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<HullSlotGroup>, m_Slots);
    FIELD(TemplateRef, m_Carried);              // with a `ContextPathComponent`
    FIELD(WeakRef<SceneObject>, m_SkinButton);  // to the paint shop; seen while there is a slot for paint
    METHOD(OnSkinPreviewPressed);
    DESCRIBED_END

    void SetDesign(BaseObjectController* design);  // of a ship or a module
    BaseObjectController* Design() const { return mDesign.Get(); }
    bool CanPickUp(std::string_view itemType) const;  // from a list: the player has it, or can make it
    void PickUp(std::string_view itemType, std::string_view fromSlot);
    void Drag();
    void Drop();
    bool IsDragging() const { return mCarried != nullptr; }
    // Fits it into the chosen slot, else where it fits best, and chooses the next free one.
    void Equip(std::string_view itemType);
    // The player taps a part in the list. It comes into the slot that was tapped before, as does each that is tapped
    // after it; while there is none it waits for the tap on an empty one. A double tap fits it in any case.
    void TapPart(std::string_view itemType);
    bool HasTapFitted() const { return mTapped.HasFitted; }  // the last one, by itself
    // Fits it where there is room, as if the player had tapped that slot: who wants another part taps that.
    void Suggest(std::string_view itemType);
    // For what can't shoot: the first in the list that the player can have. None: they can't help it, or have just
    // fitted one.
    std::string MissingWeapon() const;
    // Such a gun, if the player can have it and it is better than what is there; else whatever can shoot at all.
    std::string WeaponFor(std::string_view wanted) const;
    void Remove(std::string_view slotId);
    bool IsOrdering() const { return !mSteps.empty(); }  // nobody knows yet what the design costs
    // Who has changed the design without ordering it is asked first: that would be lost. `button` says where they go.
    void LeaveFor(std::string_view button, Ref<Call> goOn);
    // What a refit takes away for good, in a sentence; empty: nothing that the player would miss. Whoever orders it
    // asks.
    std::string WhatIsLost() const;
    void AskAboutLoss(Ref<Call> goOn);
    // What the player has changed waits for them when they come back to it after a lost connection or an alarm, until
    // it is ordered or given up. There is one design at a time.
    // Ordered ones are kept apart, and wait again if the server refuses the order: to the design, or to an offer.
    static void SendChanges(std::string_view orderedOf);
    static std::string WaitingShip();  // the hull of a new ship that was being designed; else empty
    void OnSkinPreviewPressed();
    void EquipSkin(std::string_view skinType) { Equip(skinType); }

    // the slot, and the item's type; an empty one takes out what is there
    Event<std::string_view, std::string_view> OnEquip;
    Event<> OnDesignChanged;            // there is another one, or none
    Event<> OnOrdersChanged;            // `IsOrdering` may have changed
    Event<std::string_view> OnMissing;  // the player wants to fit what they can't have yet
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
    // The steps of a move follow each other: what stands in a slot can be put into another one only once the server has
    // taken it out.
    struct Step {
        std::string Slot, Item;
        // It moves between slots: the player was asked when it came into the ship.
        bool IsMove = false;
    };
    void Order(std::vector<Step> steps);
    void OrderNext();
    void OnSlotsChanged();
    void OnDenied(std::string_view id, std::string_view reason);
    void OnSent();
    void ForgetOrders();
    std::vector<Step> mSteps;  // the first one is ordered
    float mLeft = 0;           // seconds until the server is called silent; 0 while the player is asked
    bool mIsSilent = false;    // it has been: the order may still be on its way
    bool mIsTouched = false;   // by the player, not by what was suggested
    bool mIsNew = false;       // nobody has looked yet whether changes wait for the design
    std::string mItem, mFrom;
    // By the player. The part waits for its slot, the slot takes each part that follows.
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

// A part in a list or in a slot that can be dragged; its place in the data tree is its definition. Drags along the list
// scroll it.
class Item : public ZelBehaviour {
    DESCRIBED(Item, ZelBehaviour)
public:
    FIELD(WeakRef<HullSlot>, m_Slot);  // in which it lies
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);
    METHOD(OnClick);
    DESCRIBED_END
    void OnStartDrag();
    void OnDrag();
    void OnEndDrag();
    void OnClick();
    static inline Event<Item&> OnItemStartDrag, OnItemStopDrag;  // of any; lessons watch it
private:
    OutfitArea* Area() const { return Object().GetAbove<OutfitArea>(); }
    std::string ItemType() const;
    WeakRef<ScrollView> mScrolled;
};

}  // namespace qd
