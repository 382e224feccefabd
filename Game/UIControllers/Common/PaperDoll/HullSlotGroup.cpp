#include "Game/UIControllers/Common/PaperDoll/HullSlotGroup.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Game/Controllers/Base/Ships/PartCatalogue.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/SkinRules.h"
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Anchor.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

DESCRIBE(HullSlot)
DESCRIBE(HullSlotGroup)

// ---- One slot ----

// The colour of the kind of damage that the item boosts, or white if it boosts several kinds.
static Color BoostedDamageColor(const std::string& item, SlotRules::Boost boost) {
    const Context *definition = DefinitionOf(item), *types = Context::Root().Exists("damageTypes");
    const std::string category = definition ? definition->GetValueOrElse("boostCategory", "") : "";
    Color color = Color::WHITE;
    if (boost != SlotRules::Boost::NORMAL || !types || category.find("strikers") != category.npos
        || category.find("drones") != category.npos)
        return color;
    for (const std::string_view key : types->Keys()) {
        const Context* type = types->Exists(key);
        const std::string name = type ? type->GetValueOrElse("dataName", "") : "";
        if (!name.empty() && category.find(name) != category.npos)
            ColorUtils::TryHexToColor(type->GetValueOrElse("damageTypeColour", ""), color);
    }
    return color;
}

void HullSlot::Show(const FittedSlot& slot, SlotRules::Boost boost) {
    mSlot = slot;
    SetScriptId(Object(), slot.Id);
    if (!slot.Item.empty()) m_Item->SetPath("/objects." + slot.Item);
    m_Item->Object().SetActive(!slot.Item.empty());
    const bool isFree = slot.Item.empty(), isOnlySeen = m_Place && !Object().GetInAncestors<OutfitArea>();
    if (m_Empty) m_Empty->SetActive(isFree && !isOnlySeen);
    if (m_Place) m_Place->Object().SetActive(isFree && isOnlySeen);
    if (auto* hit = Object().Get<HitArea>()) hit->SetEnabled(!isFree || !isOnlySeen);
    if (auto* button = Object().Get<MultiStateButton>()) button->SetButtonEnabled(!isFree || !isOnlySeen);
    for (Sprite* icon : {m_SlotIcon.Get(), m_Place.Get()})
        if (icon)
            icon->SetName(
                Context::Root().GetNonEmptyStringOrElse("objects." + slot.Type + ".slotIcon", "ui_icons_slot_weapon"));
    if (m_Spare) m_Spare->SetActive(slot.IsSpare);
    if (m_TooMany) m_TooMany->SetActive(slot.IsTooMany);
    if (!m_Boost) return;
    m_Boost->Object().SetActive(boost != SlotRules::Boost::DISABLED);
    m_Boost->SetColor(BoostedDamageColor(slot.Item, boost));
}

void HullSlot::SetHint(Hint hint) {
    if (!m_Hint) return;
    m_Hint->Object().SetActive(hint != Hint::NONE);
    if (const Color* color = Theme::Current().FindColor(hint == Hint::TAKES ? "good" : "bad")) m_Hint->SetColor(*color);
}

void HullSlot::SetSelected(bool isSelected) {
    if (auto* button = Object().Get<MultiStateButton>()) button->SetSelected(isSelected);
}

void HullSlot::PointTo(const std::optional<Vector3>& place) {
    if (!m_Line || !m_LineEnd) return;
    m_Line->Object().SetActive(place.has_value());
    m_LineEnd->Object().SetActive(place.has_value());
    if (!place) return;
    constexpr float SIDE = 36;
    const Vector2 end(Object().ToLocal(*place)),
        start(std::clamp(end.x * 0.15f, -SIDE / 2, SIDE / 2), end.y < 0 ? -SIDE : SIDE), way = end - start;
    m_Line->SetHeight(std::max(ToInt(glm::length(way)), 1));
    m_Line->Object().SetLocalPosition({(start + end) * 0.5f, 0});
    m_Line->Object().SetLocalRotation(glm::angleAxis(-std::atan2(way.x, way.y), AXIS_Z));
    m_LineEnd->Object().SetLocalPosition({end, 0});
}

// In dialogs where no part can be fitted, `OnItemSlotClicked` has no listeners. A click then opens a dialog about the
// part.
void HullSlot::OnClick() {
    const Ref<HullSlotGroup> group = mGroup.Hold();
    const Context* part = DefinitionOf(mSlot.Item);
    if (group && !group->OnItemSlotClicked.IsEmpty()) group->OnItemSlotClicked.Raise(*this);
    else if (part) ItemActions::ShowInfo(*part);
}

// ---- All slots of a hull ----

