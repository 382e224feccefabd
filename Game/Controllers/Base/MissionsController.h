#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class ModuleController;

// The player's missions: what they ask for, and what they bring. Each is a container of this object's node,
// "instances.base.ID.MIS_CON_RES_03", with the server's values, its definition as "type" and its texts.
class MissionsController : public BaseObjectController {
    using Text = std::string_view;
public:
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    static bool IsMission(Text key) { return key.find("MIS_") != key.npos || key.find("SCRIPT_") != key.npos; }
    static bool IsMissionUnclaimed(const Context& mission);  // the player still has to do it
    static bool IsShown(const Context& mission);             // the player still has to do it, or to take its reward
    static Text GiverOf(int characterIdx);                   // the character who gives the mission; empty: nobody
    // The path of the definition in the version that the server has released: "missions.MIS_CON_RES_03.1".
    static std::string GetMissionContextString(const BaseController& base, Text missionId);
    Context* Mission(Text missionId) const { return CurrentContext() ? CurrentContext()->Exists(missionId) : nullptr; }
    const std::vector<std::string>& CompletedMissionIds() const { return mCompletedMissionIds; }

    void InformMissionChanged();  // call it when missions or their times have changed
    void DescribeAnew();          // call it when the server has released other versions of the definitions

    // ---- Where a mission leads the player ----

    // The building to which the mission leads the player; null: none.
    ModuleController* FindShowModuleTargetController(Text missionId) const;
    // the template of the dialog to which the mission leads; empty: none
    std::string DialogTarget(Text missionId) const;
    void UpdateTargets(Text missionId) const;  // writes "hasModuleTarget" and "hasDialogTarget" into the mission's node

    // ---- Orders ----

    void TriggerMissionScript(Text missionId) const;
    void CancelMissionScript(Text missionId) const;
    enum class IfFull { WARN, COLLECT_ANYWAY };
    void CollectMission(Text missionId, IfFull ifFull = IfFull::WARN);  // takes the reward; a second tap does nothing
    void EndCollecting(Text missionId);                                 // call it when the server has answered
    void MarkAsRead(Text missionId) const;

    Event<> OnMissionsChanged;
    Event<Text> OnRewardClaimed;  // the player has just got the reward of this mission
private:
    static const LineTable<MissionsController> EVENTS;
    void ResponseOnMissionsCompleted(Tokens line);
    void DescribeMission(Text missionId);
    void WriteDefinition(Context& mission, Text missionId) const;
    void WriteAmber(Text missionId) const;
    void CountRewards() const;
    std::vector<std::string> mCompletedMissionIds;
    std::map<std::string, std::string> mStates;                         // the last state of each mission
    std::map<std::string, Ref<PendingOrder>, std::less<>> mCollecting;  // by the mission's id
};

}  // namespace qd
