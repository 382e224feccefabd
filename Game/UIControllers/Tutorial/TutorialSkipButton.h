#pragma once
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// "Skip lesson". The server says when it can be used: always, never, or once the script has waited for the player for
// so many seconds. The script decides what a tap does.
class TutorialSkipButtonController : public DialogController {
    DESCRIBED(TutorialSkipButtonController, DialogController)
    FIELD(WeakRef<HitArea>, m_SkipButtonCollider);
    FIELD(WeakRef<AlphaTween>, m_SkipTweenAlpha);
    FIELD(Vector2, m_Place);       // beside its anchor
    FIELD(Vector2, m_PlaceOnMap);  // beside the mission
    // The place during a task, where it covers no dialog's close button.
    FIELD(Vector2, m_PlaceInTask);
    FIELD(Vector2, m_PlaceInMapTask);  // the same on a map
    FIELD(Vector2, m_PlaceInBattle);
    FIELD(Vector2, m_PlaceInDialog);  // outside the screen, while a dialog is open
    DESCRIBED_END
public:
    static constexpr int DISABLED = -1, ENABLED = 0;
    // Whether the screen is so narrow that a task's words need another line between the notices and the mission.
    static bool IsNarrow(const SceneObject& object);
    static constexpr int LINE = 22;
    void SetClientSuspended(bool isSuspended);  // the script waits for the player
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
