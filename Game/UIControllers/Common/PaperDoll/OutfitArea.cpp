#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Game/Controllers/Base/Ships/PartCatalogue.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/Social/Drafts.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Skins.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Game/Utils/SkinRules.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(OutfitArea)
DESCRIBE(Item)

void OutfitArea::OnFirstFrame() {
    m_Slots->OnItemSlotClicked.Add<&OutfitArea::OnSlotClicked>(this);
    m_Slots->OnPaperdollSlotsLoadedComplete.Add<&OutfitArea::ShowSkinButton>(this);
    ShowSkinButton();
}

bool OutfitArea::CanPickUp(std::string_view itemType) const {
    const Ref<BaseObjectController> design = mDesign.Hold();
    return !itemType.empty() && (!design || PartCatalogue::CanEquip(*design, itemType));
}

void OutfitArea::PickUp(std::string_view itemType, std::string_view fromSlot) {
    const Template* carried = m_Carried.Get();
    if (IsDragging() || !carried || (fromSlot.empty() ? !CanPickUp(itemType) : itemType.empty())) return;
    mItem = itemType;
    mFrom = fromSlot;
    mCarried = &AddRowTo(Object(), *carried);
    mCarried->GetOrAdd<ContextPathComponent>().SetPath("/objects." + mItem);
    AudioEngine::PlayBank("uiitempickup");
    Drag();
}

void OutfitArea::Drag() {
    if (!mCarried) return;
    const Vector2 place = Pointer::Shared().WorldPosition();
    mCarried->SetPosition({place, mCarried->Position().z});
    const Context* item = Carried();
    HullSlot* fitting = item ? m_Slots->SlotAt(place, item) : nullptr;
    HullSlot* under = fitting ? fitting : m_Slots->SlotAt(place);
    if (under == mUnder.Get()) return;
    if (mUnder) mUnder->SetHint(HullSlot::Hint::NONE);
    mUnder = under;
    if (under) under->SetHint(fitting ? HullSlot::Hint::TAKES : HullSlot::Hint::REFUSES);
    if (fitting) AudioEngine::PlayBank("uihighlight");
}

void OutfitArea::Drop() {
    if (!mCarried) return;
    const Ref<HullSlot> under = mUnder.Hold();
    if (under) under->SetHint(HullSlot::Hint::NONE);
    mUnder = nullptr;
    std::exchange(mCarried, nullptr)->Destroy();
    const std::string item = std::exchange(mItem, {}), from = std::exchange(mFrom, {});
    const Context* definition = DefinitionOf(item);
    const bool isTaken = under && definition && SlotRules::Takes(under->Slot(), *definition);
    AudioEngine::PlayBank(isTaken ? "uiitemplace" : "uiitemdrop");
    // If the player drops a part outside all slots, it is removed from the ship.
    if (!isTaken) return from.empty() || (under && under->Slot().Id == from) ? void() : Remove(from);
    const FittedSlot target = under->Slot();
    if (target.Id == from || target.Item == item) return;
    if (from.empty()) return Order({{target.Id, item}});
    const Context* other = DefinitionOf(target.Item);
    const auto home = std::ranges::find(m_Slots->Slots(), from, &FittedSlot::Id);
    std::vector<Step> steps{{from, "", true}, {target.Id, item, true}};
    // The two parts change places if each fits the slot of the other.
    if (other && home != m_Slots->Slots().end() && SlotRules::Takes(*home, *other))
        steps.push_back({from, target.Item, true});
    Order(std::move(steps));
}

