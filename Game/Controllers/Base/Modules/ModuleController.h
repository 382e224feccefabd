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

// A building of the player's base. It reads the server's lines and tells views and dialogs of changes. Its activities,
// such as an upgrade, are in `ModuleStateManager`. Any event may dispose it. Main thread.
class ModuleController : public BaseGridPositionableController, public IModuleController, public IComponentController {
    using Text = std::string_view;
public:
    static constexpr Text TAG_REPAIR_YARD = "RepairYard", EMPTY_COMPONENT = "EmptyModuleComponent";
    static constexpr double TIME_TOKEN_USAGE_TIMEOUT = 30;  // seconds

    ModuleController();
    ~ModuleController() override;
    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override;       // "a,ID,upgrade,0,120,0"
    bool DispatchEvent(Tokens line) override;  // "v,ID,uc,OLDTYPE"
    void OnPropertySet(Text name, const Value& value) override;

    // ---- What it is ----

    bool IsPowered() const override { return mIsPowered; }
    bool IsMineFieldNode() const;
    bool IsEmitter() const;
    bool IsMaxLevel() const;  // also true if the server hasn't released the next level yet
    float Health() const;     // 0 to 1
    virtual std::vector<ModuleController*> GetPreferredAdjacentPlacementTargets() const { return {}; }

    // ---- What it does ----

    Text GetCurrentStateTag() const;                   // "idle", "upgrade", ...; empty once it is disposed
    std::vector<Text> GetAllActiveQueueNames() const;  // the tags of all its activities
    ProgressWithCostProcess* CurrentProcess() const;
    Text ProgressFullContextStr() const;  // the node of the current timer
    Text GetCurrentContextMenuState() const override;
    void OnPlacementComplete() override;
    // The activity whose timer is shown. Whoever sets it also has to set "activeProcess" and "product" of the node.
    const std::string& ActiveProcessTag() const { return mActiveProcessTag; }
    void SetActiveProcessTag(Text tag);
    void DisableProgressCompleteAndReset(bool disabled);  // while a lesson explains the timer
    void ResetStateManager();                             // ends all activities without events, and begins with "idle"
    float GetRefundRemainingTime() const { return mRefund.Remaining(); }

    // Called by subclasses whose activities come in lines of another form.
    void ResponseOnInstanceActivity(Text tag, double duration, double completed, bool paused);
    void ResponseOnInstanceActivityHelp(Text tag, int helped, int time);
    void ResponseOnInstanceRefund(double duration, double completed);

    // ---- Called by its activities ----

    void StateChanged();
    void OnStartConstruction(ProgressState& state, Text queue);
    void OnStopConstruction(Text queue);
    virtual Ref<ProgressProcess> MakeProduction();  // the timer that fills its stock
    virtual void OnProductionChanged(bool /*isActive*/) {}
    void TriggerContextMenuStateChange() override;

    // ---- Orders ----

    void EditModule();
    virtual void RefitModule(bool instant);
    // Offers time tokens once the server has started what the player is about to order. Not if the server refuses it,
    // or the player doesn't buy the resources that are missing for it.
    void QueueTimeTokensUsagePopup();
    void ForgetTimeTokenUsage();  // takes back the offer of time tokens

    // ---- Equipment ----

    const std::vector<EquipedComponent>& EquipedComponents() const override { return mEquipment.Entries(); }
    IComponentController* GetComponentInSlot(Text slotId) const override { return mEquipment.InSlot(slotId); }
    void CalculateRange(Text categories, Text types, float& rangeMin, float& rangeMax) override;
    // how many there are of each type
    std::map<std::string, int> CreateEquipmentTally() const { return mEquipment.CreateTally(); }
    virtual bool CanEquipItem(Text itemId) const;  // whether the player has such an item, or can get one
    bool CanEquipSkin(const Context& skin) const;
    bool EquipToModule(Text moduleId, Text slotId, Text itemId);  // an order; false when the item can't be had
    const ObjectController& AsObject() const override { return *this; }
    bool IsModule() const override { return true; }
    // Called when this module itself is put into a slot of another object.
    void OnEquippedTo(IComponentController& holder, Text slotId) override;
    void OnUnequippedFrom(IComponentController&, Text) override {}

    Event<const EquipedComponent&> OnEquip;
    Event<const EquipedComponent&, const EquipedComponent&> OnEquipmentChange;  // the old one, the new one
    Event<> OnUpgraded;
    Event<bool> OnIsPoweredChanged;
    Event<ModuleController&> OnRefundExpired;
    Event<Text> OnActivityBegun;          // the player has just started it, so its sound is played
    Event<Text> OnActivityStateChange;    // started, accelerated, cancelled
    Event<Text, bool> OnActivityRemoved;  // true: it was completed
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
    std::vector<Ref<IComponentController>> mReservedComponents;  // components that are promised to what is being built
    Ref<ModuleStateManager> mStateManager;
    Countdown mRefund{*this, "refundTimer"};
    Mirrored<std::string> mStateTag{*this, "stateTag"};
    Mirrored<float> mRangeMax{*this, "rangeMax"};  // the longest range of its weapons
    std::string mActiveProcessTag;
    bool mIsPowered = true, mQueueTimeTokenUsagePopup = false;
    Countdown mTimeTokenUsageTimeout{*this};
};

}  // namespace qd
