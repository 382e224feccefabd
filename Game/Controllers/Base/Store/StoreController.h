#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// Packs of resources and rests for the base, which the server sells for coins. It lists them below "obj" in its node,
// by their types, once it is asked for them, and follows changes until it is told that nobody looks any more.
class StoreController : public BaseObjectController {
public:
    static constexpr std::string_view TAG = "Store";
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    bool IsOpen() const { return mStoreOpened; }
    void OpenStore();  // then comes `OnStoreDataLoaded`
    void CloseStore();
    void PurchaseFromStore(std::string_view itemId);

    Event<> OnStoreDataLoaded;
private:
    bool ResponseOnStoreLoaded();
    void ResponseOnStoreClosed();
    static const LineTable<StoreController> EVENTS;
    bool mStoreOpened = false;
};

}  // namespace qd
