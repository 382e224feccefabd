#pragma once
#include "Game/Controllers/Base/Modules/ModuleController.h"

namespace qd {

class BaseShipController;

// The building that builds and refits ships. It knows the current ship, and reserves components for it.
class ShipFactoryController : public ModuleController {
    using Text = std::string_view;
public:
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;
    // True: the factory builds a new ship. False: it refits a ship, or does nothing.
    bool IsCurrentShipConstruct() const { return mIsCurrentShipConstruct; }
    // Whether the object isn't a real ship, but an example hull for new designs.
    bool IsTemplateHull(Text id) const { return std::ranges::find(mTemplateHullIds, id) != mTemplateHullIds.end(); }
    void EditNewHull(Text hullType);  // asks the server for a design of a new ship
    Event<> OnShipBegun;
protected:
    void ResponseOnConstructionComplete(LineSubject subject, Text id) override;
    void ResponseOnInstanceActivityCancelled(LineSubject subject, Text tag) override;
private:
    static const LineTable<ShipFactoryController> EVENTS;
    static const PropertyTable<ShipFactoryController> PROPERTIES;
    void ResponseOnRecipe(const std::string& recipe) { Node().SetItem("crafting", ">!/objects." + recipe); }
    void ResponseOnShip(int id);
    void ResponseOnRefit(int isRefit) { mIsCurrentShipConstruct = isRefit == 0; }
    void ResponseOnTemplateHull(Text, const std::string& id);
    void HandleOnNewShipController(BaseShipController& ship);
    void OnPersistentComponentUpdate(LineSubject, std::optional<Text> ids);
    void ReleaseReservations();
    void TakeBackComponents();

    std::string mConstructingShipId = "0";
    WeakRef<BaseShipController> mCurrentConstructingShip;  // null until the server has sent the ship
    bool mIsCurrentShipConstruct = false, mFirstShipConstructIdSent = false;
    bool mCancelledShipBuild = false;  // the player has cancelled a new ship, so its object has to be removed
    // `mPromised` has the ids of all components that are reserved for the current ship. `mReservedPersistent` has only
    // those that the player can also move to other ships.
    std::vector<std::string> mReservedPersistent, mPromised;
    std::vector<std::string> mTemplateHullIds;
};

}  // namespace qd
