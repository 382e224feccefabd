#pragma once
#include "Game/UIControllers/Hud/HudFlyouts.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Script/ScriptTriggers.h"

namespace qd {

class MissionsController;
class MysteryBoxController;
enum class ViewType;

// The panel with a mission: a completed one, the one that the player has selected, or the first one. A tap on the panel
// shows where to do the mission, or collects its reward.
class MissionsHUDButton : public HudFlyoutButton, public IScriptMessageReciever {
    DESCRIBED(MissionsHUDButton, HudFlyoutButton)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Mission);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Panel);
    // has the path of the building that makes what the mission requires
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Work);
    DESCRIBED_END
public:
    void SaveState() const override;
    // Scripts open and close the panel with the messages "MissionsHudButtonOpen:true" and
    // "MissionsHudButtonOpen:false".
    bool OnScriptMessage(std::string_view message) override;
protected:
    void Go() override;
    void OnCreated() override;
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<MissionsHUDButton>();
    Ref<MissionsController> Missions();  // also subscribes to changes of the missions
    void ResponseOnViewType(ViewType view);
    void OpenFor(ViewType view);
    int ProgressOf(std::string_view missionId) const;
    void ResponseOnTutorialState();
    void ResponseOnChange() { mHasChanged = true; }
    void ResponseOnReward(std::string_view missionId);
    void LoadMissionList();
    void LookForOther();
    void SetDisplayedMission(MissionsController& missions, std::string_view key);
    void ShowWork();
    void ShowNeed();
    const MysteryBoxController* HelpfulBox();
    void ShowBoxes();
    WeakRef<MissionsController> mMissions;
    std::string mCurrentMission, mNeed;
    // the mission that was shown, and its progress, when the present view opened, or before the battle that led to it
    std::pair<std::string, int> mBefore;
    // `mHasCollected`: the player has collected a reward since the present view opened. `mHasBeenSet`: `OpenFor` has
    // already opened or closed the panel in this session. `mHasFought`: the last view was a battle.
    bool mHasChanged = true, mHasCollected = false, mHasBeenSet = false, mHasFought = false;
};

}  // namespace qd
