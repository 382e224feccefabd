#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class ModuleController;

// The player's missions, with their tasks and rewards.
class MissionsController : public BaseObjectController {
    using Text = std::string_view;
public:
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    static bool IsMission(Text key) { return key.find("MIS_") != key.npos || key.find("SCRIPT_") != key.npos; }
    static bool IsMissionUnclaimed(const Context& mission);  // the player hasn't done the mission yet
    static bool IsShown(const Context& mission);  // the player hasn't done the mission yet, or hasn't taken its reward
    static Text GiverOf(int characterIdx);  // the character who gives the player this mission; empty: there is none
    // The path of the mission's definition, "missions.MIS_CON_RES_03.1". The last number is the version that the server
    // has released.
    static std::string GetMissionContextString(const BaseController& base, Text missionId);
    Context* Mission(Text missionId) const { return CurrentContext() ? CurrentContext()->Exists(missionId) : nullptr; }
    const std::vector<std::string>& CompletedMissionIds() const { return mCompletedMissionIds; }

    void InformMissionChanged();
    void DescribeAnew();

    // ---- Targets of missions ----

    // The building that the player needs for the mission; null: there is none.
    ModuleController* FindShowModuleTargetController(Text missionId) const;
    // The dialog that the mission leads to, as the id of the dialog's layout; empty: there is none.
    std::string DialogTarget(Text missionId) const;
    void UpdateTargets(Text missionId) const;  // writes whether the mission leads to a building or a dialog

    // ---- Orders ----

    void TriggerMissionScript(Text missionId) const;
    void CancelMissionScript(Text missionId) const;
    enum class IfFull { WARN, COLLECT_ANYWAY };
    // takes the reward; does nothing while an earlier call waits for the server
    void CollectMission(Text missionId, IfFull ifFull = IfFull::WARN);
    void EndCollecting(Text missionId);  // call it when the server has answered `CollectMission`
    void MarkAsRead(Text missionId) const;

    Event<> OnMissionsChanged;
    Event<Text> OnRewardReady;  // the player can take this mission's reward now
private:
    static const LineTable<MissionsController> EVENTS;
    void ResponseOnMissionsCompleted(Tokens line);
    void DescribeMission(Text missionId);
    void WriteDefinition(Context& mission, Text missionId) const;
    void WriteAmber(Text missionId) const;
    void CountRewards() const;
    std::vector<std::string> mCompletedMissionIds;
    // the state of each mission as the server has last sent it; the keys are such as "MIS_CON_RES_03.state"
    std::map<std::string, std::string> mStates;
    // the player's orders to take rewards, by the mission's id
    std::map<std::string, Ref<PendingOrder>, std::less<>> mCollecting;
};

}  // namespace qd
