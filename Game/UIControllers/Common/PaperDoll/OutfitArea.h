// Dragging parts between a list and the slots of a paper doll.
#pragma once
#include "Game/UIControllers/Common/PaperDoll/HullSlotGroup.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

class BaseObjectController;

// The parent of the list and the paper doll. Carries the dragged part, shows where it fits, and raises `OnEquip`. With
// a design it also orders the change from the server, and the slots then show what the server has answered.
class OutfitArea : public ZelBehaviour {
    DESCRIBED(OutfitArea, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<HullSlotGroup>, m_Slots);
    FIELD(TemplateRef, m_Carried);              // shows the dragged part; has a `ContextPathComponent`
    FIELD(WeakRef<SceneObject>, m_SkinButton);  // opens the paint shop; hidden if there is no slot for paint
    METHOD(OnSkinPreviewPressed);
    DESCRIBED_END

    void SetDesign(BaseObjectController* design);  // of a ship or a module
    BaseObjectController* Design() const { return mDesign.Get(); }
    // whether the player has the part or can make it, so that it can be dragged
    bool CanPickUp(std::string_view itemType) const;
    void PickUp(std::string_view itemType, std::string_view fromSlot);
    void Drag();
    void Drop();
    bool IsDragging() const { return mCarried != nullptr; }
    // Fits the part into the chosen slot, or else where it fits best. Then selects the next free slot for it.
    void Equip(std::string_view itemType);
    // To be called when the player taps a part in the list. The part goes into the slot that was tapped before, and so
    // does each part that is tapped next. If no slot was tapped, the part waits for a tap on an empty slot. A double
    // tap always fits the part.
    void TapPart(std::string_view itemType);
    bool HasTapFitted() const { return mTapped.HasFitted; }  // whether the last tap has fitted a part
    // Fits the part where there is room, as if the player had tapped that slot before. A tap on another part then
    // replaces it.
    void Suggest(std::string_view itemType);
    // The first listed weapon that the player can have, for a design without weapons. Empty if there is none, or if a
    // weapon has just been fitted.
    std::string MissingWeapon() const;
    // Returns `wanted` if it is better than the weapon in the slot where it fits, or else an empty text. If `wanted`
    // doesn't fit, returns `MissingWeapon`.
    std::string WeaponFor(std::string_view wanted) const;
    void Remove(std::string_view slotId);
    bool IsOrdering() const { return !mSteps.empty(); }  // until the server has answered, the design's cost isn't known
    // Leaves the design. If the player has changed it without ordering the changes, asks first, as they would be lost.
    // `button` is the label of the answer that leaves.
    void LeaveFor(std::string_view button, Ref<Call> goOn);
    // A sentence that names the parts which a refit destroys. Empty if the player would miss none of them.
    // `AskAboutLoss` must be called before a refit is ordered. It asks the player, or goes on at once if nothing is
    // lost.
    std::string WhatIsLost() const;
    void AskAboutLoss(Ref<Call> goOn);
    // Changes that weren't ordered are kept, for one design at a time, so that the player finds them again after a lost
    // connection or an alarm. `SendChanges` is to be called when they are ordered, and restores them if the server
    // refuses the order. `orderedOf` is the id of the object that was sent the order: the design, or an offer to buy
    // what is missing.
    static void SendChanges(std::string_view orderedOf);
    static std::string WaitingShip();  // the hull of the new ship whose changes are kept, or empty
    void OnSkinPreviewPressed();
    void EquipSkin(std::string_view skinType) { Equip(skinType); }

    // Raised with the id of the slot, and the type of the part that goes into it. An empty type means that the slot's
    // part is taken out.
    Event<std::string_view, std::string_view> OnEquip;
    Event<> OnDesignChanged;            // the area has got another design, or none
    Event<> OnOrdersChanged;            // `IsOrdering` may have changed
    Event<std::string_view> OnMissing;  // the player wants to fit a part that they can't have yet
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
    // A move has two steps. The part can be put into its new slot only once the server has taken it out of the old one.
    struct Step {
        std::string Slot, Item;
        // True if the part only moves between slots. Warnings about it were shown when it was first fitted.
        bool IsMove = false;
    };
    void Order(std::vector<Step> steps);
    void OrderNext();
    void OnSlotsChanged();
    void OnDenied(std::string_view id, std::string_view reason);
    void OnSent();
    void ForgetOrders();
    std::vector<Step> mSteps;       // the first one is being ordered, the others wait for it
    float mLeft = 0;                // seconds until a popup says that there is no answer; 0 while nothing was sent
    bool mIsNoAnswerShown = false;  // the popup was shown, but the order may still be on its way
    bool mIsTouched = false;        // the player has changed the design; suggested parts don't count
    bool mIsNew = false;            // the changes that were kept for this design aren't restored yet
    std::string mItem, mFrom;
    // The player's last taps. `Part` waits for a slot, `Slot` takes each part that is tapped next.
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
    FIELD(WeakRef<HullSlot>, m_Slot);  // the slot that holds the part; none for a part in a list
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);
    METHOD(OnClick);
    DESCRIBED_END
    void OnStartDrag();
    void OnDrag();
    void OnEndDrag();
    void OnClick();
    static inline Event<Item&> OnItemStartDrag, OnItemStopDrag;  // raised for every item; the tutorial listens to them
private:
    OutfitArea* Area() const { return Object().GetInAncestors<OutfitArea>(); }
    std::string ItemType() const;
    WeakRef<ScrollView> mScrolled;
};

}  // namespace qd