void OutfitArea::Equip(std::string_view itemType) {
    const Context* item = DefinitionOf(itemType);
    if (!item) return;
    if (!CanPickUp(itemType)) return OnMissing.Raise(itemType);
    const auto& slots = m_Slots->Slots();
    auto chosen = std::ranges::find(slots, m_Slots->SelectedSlot(), &FittedSlot::Id);
    if (chosen == slots.end() || !SlotRules::Takes(*chosen, *item) || chosen->Item == itemType)
        chosen = slots.begin() + std::max(SlotRules::FindFor(slots, *item), 0);
    if (chosen == slots.end() || !SlotRules::Takes(*chosen, *item)) return;
    const std::string slot = chosen->Id;
    m_Slots->SelectSlot(slot);
    Put(itemType, slot);
    if (const int next = SlotRules::FindFor(slots, *item); next >= 0 && slots[static_cast<size_t>(next)].Item.empty())
        m_Slots->SelectSlot(std::string(slots[static_cast<size_t>(next)].Id));
}

bool OutfitArea::CanFit(const FittedSlot& slot, std::string_view itemType) const {
    const Context* item = DefinitionOf(itemType);
    return item && slot.Item != itemType && SlotRules::Takes(slot, *item) && CanPickUp(itemType);
}

void OutfitArea::Put(std::string_view itemType, const std::string& slotId) {
    AudioEngine::PlayBank("uiitemplace");
    Order({{slotId, std::string(itemType)}});
}

// Compares types and not rows, since the first tap may have filled the list with new rows.
bool OutfitArea::IsSecondTap(std::string_view itemType) {
    constexpr double SOON = 0.45;  // seconds
    constexpr int64_t FEW = 8;     // frames; on a slow device two quick taps can be more than `SOON` apart
    const World& world = World::Current();
    const bool isSecond = mTapped.LastPart == itemType
        && (world.Now() - mTapped.Time < SOON || world.FrameCount() - mTapped.Frame <= FEW);
    mTapped.LastPart = isSecond ? "" : itemType;
    mTapped.Time = world.Now();
    mTapped.Frame = world.FrameCount();
    return isSecond;
}

void OutfitArea::TapPart(std::string_view itemType) {
    if (IsSecondTap(itemType)) {
        mTapped.Part.clear();
        return mTapped.HasFitted ? void() : Equip(itemType);
    }
    const auto lit = std::ranges::find(m_Slots->Slots(), m_Slots->SelectedSlot(), &FittedSlot::Id);
    const bool isTapped = lit != m_Slots->Slots().end() && lit->Id == mTapped.Slot;
    const bool isWaiting = isTapped || (lit != m_Slots->Slots().end() && lit->Item.empty());
    mTapped.HasFitted = isWaiting && CanFit(*lit, itemType);
    // The player may also tap the part first and its slot afterwards.
    mTapped.Part = mTapped.HasFitted && isTapped ? "" : itemType;
    if (!mTapped.HasFitted) return;
    mTapped.Slot = lit->Id;
    Put(itemType, mTapped.Slot);
}

void OutfitArea::OnSlotClicked(HullSlot& clicked) {
    const FittedSlot slot = clicked.Slot();
    const std::string part = mTapped.Part;
    mTapped = {.Slot = slot.Id};
    m_Slots->SelectSlot(slot.Id);
    if (slot.Item.empty() && CanFit(slot, part)) Put(part, slot.Id);
}

void OutfitArea::Suggest(std::string_view itemType) {
    const Context* item = DefinitionOf(itemType);
    const int place = item ? SlotRules::FindFor(m_Slots->Slots(), *item) : -1;
    if (place < 0) return;
    mTapped = {.Slot = m_Slots->Slots()[static_cast<size_t>(place)].Id};
    m_Slots->SelectSlot(mTapped.Slot);
    const bool wasTouched = mIsTouched;
    Put(itemType, mTapped.Slot);
    mIsTouched = wasTouched;
}

static bool IsWeapon(const Context* part) {
    return part && part->GetValueOrElse("tag", "").ends_with("Weapon");  // or "PersistentWeapon"
}

