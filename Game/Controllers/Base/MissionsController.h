#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Patience.h"

namespace qd {

class ModuleController;

// What the player is to do, and what it brings. Each mission is a container of its node,
// "instances.base.ID.MIS_CON_RES_03", with what the server says of it, its definition as "type" and its texts.
class MissionsController : public BaseObjectController {
    using Text = std::string_view;
public:
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    static bool IsMission(Text key) { return key.find("MIS_") != key.npos || key.find("SCRIPT_") != key.npos; }
    static bool IsMissionUnclaimed(const Context& mission);  // the player is still to do it
    static bool IsShown(const Context& mission);             // or to take what it brings
    static Text GiverOf(int characterIdx);                   // who of the story asks for it; empty: nobody
    // The definition's node for what the server has released: "missions.MIS_CON_RES_03.1".
    static std::string GetMissionContextString(const BaseController& base, Text missionId);
    Context* Mission(Text missionId) const { return CurrentContext() ? CurrentContext()->Exists(missionId) : nullptr; }
    const std::vector<std::string>& CompletedMissionIds() const { return mCompletedMissionIds; }

    void InformMissionChanged();  // missions or their times have changed
    void DescribeAnew();          // the server has released other versions of the definitions

    // ---- Where it leads ----

    ModuleController* FindShowModuleTargetController(Text missionId) const;  // null: to no building
    std::string DialogTarget(Text missionId) const;                          // a template; empty: to no dialog
    void UpdateTargets(Text missionId) const;  // "hasModuleTarget" and "hasDialogTarget" of its node

    // ---- Orders ----

    void TriggerMissionScript(Text missionId) const;
    void CancelMissionScript(Text missionId) const;
    enum class IfFull { WARN, COLLECT_ANYWAY };
    void CollectMission(Text missionId, IfFull ifFull = IfFull::WARN);  // a second tap does nothing
    void EndCollecting(Text missionId);                                 // the server has answered
    void MarkAsRead(Text missionId) const;

    Event<> OnMissionsChanged;
    Event<Text> OnRewardClaimed;  // the player has just got what this mission brings
private:
    static const LineTable<MissionsController> EVENTS;
    void ResponseOnMissionsCompleted(Tokens line);
    void DescribeMission(Text missionId);
    void WriteDefinition(Context& mission, Text missionId) const;
    void WriteAmber(Text missionId) const;
    void CountRewards() const;
    std::vector<std::string> mCompletedMissionIds;
    std::map<std::string, std::string> mStates;                     // the last that was told, by its key
    std::map<std::string, Ref<Patience>, std::less<>> mCollecting;  // by the mission
};

}  // namespace qd
