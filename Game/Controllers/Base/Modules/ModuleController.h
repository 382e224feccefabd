#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Ships/EquipmentList.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/Mirrored.h"

namespace qd {

class ModuleStateManager;
class ProgressProcess;
class ProgressState;
class ProgressWithCostProcess;

// A building of the player's base. It handles lines from the server, and raises events for views and dialogs. Its
// activities, such as an upgrade, are in `ModuleStateManager`. Any event may dispose it. Main thread.
class ModuleController : public BaseGridPositionableController, public IModuleController, public IComponentController {
    using Text = std::string_view;
public:
    static constexpr Text TAG_REPAIR_YARD = "RepairYard", EMPTY_COMPONENT = "EmptyModuleComponent";
    static constexpr double TIME_TOKEN_USAGE_TIMEOUT = 30;  // seconds

    ModuleController();
    ~ModuleController() override;
    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    // ---- Properties ----

    bool IsPowered() const override { return mIsPowered; }
    bool IsMineFieldNode() const;
    bool IsEmitter() const;
    bool IsMaxLevel() const;  // the building has the highest level that the server has released
    float Health() const;     // 0 to 1
    virtual std::vector<ModuleController*> GetPreferredAdjacentPlacementTargets() const { return {}; }

    // ---- Activity ----

    Text GetCurrentStateTag() const;                   // "idle", "upgrade", ...; empty if the building was disposed
    std::vector<Text> GetAllActiveQueueNames() const;  // the tags of all its current activities
    ProgressWithCostProcess* CurrentProcess() const;
    Text ProgressFullContextStr() const;  // the path of the node with the timer that players see
    Text GetCurrentContextMenuState() const override;
    void OnPlacementComplete() override;
    // The tag of the activity whose timer players see. `SetActiveProcessTag` doesn't change the values "activeProcess"
    // and "product" in the data tree, so its callers have to do it.
    const std::string& ActiveProcessTag() const { return mActiveProcessTag; }
    void SetActiveProcessTag(Text tag);
    // true: timers run, but don't complete the work. A lesson that explains the timers needs this.
    void DisableProgressCompleteAndReset(bool disabled);
    void ResetStateManager();  // ends all activities without raising events, and starts "idle"
    float GetRefundRemainingTime() const { return mRefund.Remaining(); }

    // These functions handle the server's lines about the building's activities. Some subclasses get such lines in
    // another form. They read the lines themselves, and then call these functions.
    void ResponseOnInstanceActivity(Text tag, double duration, double completed, bool paused);
    void ResponseOnInstanceActivityHelp(Text tag, int helped, int time);
    void ResponseOnInstanceRefund(double duration, double completed);

    // ---- Called by its activities ----

    void StateChanged();
    void OnStartConstruction(ProgressState& state, Text queue);
    void OnStopConstruction(Text queue);
    virtual Ref<ProgressProcess> MakeProduction();  // the timer that fills the building's storage
    virtual void OnProductionChanged(bool /*isActive*/) {}
    void TriggerContextMenuStateChange() override;

    // ---- Orders ----

    void EditModule();
    virtual void RefitModule(bool instant);
    // Call this before an order that begins work. When the work has begun, a dialog offers to shorten it with time
    // tokens.
    void QueueTimeTokensUsagePopup();
    void ForgetTimeTokenUsage();

    // ---- Equipment ----

    const std::vector<EquipedComponent>& EquipedComponents() const override { return mEquipment.Entries(); }
    IComponentController* GetComponentInSlot(Text slotId) const override { return mEquipment.InSlot(slotId); }
    void CalculateRange(Text categories, Text types, float& rangeMin, float& rangeMax) override;
    std::map<std::string, int> CreateEquipmentTally() const { return mEquipment.CreateTally(); }
    virtual bool CanEquipItem(Text itemId) const;  // whether the player has this item, or can get one
    bool CanEquipSkin(const Context& skin) const;
    // Orders the server to put the item into the slot. Returns false if the player can't get the item.
    bool EquipToModule(Text moduleId, Text slotId, Text itemId);
    const ObjectController& AsObject() const override { return *this; }
    bool IsModule() const override { return true; }
    // Called when this building is put into a slot of another object.
    void OnEquippedTo(IComponentController& holder, Text slotId) override;
    void OnUnequippedFrom(IComponentController&, Text) override {}

    Event<const EquipedComponent&> OnEquip;
    Event<const EquipedComponent&, const EquipedComponent&> OnEquipmentChange;  // the old component, the new one
    Event<> OnUpgraded;
    Event<bool> OnIsPoweredChanged;
    Event<ModuleController&> OnRefundExpired;
    Event<Text> OnActivityBegun;  // an activity has just started, so views play its sound
    Event<Text> OnActivityStateChange;
    Event<Text, bool> OnActivityRemoved;  // true: the activity was completed
    Event<ModuleController&, Text> OnQueuedModuleChange;

protected:
    virtual void ResponseOnConstructionComplete(LineSubject, Text id);
    virtual void ResponseOnUpgradeComplete(LineSubject, Text oldType);
    virtual void ResponseOnInstanceActivityCancelled(LineSubject, Text tag);
    virtual void TriggerQueuedModuleChange();
    virtual void OnComponentEquipped(const EquipedComponent& entry) { OnEquip.Raise(entry); }
    virtual void OnComponentUnEquipped(IComponentController& /*component*/) {}
private:
    static constexpr Logger log = Log::GetLoggerForClass<ModuleController>();
    static const LineTable<ModuleController> LINES, EVENTS;
    void ResponseOnActivityLine(LineSubject, Text tag, double completed, double duration, bool paused) {
        ResponseOnInstanceActivity(tag, duration, completed, paused);
    }
    void ResponseOnInstanceActivityAccelerated(LineSubject, Text tag, int remaining);
    void ResponseOnHelpLine(LineSubject, Text tag, int helped, int time) {
        ResponseOnInstanceActivityHelp(tag, helped, time);
    }
    void ResponseOnRefundLine(LineSubject, double duration, double completed) {
        ResponseOnInstanceRefund(duration, completed);
    }
    void EquipComponent(Text slotId, IComponentController& component);
    void UpdateWeaponBoosters();
    void ResponseOnInstancePropertyEquip(LineSubject, Text slotId, Text componentId);
    void ResponseOnResearchComplete() { OnActivityStateChange.Raise("research"); }
    void ResponseOnPersistentComponents(LineSubject, std::optional<Text> ids);
    void OnRefundProcessExpired() { OnRefundExpired.Raise(*this); }
    void SpawnTimeTokensUsagePopup();
    void OnTimeTokenUsageTimeout();
    void OnMissingOffered(bool isBought);

    EquipmentList mEquipment;
    // The components that are reserved for the ship or building that is being built.
    std::vector<Ref<IComponentController>> mReservedComponents;
    Ref<ModuleStateManager> mStateManager;
    Countdown mRefund{*this, "refundTimer"};
    Mirrored<std::string> mStateTag{*this, "stateTag"};
    Mirrored<float> mRangeMax{*this, "rangeMax"};
    std::string mActiveProcessTag;
    bool mIsPowered = true, mQueueTimeTokenUsagePopup = false;
    Countdown mTimeTokenUsageTimeout{*this};
};

}  // namespace qd