std::string OutfitArea::MissingWeapon() const {
    const Ref<BaseObjectController> design = mDesign.Hold();
    if (!design || design->IsDisposed() || design->Node().GetValueOrElse("dps", 1) != 0) return {};
    const std::vector<FittedSlot>& slots = m_Slots->Slots();
    if (std::ranges::any_of(slots, [](const FittedSlot& slot) { return IsWeapon(DefinitionOf(slot.Item)); })) return {};
    for (const GenericCategory& kind : PartCatalogue::ListFor(*design))
        for (const std::string& type : kind.Items)
            if (const Context* part = DefinitionOf(type);
                IsWeapon(part) && PartCatalogue::CanEquip(*design, type) && SlotRules::FindFor(slots, *part) >= 0)
                return type;
    return {};
}

std::string OutfitArea::WeaponFor(std::string_view wanted) const {
    const Ref<BaseObjectController> design = mDesign.Hold();
    const Context* gun = DefinitionOf(std::string(wanted));
    if (!design || design->IsDisposed() || !IsWeapon(gun)) return {};
    const std::vector<FittedSlot>& slots = m_Slots->Slots();
    const int place = PartCatalogue::CanEquip(*design, wanted) ? SlotRules::FindFor(slots, *gun) : -1;
    if (place < 0) return MissingWeapon();
    const Context* old = DefinitionOf(slots[static_cast<size_t>(place)].Item);
    return !old || old->GetValueOrElse("dps", 0) < gun->GetValueOrElse("dps", 0) ? std::string(wanted) : "";
}

void OutfitArea::Remove(std::string_view slotId) { Order({{std::string(slotId), ""}}); }

bool OutfitArea::HasChanges() const {
    const Ref<BaseObjectController> design = mDesign.Hold();
    if (!mIsTouched || !design || design->IsDisposed() || design->Node().GetValueOrElse("changed", 1) != 1)
        return false;
    const auto* hull = dynamic_cast<const EditHullController*>(design.Get());
    return !hull || !hull->IsOrdered();
}

void OutfitArea::LeaveFor(std::string_view button, Ref<Call> goOn) {
    if (!HasChanges()) return GiveUp(goOn);
    doors::Popups::Ask(
        {.Tag = "DESIGN_LOST",
            .Title = "[/s.outfit_design_lost_title]",
            .Message = "[/s.outfit_design_lost]",
            .Buttons = {{.Label = std::string(button), .Id = "yes", .Type = ButtonType::Red}, popups::CANCEL}},
        Call::Make<&OutfitArea::GiveUp>(this, goOn));
}

void OutfitArea::GiveUp(Ref<Call> goOn) {
    if (std::exchange(mIsTouched, false)) ForgetChanges();
    goOn->Process();
}

// ---- Parts that a refit destroys ----

// Lists the parts that a refit destroys. Paint isn't listed, since another popup asks about it. Replaced parts that can
// be made again aren't listed either.
std::string OutfitArea::WhatIsLost() const {
    const Ref<BaseObjectController> design = mDesign.Hold();
    const auto* original = design && !design->IsDisposed()
        ? FindInBase<BaseObjectController>(design->Node().GetValueOrElse("_inherits.Id", ""))
        : nullptr;
    if (!original) return {};
    std::map<std::string, std::string> present;
    std::vector<std::string> left;
    for (const EquipedComponent& entry : PartCatalogue::EquipmentOf(*design))
        left.push_back(present[entry.SlotId] = TypeNameOf(entry));
    std::string names;
    for (const EquipedComponent& entry : PartCatalogue::EquipmentOf(*original)) {
        const std::string type = TypeNameOf(entry);
        const Context* part = DefinitionOf(type);
        if (!part || part->GetValueOrElse("category", "") == "skin"
            || PersistentComponentController::IsPersistentComponentWithToken(*part))
            continue;
        if (const auto same = std::ranges::find(left, type); same != left.end()) left.erase(same);
        else if (present[entry.SlotId].empty() || !qd::CanEquip(*part))
            (names += names.empty() ? "" : ", ") += part->Process("[nameAndLevel]");
    }
    if (names.empty()) return {};
    return Context::Filled("[/s.outfit_parts_lost]", {names});
}

