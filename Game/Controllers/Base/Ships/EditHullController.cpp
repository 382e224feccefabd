#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/Prices/ModifiedPrice.h"
#include "Game/Utils/Stats/WeaponRange.h"

namespace qd {

const LineTable<EditHullController> EditHullController::EVENTS(
    {
        // all values of the design of a new ship were sent
        {decltype(EVENTS)::On<&EditHullController::ResponseOnNewDesign>("eh")},
        // all values of the design of a refit were sent
        {decltype(EVENTS)::On<&EditHullController::ResponseOnRefit>("rh")},
        // the build time of the part at PATH is out of date
        {decltype(EVENTS)::On<&EditHullController::ResponseOnTimesChanged>("csc")},
    },
    2);

EditHullController::EditHullController() = default;
EditHullController::~EditHullController() = default;

void EditHullController::Init() {
    BaseShipController::Init();
    // Without values of its own, the design shows those of the original ship.
    for (const Text key : {"mapSpeed", "type"}) Node().ClearData(key);
    mSession.WriteCosts();
    Context::Root().SetItem(BaseController::EDIT_HULL_REQUEST_CONTEXT, 0);
    SetAsHull();
}

void EditHullController::Dispose() {
    if (IsDisposed()) return;
    mAnswer->Dispose();
    mSession.End();
    SafeDispose(mPrices);
    BaseShipController::Dispose();
}

void EditHullController::ResponseOnReady(Text kind) {
    mDesignKind = kind;
    if (IsRefit()) mSession.Borrow(Equipment());
    if (const Ref<BaseShipController> original = dynamic_cast<BaseShipController*>(mSession.Original()))
        mSession.RememberTally(original->CreateEquipmentTally());
    SafeDispose(mPrices);
    for (const Text prefix : {"cost", "fullCost"}) {
        mPrices.push_back(New<ModifiedPrice>(Node(), prefix, IsRefit() ? "refitship" : "conship"));
        if (Node().GetValueOrElse(std::string(prefix) + ".Time.cost", -1) > 0) mPrices.back()->Adjust();
    }
    Controller()->OnNewEditHull.Raise(Id());
}

void EditHullController::OnPropertySet(Text name, const Value& value) {
    BaseShipController::OnPropertySet(name, value);
    if (IsDisposed()) return;
    if (name == "tokens") {
        if (mSession.SetTokens(value.Text())) OnTokensChanged.Raise();
    } else if (name == "removedPersistentTokens") mSession.SetRemovedPersistentTokens(value.Text());
    else
        for (const auto& price : mPrices)
            if (price->OnPropertySet(name, value)) break;
}

void EditHullController::OnComponentEquipped(const EquipedComponent& entry) {
    mSession.CountTokens();
    BaseShipController::OnComponentEquipped(entry);
}

// ---- Allowed equipment ----

bool EditHullController::CanEquipItem(Text itemType) const {
    return BaseShipController::CanEquipItem(itemType) || mSession.CanPutBack(itemType, CreateEquipmentTally());
}

EditHullController::Range EditHullController::GetWeaponRange(
    const Context& weapon, Text excludedSlotId, const Context* added) const {
    WeaponRange boosters(weapon.GetValueOrElse("boostCategory", ""), weapon.GetValueOrElse("boostCategoryType", ""));
    for (const EquipedComponent& entry : Equipment())
        if (excludedSlotId.empty() || entry.SlotId != excludedSlotId) boosters.AddBooster(TypeOf(entry));
    boosters.AddBooster(added);
    boosters.AddHidden(Node());
    Range range{weapon.GetValueOrElse("rangeMin", 0.f), weapon.GetValueOrElse("rangeMax", 0.f)};
    boosters.Apply(range.Min, range.Max);
    const float boost = Node().GetValueOrElse("range_boost", 1.f), most = Node().GetValueOrElse("max_range", -1.f);
    range.Min = std::max(range.Min * boost, Node().GetValueOrElse("min_range", 0.f));
    range.Max = most > 0 ? std::min(range.Max * boost, most) : range.Max * boost;
    return range;
}

int EditHullController::CheckEquipWarning(Text slotId, Text itemType) const {
    const auto isWeapon = [](const Context* type) {
        const std::string tag = type ? type->GetValueOrElse("tag", "") : std::string();
        return tag == "Weapon" || tag == "PersistentWeapon";
    };
    const Context* next = itemType == EMPTY_COMPONENT ? nullptr
                                                      : Context::Root().Exists("objects." + std::string(itemType));
    const auto present = std::ranges::find(Equipment(), slotId, &EquipedComponent::SlotId);
    const Context* last = present == Equipment().end() ? nullptr : TypeOf(*present);
    const auto isBooster = [](const Context* type) {
        return type && type->GetValueOrElse("category", "") == "weaponbooster";
    };
    int flags = None;
    if (isBooster(last) || isBooster(next))
        for (const EquipedComponent& entry : Equipment()) {
            const Context* weapon = TypeOf(entry);
            if (entry.SlotId == slotId || !isWeapon(weapon)) continue;
            const Range before = GetWeaponRange(*weapon), after = GetWeaponRange(*weapon, slotId, next);
            if (before.Min <= before.Max && after.Min > after.Max) flags |= InvalidOtherRange;
        }
    if (isWeapon(next) && next->GetValueOrElse("activeAbility_numCharges", 0) <= 0)
        if (const Range range = GetWeaponRange(*next); range.Min >= range.Max) flags |= InvalidRange;
    return flags;
}

// ---- Orders ----

static void Run(const Ref<Call>& call) {
    if (call) call->Process();
}

bool EditHullController::EquipToHull(
    Text slotId, Text itemType, Ref<Call> onSucceeded, Ref<Call> onFailed, Warnings warnings) {
    if (!CanEquipItem(itemType)) return Run(onFailed), true;
    const int flags = warnings == Warnings::SKIPPED ? None : CheckEquipWarning(slotId, itemType);
    Equip(slotId, itemType, std::move(onSucceeded), std::move(onFailed), flags);
    return flags == None;
}

void EditHullController::Equip(Text slotId, Text itemType, Ref<Call> onSucceeded, Ref<Call> onFailed, int warnings) {
    if (warnings == None) {
        Comms()->Equip(Id(), slotId, itemType);
        return Run(onSucceeded);
    }
    // The first popup is still open when the second is added, so they need different tags.
    const bool isOwn = (warnings & InvalidRange) != 0;
    doors::Popups::Add({.Tag = isOwn ? "COMPONENT_EQUIP_WARNING" : "COMPONENT_EQUIP_WARNING_OTHER",
        .Title = "[/s.equip_component_warning_title]",
        .Message = isOwn ? "[/s.equip_component_invalid_range_message]"
                         : "[/s.equip_component_invalid_other_range_message]",
        .Buttons = {{"[/s.equip_component_all_the_same]", "ok"}, popups::CANCEL},
        .Callback = PopupCall::Make<&EditHullController::OnEquipWarningPopupCheck>(
            this, slotId, itemType, onSucceeded, onFailed, warnings & ~(isOwn ? InvalidRange : InvalidOtherRange)),
        .ForceInteractableInTutorial = true});
}

void EditHullController::OnEquipWarningPopupCheck(
    Text button, Text slotId, Text itemType, Ref<Call> onSucceeded, Ref<Call> onFailed, int warnings) {
    if (button == "ok") Equip(slotId, itemType, std::move(onSucceeded), std::move(onFailed), warnings);
    else Run(onFailed);
}

Ref<ShipFactoryController> EditHullController::Factory() const {
    const Ref<BaseController> base = Controller();
    return base ? base->GetMainBaseObject<ShipFactoryController>(BaseNames::TAG_SHIPFACTORY) : nullptr;
}

bool EditHullController::Await(Text answersFor) {
    if (!mAnswer->Begin(answersFor, Call::Make<&EditHullController::OnWaited>(this))) return false;
    mIsOrdered = true;
    mSession.GiveBack();
    FollowFactory();
    return true;
}

void EditHullController::BuildShip(bool isInstant) {
    if (!Await(Id())) return;
    Comms()->Accept(Id(), isInstant);
    if (!Factory()) Dispose();
}

void EditHullController::FollowFactory() {
    if (const Ref<ShipFactoryController> factory = Factory())
        factory->OnShipBegun.Add<&EditHullController::OnOrderTaken>(this);
}

// Stops listening to the factory. Otherwise this design would be closed when the factory begins a ship from another
// order.
void EditHullController::LeaveFactory() {
    if (const Ref<ShipFactoryController> factory = Factory())
        factory->OnShipBegun.Remove<&EditHullController::OnOrderTaken>(this);
}

void EditHullController::BuyResourcesAndBuild() {
    // If no resources are missing any more, the server begins to build the ship at once, and the design is closed.
    // Otherwise it answers with an offer.
    FollowFactory();
    Comms()->PurchaseResources(Id());
}

void EditHullController::NoteOffer() {
    if (!mIsOrdered) LeaveFactory();
}

void EditHullController::AwaitBought(Text offerId) { (void)Await(offerId); }

void EditHullController::OnOrderTaken() { Dispose(); }

void EditHullController::Leave() {
    mIsLeft = true;
    if (!mIsOrdered) Cancel();
}

void EditHullController::OnWaited() {
    mIsOrdered = false;
    LeaveFactory();
    if (mIsLeft) return Cancel();
    mSession.TakeBack();
    // dialogs then let the player order the ship again
    if (const Ref<BaseController> base = Controller()) base->NoteChange();
}

}  // namespace qd
