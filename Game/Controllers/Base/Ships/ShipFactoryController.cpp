#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"

namespace qd {

const LineTable<ShipFactoryController> ShipFactoryController::EVENTS(
    {
        // the parts that are reserved for the ship in the factory: 12;34
        {decltype(EVENTS)::On<&ShipFactoryController::OnPersistentComponentUpdate>("pcu")},
    },
    2);
const PropertyTable<ShipFactoryController> ShipFactoryController::PROPERTIES{
    {decltype(PROPERTIES)::On<&ShipFactoryController::ResponseOnRecipe>("craftingRecipe")},
    {decltype(PROPERTIES)::On<&ShipFactoryController::ResponseOnShip>("constructingId")},
    {decltype(PROPERTIES)::On<&ShipFactoryController::ResponseOnRefit>("isConstructingRefit")},
    {decltype(PROPERTIES)::On<&ShipFactoryController::ResponseOnTemplateHull>("hull.*")},
};

void ShipFactoryController::Init() {
    ModuleController::Init();
    Write({{"crafting", "static.consumable"}, {"craftingRecipe", ""}});
    Controller()->OnNewShipController.Add<&ShipFactoryController::HandleOnNewShipController>(this);
}

void ShipFactoryController::Dispose() {
    if (IsDisposed()) return;
    ReleaseReservations();
    TakeBackComponents();
    ModuleController::Dispose();
}

bool ShipFactoryController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || ModuleController::DispatchEvent(line);
}

void ShipFactoryController::OnPropertySet(Text name, const Value& value) {
    PROPERTIES.Dispatch(*this, name, value);
    if (!IsDisposed()) ModuleController::OnPropertySet(name, value);
}

void ShipFactoryController::EditNewHull(Text hullType) { Comms()->EditInst(Id(), hullType); }

// ---- The current ship ----

// The server says which ship the factory builds now; 0: none. If this is another ship than before, the previous one has
// left the factory.
void ShipFactoryController::ResponseOnShip(int id) {
    if (id < 0) return;
    mConstructingShipId = ToText(id);
    const Ref<BaseShipController> ship = id > 0 ? Controller()->FindObj<BaseShipController>(mConstructingShipId)
                                                : nullptr;
    const Ref<BaseShipController> last = std::exchange(mCurrentConstructingShip, ship).Hold();
    const bool wasCancelled = std::exchange(mCancelledShipBuild, false),
               isFirst = !std::exchange(mFirstShipConstructIdSent, true);
    if (last && last != ship && !last->IsDisposed()) {
        if (wasCancelled && last->IsConstructing()) last->Dispose();
        else {
            last->SetIsConstructing(false);
            last->SetInFactory(false);
        }
    }
    if (id == 0) return;
    // the server hasn't sent this ship yet; when it does, the ship is marked as new or refitted
    if (!ship) mFirstShipConstructIdSent = !isFirst;
    else if (isFirst) ship->SetIsConstructing(mIsCurrentShipConstruct);
    if (ship) ship->SetInFactory(true);
    OnShipBegun.Raise();
}

void ShipFactoryController::HandleOnNewShipController(BaseShipController& ship) {
    const BaseShipController* last = mCurrentConstructingShip.Get();
    if (ship.Id() != mConstructingShipId || IsAlive(last)) return;
    const bool isNew = std::exchange(mFirstShipConstructIdSent, true) || mIsCurrentShipConstruct;
    // The server may remove the ship and send it again. It then stays marked as new or as refitted.
    ship.SetIsConstructing(last ? last->IsConstructing() : isNew);
    mCurrentConstructingShip = &ship;
    ship.SetInFactory(true);
    for (const std::string& id : mPromised)
        if (const Ref<ComponentController> component = Controller()->FindObj<ComponentController>(id))
            component->ForceEquip(ship);
}

void ShipFactoryController::ResponseOnTemplateHull(Text, const std::string& id) {
    if (!IsTemplateHull(id)) mTemplateHullIds.push_back(id);
    if (const Ref<BaseShipController> ship = Controller()->FindObj<BaseShipController>(id);
        ship && ship->IsAvailableShip())
        ship->SetAsHull();
}

// ---- Reserved components ----

void ShipFactoryController::ReleaseReservations() {
    if (const Ref<BaseController> base = Controller())
        PersistentComponentController::ReserveComponents(*base, std::exchange(mReservedPersistent, {}), false);
}

void ShipFactoryController::TakeBackComponents() {
    const Ref<BaseShipController> ship = mCurrentConstructingShip.Hold();
    const Ref<BaseController> base = Controller();
    for (const std::string& id : std::exchange(mPromised, {}))
        if (const Ref<ComponentController> component = ship && base ? base->FindObj<ComponentController>(id) : nullptr;
            component && !ship->Holds(*component))
            component->OnUnequippedFrom(*ship, {});
}

void ShipFactoryController::OnPersistentComponentUpdate(LineSubject, std::optional<Text> ids) {
    if (!ids) return;
    ReleaseReservations();
    TakeBackComponents();
    const Ref<BaseController> base = Controller();
    const Ref<BaseShipController> ship = mCurrentConstructingShip.Hold();
    for (const Text id : Split(*ids, ';')) {
        if (id.empty()) continue;
        mPromised.emplace_back(id);
        if (const Ref<PersistentComponentController> component = base->FindObj<PersistentComponentController>(id)) {
            mReservedPersistent.emplace_back(id);
            component->AddReservation();
        }
        if (const Ref<ComponentController> component = ship ? base->FindObj<ComponentController>(id) : nullptr)
            component->ForceEquip(*ship);
    }
}

void ShipFactoryController::ResponseOnConstructionComplete(LineSubject subject, Text id) {
    ReleaseReservations();
    mPromised.clear();  // the components are now parts of the ship
    ModuleController::ResponseOnConstructionComplete(subject, id);
}

void ShipFactoryController::ResponseOnInstanceActivityCancelled(LineSubject subject, Text tag) {
    if (tag == "conship") mCancelledShipBuild = true;
    if (tag == "conship" || tag == "refitship") {
        ReleaseReservations();
        TakeBackComponents();
    }
    ModuleController::ResponseOnInstanceActivityCancelled(subject, tag);
}

}  // namespace qd