void OutfitArea::AskAboutLoss(Ref<Call> goOn) {
    const std::string lost = WhatIsLost();
    if (lost.empty()) return goOn->Process();
    doors::Popups::Ask({.Tag = "PARTS_LOST",
                           .Title = "[/s.outfit_parts_lost_title]",
                           .Message = lost,
                           .Buttons = {{"[/s.ship_factory_unarmed_refit]", "yes", ButtonType::Red}, popups::CANCEL},
                           .ForceInteractableInTutorial = true},
        goOn);
}

// ---- Stored changes, such as "HUL_REB_CRU_MET_01;LB_01:WEA_REB_HUL_GRA_01_01;AM_01:" ----

static std::string& WaitingChanges() { return Drafts::Of("design"); }

static std::string NameOf(const BaseObjectController& design) {
    const auto* hull = dynamic_cast<const EditHullController*>(&design);
    return design.Node().GetValueOrElse(hull && !hull->IsRefit() ? "_inherits.type.type" : "_inherits.Id", "");
}

void OutfitArea::ForgetChanges() { WaitingChanges().clear(); }

namespace {

// The changes that were ordered last. The server may refuse them after their dialog has closed.
struct SentChanges : ZelObject {
    void OnDenied(std::string_view id, std::string_view /*reason*/) {
        if (id != OrderedOf) return;
        OrderedOf.clear();
        // only the changes of one design are stored, and the player may have begun to change another one
        if (WaitingChanges().empty()) WaitingChanges() = Text;
    }

    std::string OrderedOf, Text;
};

}  // namespace

void OutfitArea::NoteChangesOrdered(std::string_view orderedOf) {
    static const Ref<SentChanges> sent = New<SentChanges>();
    sent->OrderedOf = orderedOf;
    sent->Text = std::exchange(WaitingChanges(), {});
    doors::RootView::OnActionDenied.Add<&SentChanges::OnDenied>(sent.Get());
}

std::string OutfitArea::WaitingShip() {
    const std::string name(Split(WaitingChanges(), ';').front());
    return Context::Root().GetValueOrElse("objects." + name + ".tag", "") == "Hull" ? name : "";
}

void OutfitArea::KeepChanges() const {
    const Ref<BaseObjectController> design = mDesign.Hold();
    if (!design || design->IsDisposed() || !mIsTouched) return;
    if (!HasChanges()) return ForgetChanges();
    std::string text = NameOf(*design);
    for (const EquipedComponent& entry : PartCatalogue::EquipmentOf(*design))
        text += ";" + entry.SlotId + ":" + TypeNameOf(entry);
    WaitingChanges() = text;
}

void OutfitArea::TakeUpChanges() {
    const Ref<BaseObjectController> design = mDesign.Hold();
    const std::string text = WaitingChanges();
    const std::vector<std::string_view> wanted = Split(text, ';');
    if (!design || text.empty() || wanted.front() != NameOf(*design)) return;
    std::vector<Step> emptied, filled;  // parts are removed first, since a removed part may belong into another slot
    for (const EquipedComponent& entry : PartCatalogue::EquipmentOf(*design))
        for (const std::string_view one : wanted) {
            if (!one.starts_with(entry.SlotId + ":")) continue;
            const std::string item(one.substr(entry.SlotId.size() + 1)), present = TypeNameOf(entry);
            if (item == present) continue;
            if (!present.empty() && (item.empty() || text.find(":" + present) != text.npos))
                emptied.push_back({entry.SlotId, "", true});
            if (!item.empty()) filled.push_back({entry.SlotId, item, true});
        }
    // Leaves out parts that the player no longer has, but keeps parts that only move to another slot.
    std::erase_if(filled, [&](const Step& step) {
        const auto holds = [&](const EquipedComponent& entry) {
            return TypeNameOf(entry) == step.Item
                && std::ranges::find(emptied, entry.SlotId, &Step::Slot) != emptied.end();
        };
        return !PartCatalogue::CanEquip(*design, step.Item)
            && std::ranges::none_of(PartCatalogue::EquipmentOf(*design), holds);
    });
    emptied.insert(emptied.end(), filled.begin(), filled.end());
    if (!emptied.empty()) Order(std::move(emptied));
}

