// The slots of a hull, and the parts in them.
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

// A slot of a ship or building, and the part in it. The usual template is `Parts/HullSlot`.
class HullSlot : public ZelBehaviour {
    DESCRIBED(HullSlot, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Item);
    FIELD(WeakRef<SceneObject>, m_Empty);
    FIELD(WeakRef<Sprite>, m_SlotIcon);
    FIELD(WeakRef<Sprite>, m_Place);  // replaces `m_Empty` in dialogs where no part can be fitted
    // Shown while the slot boosts another one or is boosted, in the colour of the boosted kind of damage.
    FIELD(WeakRef<Sprite>, m_Boost);
    FIELD(WeakRef<SceneObject>, m_Spare);    // shown if fitting the part uses up one of the player's items
    FIELD(WeakRef<SceneObject>, m_TooMany);  // shown if a list of parts has more of this part than the player can have
    FIELD(WeakRef<Widget>, m_Hint);  // shown while a part is dragged over the slot: green if the part fits, red if not
    FIELD(WeakRef<Sprite>, m_Line);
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

// Shows the slots of the object at this component's path: a ship, an unsaved design, a building or the definition of a
// hull. Hulls with many slots have two sides, of which one is visible.
class HullSlotGroup : public ContextBindComponent {
    DESCRIBED(HullSlotGroup, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Upper);  // the row of slots above the hull
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Lower);
    FIELD(TemplateRef, m_Slot);
    // The key of a text that lists the parts to show, such as "LB_01:GunA,AM_01:PlateA". Each part stands behind the id
    // of its slot. Set this if the path leads to the definition of a hull, which has no parts itself.
    FIELD(std::string, m_Parts);
    FIELD(WeakRef<PreviewShip>, m_Model);
    FIELD(WeakRef<Sprite>, m_LayoutImage);  // shows a picture if the hull has no model
    FIELD(WeakRef<SceneObject>, m_Sides);
    FIELD(WeakRef<MultiStateButton>, m_OutsideButton);
    FIELD(WeakRef<MultiStateButton>, m_InsideButton);
    METHOD(OnDisplayHullSlots);
    METHOD(OnDisplayInternalSlots);
    DESCRIBED_END

    // Shows these parts, such as "LB_01:GunA", in place of those of the ship or building.
    void SetPaperDollsSlotsContentFromTemplate(const std::vector<std::string>& parts);
    // Shows a part in its slot as soon as the player has ordered it. Until the server has answered, it may still send
    // the old part, which is ignored.
    void Expect(std::string_view slotId, std::string_view item);
    void NoteSent();
    bool IsAnswered() const;
    void ForgetExpected();
    void OnDisplayHullSlots() { SetSide(false); }
    void OnDisplayInternalSlots() { SetSide(true); }
    bool IsInternalActive() const { return mIsInside; }

    const std::vector<FittedSlot>& Slots() const { return mSlots; }
    std::vector<HullSlot*> Shown() const;  // the slots on the visible side of the hull
    HullSlot* FindSlot(std::string_view slotId) const;
    // The slot that is nearest to a point on the screen. If `item` is set, only slots for this item are considered.
    HullSlot* SlotAt(const Vector2& world, const Context* item = nullptr) const;
    const std::string& SelectedSlot() const { return mSelected; }
    // also shows the side of the hull with that slot; an empty id selects no slot
    void SelectSlot(std::string_view slotId);

    Event<HullSlot&> OnItemSlotClicked;
    Event<> OnLayoutViewChanged;
    Event<> OnPaperdollSlotsLoadedComplete;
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
    int mLastOrder = 0;  // the number of the acknowledgement that the server sends after the last order
    WeakRef<BaseObjectController> mHolder;
};

}  // namespace qd
