#pragma once
#include "Game/UIControllers/Hud/HudFlyouts.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Script/ScriptTriggers.h"

namespace qd {

class MissionsController;
class MysteryBoxController;
enum class ViewType;

// The panel with the player's current mission: the one that they have selected, one that is complete, or the first one.
// A tap on the panel leads to the place of the mission, or collects its reward.
class MissionsHUDButton : public HudFlyoutButton, public IScriptMessageReciever {
    DESCRIBED(MissionsHUDButton, HudFlyoutButton)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Mission);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Panel);          // shown while there is a mission
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Work);  // the building that makes what the mission asks for
    DESCRIBED_END
public:
    void SaveState() const override;
    // Scripts open and close the panel by the messages "MissionsHudButtonOpen:true" and "MissionsHudButtonOpen:false".
    bool OnScriptMessage(std::string_view message) override;
protected:
    void Go() override;
    void OnCreated() override;
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<MissionsHUDButton>();
    Ref<MissionsController> Missions();  // also listens to changes of the missions
    void ResponseOnViewType(ViewType view);
    void OpenFor(ViewType view);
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
    // `mHasCollected`: the player has collected a reward since the present view was opened.
    // `mHasBeenSet`: the panel was opened or left closed for a view.
    bool mHasChanged = true, mHasCollected = false, mHasBeenSet = false;
};

}  // namespace qd