// ---- Skins ----

const FittedSlot* OutfitArea::SkinSlot() const {
    const auto& slots = m_Slots->Slots();
    // SK: skins of ships; MS: skins of buildings
    const auto slot = std::ranges::find_if(
        slots, [](const FittedSlot& one) { return one.Type == "SK" || one.Type == "MS"; });
    return slot == slots.end() ? nullptr : &*slot;
}

void OutfitArea::OnSkinPreviewPressed() {
    const Ref<BaseObjectController> design = mDesign.Hold();
    const FittedSlot* slot = SkinSlot();
    if (!design || !design->CurrentContext() || !slot) return;
    const std::string type = "/objects." + design->Node().GetValueOrElse("type.type", "");
    const auto record = New<SkinPickerInitData>(
        type, slot->Item, CallWith<std::string_view>::Make<&OutfitArea::EquipSkin>(this));
    if (const Context* wearer = Context::Root().Exists(type))
        for (const SkinRules::FittingSkin& fitting : SkinRules::SkinsFor(*wearer))
            if (!CanEquip(*DefinitionOf(fitting.Skin)) && CanPickUp(fitting.Skin))
                record->Spare.push_back(fitting.Skin);
    UIManager::Inst().QueueDialog(record);
}

// ---- Orders to the server ----

void OutfitArea::SetDesign(BaseObjectController* design) {
    mDesign = design;
    mIsTouched = false;
    mIsNew = design != nullptr;
    mSteps.clear();
    mIsNoAnswerShown = false;
    mTapped = {};
    m_Slots->OnPaperdollSlotsLoadedComplete.Remove<&OutfitArea::OnSlotsChanged>(this);
    doors::RootView::OnActionDenied.Remove<&OutfitArea::OnDenied>(this);
    if (design) {
        m_Slots->OnPaperdollSlotsLoadedComplete.Add<&OutfitArea::OnSlotsChanged>(this);
        doors::RootView::OnActionDenied.Add<&OutfitArea::OnDenied>(this);
    }
    ShowSkinButton();
    OnDesignChanged.Raise();
}

void OutfitArea::Order(std::vector<Step> steps) {
    mIsTouched = true;
    for (const Step& step : steps) {
        OnEquip.Raise(step.Slot, step.Item);
        if (mDesign) m_Slots->Expect(step.Slot, step.Item);
    }
    const bool isWaiting = mSteps.size() > 1 || (!mSteps.empty() && mSteps.front().IsMove);
    // A move of a part has several steps, which must all be done.
    if (!isWaiting) mSteps.clear();
    mSteps.insert(mSteps.end(), steps.begin(), steps.end());
    if (!isWaiting) OrderNext();
    OnOrdersChanged.Raise();
}

void OutfitArea::OrderNext() {
    const Ref<BaseObjectController> design = mDesign.Hold();
    if (std::exchange(mIsNoAnswerShown, false)) PendingOrder::HideNoAnswer();
    if (!design || mSteps.empty()) return mSteps.clear();
    const Step step = mSteps.front();
    mLeft = 0;
    if (auto* module = dynamic_cast<EditModuleController*>(design.Get())) {
        if (!module->EquipToModule(module->Id(), step.Slot,
                step.Item.empty() ? ModuleController::EMPTY_COMPONENT : std::string_view(step.Item)))
            return ForgetOrders();
        OnSent();
    } else if (auto* hull = dynamic_cast<EditHullController*>(design.Get()))
        hull->EquipToHull(step.Slot,
            step.Item.empty() ? BaseShipController::EMPTY_COMPONENT : std::string_view(step.Item),
            Call::Make<&OutfitArea::OnSent>(this), Call::Make<&OutfitArea::ForgetOrders>(this),
            step.IsMove ? EditHullController::Warnings::SKIPPED : EditHullController::Warnings::SHOWN);
}

