#pragma once
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// The button "Skip lesson". The server sends when it is enabled: always, never, or after the script has waited for the
// player for so many seconds. The script decides what a tap does.
class TutorialSkipButtonController : public DialogController {
    DESCRIBED(TutorialSkipButtonController, DialogController)
    FIELD(WeakRef<HitArea>, m_SkipButtonCollider);
    FIELD(WeakRef<AlphaTween>, m_SkipTweenAlpha);
    FIELD(Vector2, m_Place);       // the usual place, relative to the anchor
    FIELD(Vector2, m_PlaceOnMap);  // the place on a map, beside the mission
    // The place while there is a task. It doesn't cover the close button of a dialog.
    FIELD(Vector2, m_PlaceInTask);
    FIELD(Vector2, m_PlaceInMapTask);  // the place on a map while there is a task
    FIELD(Vector2, m_PlaceInBattle);
    FIELD(Vector2, m_PlaceInDialog);  // the place while a dialog is open; it is outside of the screen
    DESCRIBED_END
public:
    static constexpr int DISABLED = -1, ENABLED = 0;
    // Whether the screen is so narrow that the text of a task needs two lines between the notices and the mission.
    static bool IsNarrow(const SceneObject& object);
    static constexpr int LINE = 22;
    void SetClientSuspended(bool isSuspended);  // called when the script begins or stops waiting for the player
    void SetSkipButtonEnabled(bool isEnabled);
    void BackButtonClose() override {}
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void Place();
    void OnSkipButtonStateReceived(int state);
    int mCurrentSkipState = ENABLED;
    bool mSkipButtonCooldown = false, mSuspendedOnClient = false, mIsEnabled = true;
    double mClientSuspendTime = 0;
    Vector2 mShownAt{};
};

}  // namespace qd
