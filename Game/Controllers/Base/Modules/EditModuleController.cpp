#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Utils/Prices/ModifiedPrice.h"

namespace qd {

const LineTable<EditModuleController> EditModuleController::EVENTS(
    {
        // all values of the design were sent
        {decltype(EVENTS)::On<&EditModuleController::ResponseOnReady>("end")},
        // the design has the equipment of the building now
        {decltype(EVENTS)::On<&EditModuleController::ResponseOnEdit>("e")},
        // the build time of the part at PATH is out of date
        {decltype(EVENTS)::On<&EditModuleController::ResponseOnTimesChanged>("csc")},
    },
    2);

EditModuleController::EditModuleController() = default;
EditModuleController::~EditModuleController() = default;

void EditModuleController::Init() {
    ModuleController::Init();
    Node().ClearData("type");  // a design without its own "type" uses the "type" of its building
    Write({{"changed", 0}, {"isOverweight", 0}, {"shieldslots", 0}, {"weapslots", 0}});
    for (const Text stat :
        {"dps", "shield_health", "totalHealth", "maxFleetMass", "rangeMax", "repair", "lifeStealArmor_health"}) {
        const std::string name(stat);
        Write({{name + "_var", 0}, {name + "_neg", 0}, {name + "_delta", 0}, {name + "_default", 1}});
    }
    mSession.WriteCosts();
    for (const Text prefix : {"cost", "fullCost"}) mPrices.push_back(New<ModifiedPrice>(Node(), prefix, "concomp"));
}

void EditModuleController::Dispose() {
    if (IsDisposed()) return;
    mSession.End();
    SafeDispose(mPrices);
    ModuleController::Dispose();
}

void EditModuleController::ResponseOnReady() {
    mHasArrived = true;
    if (!mIsTypeReady) return;
    // The server's message "e" has no effect before the building's type has come, so it is handled again now.
    ResponseOnEdit();
    Controller()->OnNewEditModule.Raise(*this);
}

void EditModuleController::ResponseOnEdit() {
    if (const Ref<ModuleController> module = dynamic_cast<ModuleController*>(mSession.Original()))
        mSession.RememberTally(module->CreateEquipmentTally());
    mSession.Borrow(EquipedComponents());
}

void EditModuleController::OnPropertySet(Text name, const Value& value) {
    ModuleController::OnPropertySet(name, value);
    if (IsDisposed()) return;
    if (name == "_inherits") {
        CountSlots();
        SumHealth();
        if (!std::exchange(mIsTypeReady, true) && mHasArrived) ResponseOnReady();
    } else if (name == "tokens") {
        if (mSession.SetTokens(value.Text())) OnTokensChanged.Raise();
    } else if (name == "removedPersistentTokens") mSession.SetRemovedPersistentTokens(value.Text());
    else if (name == "mass") ResponseOnMass();
    else if (name == "armor_health") SumHealth();
    else
        for (const auto& price : mPrices)
            if (price->OnPropertySet(name, value)) break;
}

void EditModuleController::OnComponentEquipped(const EquipedComponent& entry) {
    mSession.CountTokens();
    ModuleController::OnComponentEquipped(entry);
}

void EditModuleController::CountSlots() {
    const std::string slots = Node().GetValueOrElse("type.slots", "");
    int weapons = 0, shields = 0, spawners = 0;
    for (const Text slot : Split(slots, ',')) {
        const auto has = [&](Text kind) { return slot.find(kind) != Text::npos; };
        if (has("HI")) ++shields;
        else if (has("AM") || has("SP")) continue;
        else if (has("DC") || has("HA")) ++weapons;
        else if (has("ER")) ++spawners;
    }
    Write({{"weapslots", weapons}, {"shieldslots", shields}, {"spawnerslots", spawners}});
}

void EditModuleController::ResponseOnMass() {
    const bool isOverweight = !IsMassOk();
    Write({{"isOverweight", isOverweight ? 1 : 0}});
    if (mOverweightWarning.MustTell(isOverweight, !OnOverweight.IsEmpty())) OnOverweight.Raise();
}

bool EditModuleController::CanEquipItem(Text itemType) const {
    return ModuleController::CanEquipItem(itemType) || mSession.CanPutBack(itemType, CreateEquipmentTally());
}

void EditModuleController::RefitModule(bool instant) {
    ModuleController::RefitModule(instant);
    Dispose();
}

void EditModuleController::BuyResourcesAndRefit() {
    Controller()->OnBulkPurchaseAccept.Remove<&EditModuleController::OnOfferAnswered>(this);
    Controller()->OnBulkPurchaseAccept.Add<&EditModuleController::OnOfferAnswered>(this);
    Comms()->PurchaseResources(Id());
}

// If the player buys the missing resources, the server also begins the refit. The design then ends, so that the player
// isn't warned of losing its changes.
void EditModuleController::OnOfferAnswered(bool isBought) {
    Controller()->OnBulkPurchaseAccept.Remove<&EditModuleController::OnOfferAnswered>(this);
    if (isBought) Dispose();
}

}  // namespace qd