void OutfitArea::OnSent() {
    constexpr float MAX_WAIT = 10;  // seconds
    mLeft = MAX_WAIT;
    m_Slots->NoteSent();
}

void OutfitArea::OnSlotsChanged() {
    const Ref<BaseObjectController> design = mDesign.Hold();
    if (!mIsNew && mSteps.size() <= 1) KeepChanges();
    if (!design || mSteps.empty() || !m_Slots->IsAnswered()) return;
    const auto& equipment = PartCatalogue::EquipmentOf(*design);
    const auto entry = std::ranges::find(equipment, mSteps.front().Slot, &EquipedComponent::SlotId);
    if ((entry == equipment.end() ? "" : TypeNameOf(*entry)) != mSteps.front().Item)
        // The slot doesn't have the ordered part yet.
        return mIsNoAnswerShown ? ForgetOrders() : void();
    mSteps.erase(mSteps.begin());
    OrderNext();
    OnOrdersChanged.Raise();
}

void OutfitArea::ForgetOrders() {
    mSteps.clear();
    mIsNoAnswerShown = false;
    m_Slots->ForgetExpected();
    OnOrdersChanged.Raise();
}

void OutfitArea::OnFrame() {
    if (mIsNew && !m_Slots->Slots().empty()) {
        mIsNew = false;
        if (mSteps.empty()) TakeUpChanges();
    }
    const float dt = TimeManager::GetDtAwake();
    if (mSteps.empty() || mLeft <= 0 || (mLeft -= dt) > 0) return;
    const bool wasTold = mIsNoAnswerShown;
    // The server may still answer after the popup. The next steps are kept, as one of them may put a removed part into
    // its new slot.
    mIsNoAnswerShown = !wasTold && !m_Slots->IsAnswered();
    if (mIsNoAnswerShown) mLeft = PendingOrder::MAX_WAIT - PendingOrder::TIMEOUT;
    else ForgetOrders();
    if (!wasTold) PendingOrder::ShowNoAnswer();
}

void OutfitArea::OnDenied(std::string_view id, std::string_view /*reason*/) {
    if (const Ref<BaseObjectController> design = mDesign.Hold(); design && design->Id() == id) ForgetOrders();
}

void OutfitArea::OnZelDestroy() {
    if (mCarried) mCarried->Destroy();
    ZelBehaviour::OnZelDestroy();
}

// ---- A part that can be dragged ----

std::string Item::ItemType() const {
    if (m_Slot) return m_Slot->Slot().Item;
    const auto* path = Object().Get<ContextPathComponent>();
    const std::string place = path ? path->Path() : "";
    return place.substr(place.rfind('.') + 1);
}

void Item::OnStartDrag() {
    if (m_Slot && !Pointer::Shared().CanDragAway()) return;
    const Vector2 way = Pointer::Shared().TotalDrag();
    mScrolled = m_Slot ? nullptr : Object().GetInAncestors<ScrollView>();
    // The list scrolls only if the player drags steeply. Otherwise the drag moves the part.
    constexpr float STEEP = 2;
    OutfitArea* area = Area();
    if (mScrolled && (std::abs(way.y) > STEEP * std::abs(way.x) || !area || !area->CanPickUp(ItemType())))
        return mScrolled->OnStartDrag();
    mScrolled = nullptr;
    if (area) area->PickUp(ItemType(), m_Slot ? m_Slot->Slot().Id : "");
    OnItemStartDrag.Raise(*this);
}

void Item::OnDrag() {
    if (mScrolled) mScrolled->OnDrag();
    else if (OutfitArea* area = Area()) area->Drag();
}

void Item::OnEndDrag() {
    if (mScrolled) mScrolled->OnEndDrag();
    else if (OutfitArea* area = Area()) area->Drag(), area->Drop();
    OnItemStopDrag.Raise(*this);
}

// Called for a part in a list. For a part in a slot, `OnSlotClicked` is called.
void Item::OnClick() {
    if (OutfitArea* area = m_Slot ? nullptr : Area()) area->TapPart(ItemType());
}

}  // namespace qd