std::string_view HullSlotGroup::GetBindString() {
    const Context* place = BoundContext();
    mBindString = place && place->Exists("type") ? "[type.type]" : "[type]";
    return m_Parts.empty() ? mBindString : mBindString += "[" + m_Parts + "]";
}

void HullSlotGroup::UpdateValue(Context& context) {
    Follow(FindInBase<BaseObjectController>(context.GetValueOrElse("Id", std::string_view())));
    Fill();
}

void HullSlotGroup::Follow(BaseObjectController* holder) {
    if (mHolder.Get() == holder) return;
    const Ref<BaseObjectController> last = mHolder.Hold();
    if (auto* ship = dynamic_cast<BaseShipController*>(last.Get()))
        ship->OnNewComponentEquiped.Remove<&HullSlotGroup::OnNewComponentEquiped>(this);
    if (auto* module = dynamic_cast<ModuleController*>(last.Get()))
        module->OnEquip.Remove<&HullSlotGroup::OnNewComponentEquiped>(this);
    if (auto* design = dynamic_cast<EditHullController*>(last.Get()))
        design->OnTokensChanged.Remove<&HullSlotGroup::OnTokensChanged>(this);
    if (auto* design = dynamic_cast<EditModuleController*>(last.Get()))
        design->OnTokensChanged.Remove<&HullSlotGroup::OnTokensChanged>(this);
    mHolder = holder;
    mIsInside = false;
    mSelected.clear();
    mExpected.clear();
    if (auto* design = dynamic_cast<EditHullController*>(holder))
        design->OnTokensChanged.Add<&HullSlotGroup::OnTokensChanged>(this);
    if (auto* design = dynamic_cast<EditModuleController*>(holder))
        design->OnTokensChanged.Add<&HullSlotGroup::OnTokensChanged>(this);
    if (auto* ship = dynamic_cast<BaseShipController*>(holder))
        ship->OnNewComponentEquiped.Add<&HullSlotGroup::OnNewComponentEquiped>(this);
    if (auto* module = dynamic_cast<ModuleController*>(holder))
        module->OnEquip.Add<&HullSlotGroup::OnNewComponentEquiped>(this);
}

void HullSlotGroup::OnZelDestroy() {
    Follow(nullptr);
    ContextBindComponent::OnZelDestroy();
}

void HullSlotGroup::SetPaperDollsSlotsContentFromTemplate(const std::vector<std::string>& parts) {
    mParts = parts;
    mHasParts = true;
    Fill();
}

static std::string PictureOf(const Context& hull) {
    std::string name = hull.GetValueOrElse("largeIconSprite", std::string_view());
    if (!name.empty()) return name;
    name = hull.GetValueOrElse("iconSprite", std::string_view());
    return name.ends_with("_icon") ? name.insert(name.size() - 4, "large") : "ui_common_emptysprite";
}

const Context* HullSlotGroup::Hull() {
    const Context* place = BoundContext();
    // The path may also lead to the definition itself.
    const Context* hull = place ? place->Exists("type") : nullptr;
    return hull ? hull : place;
}

void HullSlotGroup::Fill() {
    const Context *place = BoundContext(), *hull = Hull();
    if (!hull) return;
    mSlots = SlotRules::SlotsOf(*hull);
    const std::string listed = m_Parts.empty() ? "" : place->GetValueOrElse(m_Parts, std::string_view());
    if (mHasParts) FillFromList({mParts.begin(), mParts.end()});
    else if (!listed.empty()) FillFromList(Split(listed, ','));
    else if (const Ref<BaseObjectController> holder = mHolder.Hold()) FillFromHolder(*holder);
    ShowHull(*hull);
    Show();
    OnPaperdollSlotsLoadedComplete.Raise();
}

// Shows the parts in a list. Each text in the list is a slot's id, a colon, and the id of the part in this slot.
void HullSlotGroup::FillFromList(const std::vector<std::string_view>& parts) {
    // how many more parts of this type the player can have; a negative number means no limit
    std::map<std::string, int> left;
    for (const std::string_view part : parts) {
        const size_t colon = part.find(':');
        const auto slot = std::ranges::find(mSlots, part.substr(0, colon), &FittedSlot::Id);
        if (colon == part.npos || slot == mSlots.end() || !slot->Item.empty()) continue;
        slot->Item = part.substr(colon + 1);
        const Context* item = DefinitionOf(slot->Item);
        bool hasSoftCap = false;
        const auto [count, isNew] = left.try_emplace(slot->Item, 0);
        if (isNew && item) count->second = GameContextUtils::GetRemainingTillMax(*item, hasSoftCap, true);
        slot->IsTooMany = count->second == 0;
        if (count->second > 0) --count->second;
    }
}

