#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Overweight.h"
#include "Game/Controllers/Base/Ships/EquipmentList.h"

namespace qd {

class BaseShipController;
class ModifiedPrice;

// One of the player's fleets. It has what the base server sends: the fleet's ships, state and place, and the price of
// its repair. Any event may dispose the fleet.
class BaseFleetController : public BaseObjectController, public IComponentController {
    using Text = std::string_view;
public:
    static constexpr int MAX_SHIPS = 6;
    static constexpr Text STATE_EMPTY = "empty", STATE_DEPLOYED = "deployed", STATE_DOCKING = "docking",
                          STATE_READY = "ready", STATE_DAMAGED = "damaged", STATE_REPAIRING = "repairing",
                          STATE_CUSTOM_COMBAT = "customcombat";

    BaseFleetController();
    ~BaseFleetController() override;
    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    // ---- Properties ----

    std::string GetState() const;  // empty until the server has sent the state
    bool IsDocked() const { return GetState() != STATE_DEPLOYED; }
    bool IsEmpty() const { return GetState() == STATE_EMPTY; }
    bool IsReparing() const { return GetState() == STATE_REPAIRING; }
    bool IsInCustomCombat() const { return GetState() == STATE_CUSTOM_COMBAT; }
    bool CanLaunch() const { return CurrentContext() && Node().GetValueOrElse("launch", -1) == 1; }
    // Whether the fleet is too heavy for the repair yard. Also true until the server has sent the fleet's mass and the
    // yard's limit.
    bool IsOverweight() const;
    static bool CanHold(int ships, float mass);  // whether a fleet may have this number of ships with this total mass
    int Level() const { return mLevel; }
    // The name that players see. The server sends "_" in place of blanks. New fleets have names such as "Fleet2", which
    // are translated.
    static std::string ProcessFleetName(Text name);
    int MetaId() const { return mMetaId; }  // the map where the fleet is; 0: it isn't on a map
    void SetMetaId(int mapId);
    const std::string& MetaInstanceId() const { return mMetaInstanceId; }  // the fleet's id on that map
    void SetMetaInstanceId(std::string id);

    std::map<int, Ref<BaseShipController>> GetFleetShips() const;  // by slot; empty slots have a placeholder
    int64_t CalculateFleetXP() const;

    // ---- Orders to the repair yard ----

    void AddShipToFleet(Text repairYardId, int slotIndex, Text shipId) const;
    void RemoveShipFromFleet(Text repairYardId, int slotIndex, Text emptyHullId) const {
        AddShipToFleet(repairYardId, slotIndex, emptyHullId);
    }
    void RepairFleet(Text repairYardId, bool isInstant) const;
    void RepairMetaFleet(Text repairYardId) const;  // repairs the fleet although it is on a map, away from the base
    void RecallFleet() const;

    const ObjectController& AsObject() const override { return *this; }
    void OnEquippedTo(IComponentController&, Text) override {}
    void OnUnequippedFrom(IComponentController&, Text) override {}

    Event<> OnStatsUpdate, OnOverweight;
    Event<const EquipedComponent&> OnEquip;
    Event<const EquipedComponent&, const EquipedComponent&> OnEquipmentChange;
    Event<int> OnMetaId;

private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseFleetController>();
    static const LineTable<BaseFleetController> LINES, EVENTS;
    static const PropertyTable<BaseFleetController> PROPERTIES;
    void ResponseOnInstancePropertyEquip(LineSubject, Text slotId, Text shipId);
    void ResponseOnRemoteRepairComplete();
    void EquipComponent(Text slotId, IComponentController& component);
    void ResponseOnLevel(int level) { mLevel = level; }
    void ResponseOnCommander(int commanderId);
    void ResponseOnFlagshipType(const std::string& type);
    void ResponseOnFlagshipComponent(const std::string& type);
    void ResponseOnMap(int mapId);
    void ResponseOnMass();
    void ResponseOnState();
    void ResponseOnMetaRepair();
    void HandleOnModifiersUpdated(Text category, Text subCategory, Text currency);
    void UpdateMetaRepairCost(float discount) const;

    EquipmentList mEquipment;
    Ref<ModifiedPrice> mRepairPrice;
    int mLevel = 0, mMetaId = 0;
    std::string mMetaInstanceId;
    OverweightWarningState mOverweightWarning;
};

}  // namespace qd
