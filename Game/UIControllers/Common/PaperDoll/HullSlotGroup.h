// The paper doll: a hull with its slots, and the parts in them.
#pragma once
#include "Game/UIControllers/Common/PreviewShip.h"
#include "Game/Utils/Stats/SlotRules.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Templates/Template.h"
#include <map>

namespace qd {

class BaseObjectController;
class HullSlotGroup;
struct EquipedComponent;

// A slot of the paper doll, `Parts/HullSlot`.
class HullSlot : public ZelBehaviour {
    DESCRIBED(HullSlot, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Item);  // leads to the part in the slot
    FIELD(WeakRef<SceneObject>, m_Empty);                   // shown while the slot is empty
    FIELD(WeakRef<Sprite>, m_SlotIcon);
    FIELD(WeakRef<Sprite>, m_Place);  // shown instead of `m_Empty` if nothing can be fitted here
    // Shown while the slot boosts another one or is boosted, in the colour of the boosted kind of damage.
    FIELD(WeakRef<Sprite>, m_Boost);
    FIELD(WeakRef<SceneObject>, m_Spare);    // shown if the part uses up one of the player's items
    FIELD(WeakRef<SceneObject>, m_TooMany);  // shown on a listed part that the player can't have
    FIELD(WeakRef<Widget>, m_Hint);  // shown while a part is dragged over the slot: green if the part fits, red if not
    FIELD(WeakRef<Sprite>, m_Line);  // from the slot to its place on the hull
    FIELD(WeakRef<Sprite>, m_LineEnd);
    METHOD(OnClick);
    DESCRIBED_END

    const FittedSlot& Slot() const { return mSlot; }
    void OnClick();
    enum class Hint { NONE, TAKES, REFUSES };
    void SetHint(Hint hint);
    void SetSelected(bool isSelected);
private:
    friend class HullSlotGroup;
    void Show(const FittedSlot& slot, SlotRules::Boost boost);
    void PointTo(const std::optional<Vector3>& place);
    FittedSlot mSlot;
    WeakRef<HullSlotGroup> mGroup;
};

// Shows the slots of the object at its path, and follows their changes. The object is a ship, an unsaved design, a
// building or the definition of a hull. Hulls with many slots have two sides. Other code can give this component a list
// of parts to show.
class HullSlotGroup : public ContextBindComponent {
    DESCRIBED(HullSlotGroup, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Upper);  // a row of slots above the hull, and one below it
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Lower);
    FIELD(TemplateRef, m_Slot);
    // If the object is only the definition of a hull: the key of the parts to show, such as "LB_01:GunA,AM_01:PlateA".
    FIELD(std::string, m_Parts);
    // Shows a ship's hull. Lines lead from the slots to their places on it.
    FIELD(WeakRef<PreviewShip>, m_Model);
    FIELD(WeakRef<Sprite>, m_LayoutImage);  // gets the picture of a hull without a model
    FIELD(WeakRef<SceneObject>, m_Sides);   // the buttons for the hull's two sides, hidden if it has one
    FIELD(WeakRef<MultiStateButton>, m_OutsideButton);
    FIELD(WeakRef<MultiStateButton>, m_InsideButton);
    METHOD(OnDisplayHullSlots);
    METHOD(OnDisplayInternalSlots);
    DESCRIBED_END

    // Shows these parts, such as "LB_01:GunA", instead of those that the ship or building has.
    void SetPaperDollsSlotsContentFromTemplate(const std::vector<std::string>& parts);
    // Shows an ordered part in its slot until the server has fitted it, or until the order is forgotten. While
    // `IsAnswered` is false, the parts that the server sends may still be the result of an older order.
    void Expect(std::string_view slotId, std::string_view item);
    void NoteSent();          // to be called when an order was sent
    bool IsAnswered() const;  // the server has handled the last order
    void ForgetExpected();
    void OnDisplayHullSlots() { SetSide(false); }
    void OnDisplayInternalSlots() { SetSide(true); }
    bool IsInternalActive() const { return mIsInside; }

    const std::vector<FittedSlot>& Slots() const { return mSlots; }
    std::vector<HullSlot*> Shown() const;  // the slots on the visible side of the hull
    HullSlot* FindSlot(std::string_view slotId) const;
    // The slot that is nearest to a place. With `item`, only slots that take this item are considered.
    HullSlot* SlotAt(const Vector2& world, const Context* item = nullptr) const;
    const std::string& SelectedSlot() const { return mSelected; }
    void SelectSlot(std::string_view slotId);  // also turns the hull to that slot's side; an empty id selects none

    Event<HullSlot&> OnItemSlotClicked;
    Event<> OnLayoutViewChanged;             // the player has turned the hull to its other side
    Event<> OnPaperdollSlotsLoadedComplete;  // the slots or their parts have changed
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
    void OnLateFrame() override;
    void OnZelDestroy() override;
private:
    void Follow(BaseObjectController* holder);
    void OnAck();
    void OnNewComponentEquiped() { Fill(); }
    void OnTokensChanged() { Fill(); }
    const Context* Hull();
    void FillFromList(const std::vector<std::string_view>& parts);
    void FillFromHolder(const BaseObjectController& holder);
    void Fill();
    void ShowHull(const Context& hull);
    void SetSide(bool isInside);
    void Show();
    void SortByPlace(std::vector<size_t>& indices) const;
    std::optional<Vector3> PlaceOnPicture(const HullSlot& slot) const;
    float ShiftOf(std::span<const size_t> row) const;
    std::string mBindString;
    std::vector<FittedSlot> mSlots;
    std::vector<std::string> mParts;
    bool mHasParts = false, mIsInside = false;
    std::string mSelected;
    std::map<std::string, std::string, std::less<>> mExpected;  // ordered parts that the server hasn't fitted yet
    int mLastOrder = 0;                                         // the number of the last order's acknowledgement
    WeakRef<BaseObjectController> mHolder;                      // the ship or building whose slots these are
};

}  // namespace qd