void HullSlotGroup::FillFromHolder(const BaseObjectController& holder) {
    const std::vector<std::string>& spares = PartCatalogue::StockPartsIn(holder);
    for (const EquipedComponent& entry : PartCatalogue::EquipmentOf(holder)) {
        const auto slot = std::ranges::find(mSlots, entry.SlotId, &FittedSlot::Id);
        if (slot == mSlots.end()) continue;
        slot->Item = TypeNameOf(entry);
        const auto* part = dynamic_cast<const ObjectController*>(entry.Component.Get());
        slot->IsSpare = part && std::ranges::find(spares, part->Id()) != spares.end();
    }
    for (FittedSlot& slot : mSlots) {
        const auto expected = mExpected.find(slot.Id);
        if (expected == mExpected.end()) continue;
        if (slot.Item == expected->second && IsAnswered()) mExpected.erase(expected);
        else {
            slot.Item = expected->second;
            slot.IsSpare = false;
        }
    }
}

void HullSlotGroup::Expect(std::string_view slotId, std::string_view item) {
    mExpected.insert_or_assign(std::string(slotId), std::string(item));
    Fill();
}

void HullSlotGroup::NoteSent() {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (!comms) return;
    mLastOrder = comms->RequestTutorialVersion();
    comms->OnAck.Add<&HullSlotGroup::OnAck>(this);
}

bool HullSlotGroup::IsAnswered() const {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    return !comms || comms->HasAck(mLastOrder);
}

void HullSlotGroup::OnAck() {
    if (!IsAnswered()) return;
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
        comms->OnAck.Remove<&HullSlotGroup::OnAck>(this);
    Fill();
}

void HullSlotGroup::ForgetExpected() {
    if (!std::exchange(mExpected, {}).empty()) Fill();
}

// If one of the hull's slots holds a skin, the hull is shown with it.
void HullSlotGroup::ShowHull(const Context& hull) {
    const Context* skin = nullptr;
    for (const FittedSlot& slot : mSlots)
        if (const Context* found = slot.Item.empty() ? nullptr : hull.Exists("skins." + slot.Item)) skin = found;
    const Context& look = skin ? *skin : hull;
    const std::string model = m_Model ? look.GetValueOrElse("template", "") : "";
    const bool hasModel = model.starts_with("Ship/");
    if (m_Model) m_Model->Load(hasModel ? model : "", skin && hasModel ? skin->GetValueOrElse("skin", "") : "");
    if (!m_LayoutImage) return;
    if (hasModel) m_LayoutImage->SetName("ui_common_emptysprite");
    else m_LayoutImage->SetName(skin ? SkinRules::PictureOf(*skin) : PictureOf(hull));
}

void HullSlotGroup::SetSide(bool isInside) {
    const bool isNew = std::exchange(mIsInside, isInside) != isInside;
    Show();  // needed even if the side is the same, since the press has changed the button's look
    if (!isNew) return;
    AudioEngine::PlayBank("uicraftlayer");
    OnLayoutViewChanged.Raise();
}

// Sorts the slots so that the lines to the hull don't cross. Slots for parts on the upper half of the hull are in the
// row above it. Each row is sorted from left to right.
void HullSlotGroup::SortByPlace(std::vector<size_t>& indices) const {
    const auto placeOf = [&](size_t index) { return m_Model->InitialSlotPlace(mSlots[index].Id); };
    const auto middle = indices.begin() + static_cast<ptrdiff_t>((indices.size() + 1) / 2);
    std::ranges::stable_sort(indices, std::ranges::greater(), [&](size_t index) { return placeOf(index).y; });
    const auto fromLeft = [&](size_t index) { return placeOf(index).x; };
    std::ranges::stable_sort(indices.begin(), middle, {}, fromLeft);
    std::ranges::stable_sort(middle, indices.end(), {}, fromLeft);
}

// How far a row of slots moves sideways to be nearer to its parts on the hull, as a fraction of this component's width.
float HullSlotGroup::ShiftOf(std::span<const size_t> row) const {
    constexpr float TILE = 106, FOLLOWS = 0.2f;
    const float width = Object().Get<InterfaceElement>()->LocalRect().Size().x,
                room = std::max(0.5f - static_cast<float>(row.size()) * TILE / 2 / std::max(width, 1.0f), 0.0f);
    float middle = 0;
    for (const size_t index : row)
        middle += m_Model->InitialSlotPlace(mSlots[index].Id).x / static_cast<float>(row.size());
    return std::clamp(middle * FOLLOWS, -room, room);
}

