#include "Game/Controllers/Base/Store/StoreController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Utils/GameContextUtils.h"

namespace qd {

const LineTable<StoreController> StoreController::EVENTS(
    {
        {decltype(EVENTS)::On<&StoreController::ResponseOnStoreLoaded>("s")},
        {decltype(EVENTS)::On<&StoreController::ResponseOnStoreClosed>("sc")},
    },
    2);

void StoreController::OpenStore() {
    if (const Ref<BaseGatewayConnection> comms = Comms()) comms->Store();
}

void StoreController::CloseStore() {
    if (const Ref<BaseGatewayConnection> comms = IsDisposed() ? nullptr : Comms()) comms->CloseStore(Id());
}

void StoreController::PurchaseFromStore(std::string_view itemId) { Comms()->PurchaseFromStore(Id(), itemId); }

// What is new has no type yet, also at a later visit.
bool StoreController::ResponseOnStoreLoaded() {
    mStoreOpened = true;
    const Context* items = Node().Exists("obj");
    std::vector<std::string> types;
    if (items)
        for (const std::string_view key : items->Keys()) types.emplace_back(key);
    for (const std::string& type : types) {
        Context* item = Node().Exists("obj." + type);
        if (!item || item->GetRawValue("type")) continue;
        item->SetItem("type", ">!/objects." + type);
        if (const std::string resource = TextAt(*item, "type.resource"); !resource.empty())
            item->SetItem("resourceType", ">!/objects." + resource);
    }
    OnStoreDataLoaded.Raise();
    return false;  // others wait for it, too
}

void StoreController::ResponseOnStoreClosed() { mStoreOpened = false; }

}  // namespace qd
