#pragma once
#include "Game/UIControllers/Hud/HudFlyouts.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Script/ScriptTriggers.h"

namespace qd {

class MissionsController;
class MysteryBoxController;
enum class ViewType;

// What the player is to do next: the one mission that they have chosen, that is complete, or that comes first. The
// panel leads to its place, and to its reward once it is done.
class MissionsHUDButton : public HudFlyoutButton, public IScriptMessageReciever {
    DESCRIBED(MissionsHUDButton, HudFlyoutButton)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Mission);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Panel);          // shown while there is a mission
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Work);  // leads to the building that makes what it asks for
    DESCRIBED_END
public:
    void SaveState() const override;
    // Lessons open and close the panel by "MissionsHudButtonOpen:true" and "…:false".
    bool OnScriptMessage(std::string_view message) override;
protected:
    void Go() override;
    void OnCreated() override;
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<MissionsHUDButton>();
    Ref<MissionsController> Missions();  // also subscribes to their changes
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
    // `mHasCollected`: the player has collected a reward since this view was opened.
    bool mHasChanged = true, mHasCollected = false;
};

}  // namespace qd