void HullSlotGroup::Show() {
    const Template* row = m_Slot.Get();
    if (!row) return;
    const auto isInside = [](const FittedSlot& slot) { return slot.IsInside; };
    if (std::ranges::none_of(mSlots, isInside)) mIsInside = false;
    if (m_Sides) m_Sides->SetActive(std::ranges::any_of(mSlots, isInside));
    if (m_OutsideButton) m_OutsideButton->SetSelected(!mIsInside);
    if (m_InsideButton) m_InsideButton->SetSelected(mIsInside);
    std::vector<size_t> seen;
    for (size_t i = 0; i < mSlots.size(); ++i)
        if (mSlots[i].IsInside == mIsInside) seen.push_back(i);
    const bool isShip = m_Model && !m_Model->Ship().empty();
    if (isShip) SortByPlace(seen);
    size_t next = 0;
    for (const auto& [place, count] :
        {std::pair(m_Upper.Get(), (seen.size() + 1) / 2), std::pair(m_Lower.Get(), seen.size() / 2)}) {
        if (auto* anchor = place->Get<Anchor>()) {
            anchor->SetRelative({isShip ? ShiftOf(std::span(seen).subspan(next, count)) : 0, 0});
            anchor->UpdateNow();
        }
        RowRecycler slots(*place, row);
        for (size_t i = 0; i < count; ++i) {
            auto* slot = slots.Next().Get<HullSlot>();
            if (!slot) continue;
            const size_t index = seen[next++];
            slot->mGroup = this;
            slot->Show(mSlots[index], SlotRules::BoostOf(mSlots, index));
            slot->SetSelected(mSlots[index].Id == mSelected);
        }
    }
    if (!m_Model) return;
    const auto selected = std::ranges::find(mSlots, mSelected, &FittedSlot::Id);
    const Context* hull = Hull();
    m_Model->ShowFireArcs(mSelected,
        hull && selected != mSlots.end() ? SlotRules::ArcsOf(*hull, *selected) : std::vector<FireArc::Weapon>());
}

// Buildings have no exact places for their parts. So lines from the upper row end near the roof, and lines from the
// lower row near the ground.
std::optional<Vector3> HullSlotGroup::PlaceOnPicture(const HullSlot& slot) const {
    // `ASIDE` is a fraction of the distance from the picture's middle to the slot. `ABOVE` and `BELOW` are fractions of
    // the picture's height.
    constexpr float ASIDE = 0.45f, ABOVE = 0.14f, BELOW = 0.22f;
    const bool isShip = m_Model && !m_Model->Ship().empty();
    if (isShip || !m_LayoutImage || !m_LayoutImage->Object().IsActiveInHierarchy()) return std::nullopt;
    const Rect picture = m_LayoutImage->WorldRect();
    const Vector2 middle = picture.Center(), from(slot.Object().Position());
    return Vector3(
        middle.x + (from.x - middle.x) * ASIDE, middle.y + (from.y > middle.y ? ABOVE : -BELOW) * picture.height, 0);
}

void HullSlotGroup::OnLateFrame() {
    for (HullSlot* slot : Shown()) {
        const std::optional<Vector3> place = m_Model ? m_Model->PlaceOf(slot->Slot().Id) : std::nullopt;
        slot->PointTo(place ? place : PlaceOnPicture(*slot));
    }
}

std::vector<HullSlot*> HullSlotGroup::Shown() const {
    std::vector<HullSlot*> slots;
    for (const SceneObject* place : {m_Upper.Get(), m_Lower.Get()})
        for (const auto& child : place->Children())
            if (auto* slot = child->IsActive() ? child->Get<HullSlot>() : nullptr) slots.push_back(slot);
    return slots;
}

HullSlot* HullSlotGroup::FindSlot(std::string_view slotId) const {
    const auto slots = Shown();
    const auto found = std::ranges::find(
        slots, slotId, [](const HullSlot* slot) { return std::string_view(slot->Slot().Id); });
    return found == slots.end() ? nullptr : *found;
}

HullSlot* HullSlotGroup::SlotAt(const Vector2& world, const Context* item) const {
    HullSlot* nearest = nullptr;
    float least = 0;
    for (HullSlot* slot : Shown()) {
        if (item && !SlotRules::Takes(slot->Slot(), *item)) continue;
        const Rect place = slot->Object().Get<InterfaceElement>()->WorldRect();
        const Vector2 way = world - (place.Min() + place.Size() * 0.5f);
        const float distance = glm::dot(way, way);
        if (std::abs(way.x) > place.Size().x || std::abs(way.y) > place.Size().y || (nearest && distance >= least))
            continue;
        nearest = slot;
        least = distance;
    }
    return nearest;
}

void HullSlotGroup::SelectSlot(std::string_view slotId) {
    mSelected = slotId;
    const auto slot = std::ranges::find(mSlots, slotId, &FittedSlot::Id);
    if (slot != mSlots.end()) mIsInside = slot->IsInside;
    Show();
}

}  // namespace qd
