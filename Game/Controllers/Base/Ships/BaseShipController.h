#pragma once
#include "Game/Controllers/Base/Overweight.h"
#include "Game/Controllers/Base/Ships/ComponentController.h"
#include "Game/Controllers/Base/Ships/EquipmentList.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

enum class HULL_CATEGORIES {
    empty = -2,
    none,
    corvette,
    frigate,
    cruiser,
    cutter,
    battlecruiser,
    battleship,
    destroyer,
    defender,
    carrier,
    flagship,
    dreadnought,
    interceptor,
    assault,
    juggernaut,
    linebreaker,
    skirmisher,
    gunship,
    count
};

// One of the player's ships, with its equipment, its fleet and its strength. Some objects of this class are only hulls:
// the placeholder of empty fleet slots, examples for new designs, and unsaved designs. Any event may dispose the ship.
class BaseShipController : public ComponentController {
    using Text = std::string_view;
public:
    static constexpr int NO_FLEET = -1;
    static constexpr Text EMPTY_COMPONENT = "EmptyHullComponent";

    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    // ---- Properties ----

    std::string ShipType() const { return CurrentContext() ? Node().GetValueOrElse("type.type", "") : std::string(); }
    HULL_CATEGORIES HullCategory() const { return mHullType; }
    static HULL_CATEGORIES GetHullCategory(const Context& definition);
    bool IsAvailableShip() const { return !mIsHull; }
    virtual void SetAsHull();  // marks the object as a mere hull; this can't be undone
    bool IsConstructing() const { return mIsConstructing; }
    void SetIsConstructing(bool isConstructing);
    // The factory builds or refits the ship, so the player can't use it.
    bool IsInFactory() const { return mIsInFactory; }
    void SetInFactory(bool isInFactory);
    bool IsMassOk() const { return IsMassWithinLimit(CurrentContext()); }
    int Fleet() const { return mFleet; }  // the fleet's id, or `NO_FLEET`
    bool IsInFleet() const { return mFleet != NO_FLEET; }
    void SetInFleet(int fleet);

    // ---- Equipment ----

    const std::vector<EquipedComponent>& Equipment() const { return mEquipment.Entries(); }
    bool Holds(const IComponentController& component) const { return mEquipment.Has(component); }
    bool HasPersistentComponent() const;
    std::map<std::string, int> CreateEquipmentTally() const { return mEquipment.CreateTally(); }
    virtual bool CanEquipItem(Text itemType) const;          // whether the player has this item, or can get one
    bool CheckEquipRestrictions(const Context& item) const;  // whether this hull can carry the item
    std::string GenerateTemplateString() const;  // the hull, its slots and their components, as the server names them
    std::string GenerateFriendlyNameTemplateString() const;
    void OnEquippedTo(IComponentController&, Text) override {}  // fleets call `SetInFleet` instead

    // ---- Orders ----

    // asks for a design to refit this ship; the server keeps only one design at a time
    void RefitHull(Text repairYardId);
    void UpgradeShip() const;  // uses one of the player's upgrade tokens, if there is one

    Event<const EquipedComponent&> OnNewComponentEquiped;
    Event<> OnOverweight;
    Event<Text> OnShipUpgraded;  // the ship's id before the upgrade

protected:
    virtual void OnComponentEquipped(const EquipedComponent& entry) { OnNewComponentEquiped.Raise(entry); }
private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseShipController>();
    static const LineTable<BaseShipController> LINES, EVENTS;
    static const PropertyTable<BaseShipController> PROPERTIES;
    bool HoldsComponents() const { return !mIsHull || IsEditPreview(); }
    void WriteDefaults();
    void EquipComponent(Text slotId, IComponentController& component);
    void ShowPicture() const;
    void ResponseOnInstancePropertyEquip(LineSubject, Text slotId, Text componentId);
    void ResponseOnUpgraded(LineSubject, Text oldId);
    void ResponseOnMass();
    void ResponseOnArmor(int health) {
        Node().SetItem("totalHealth", Node().GetValueOrElse("type.health", 0) + health);
    }
    void ResponseOnDps(int dps);
    void ResponseOnActiveHull(int isActive);
    void ShowDps() const;
    void ForgetRefitRequest();
    void OnRefitDenied(Text id, Text reason);

    std::string mRefitFactoryId;
    EquipmentList mEquipment;
    HULL_CATEGORIES mHullType = HULL_CATEGORIES::none;
    int mFleet = NO_FLEET;
    int mDps = 0;  // the ship's damage per second, without the small craft that it sends out
    bool mIsHull = false, mIsConstructing = false, mIsInFactory = false;
    OverweightWarningState mOverweightWarning;
    Countdown mRefitRequest{*this};  // runs until the design for the refit has opened, or has failed to open
};

}  // namespace qd
