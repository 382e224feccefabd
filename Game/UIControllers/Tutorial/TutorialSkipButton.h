#pragma once
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// The button "Skip lesson". The server decides when the player can press it: always, never, or only after some seconds
// in which the script waits for the player. What a press does is up to the script.
class TutorialSkipButtonController : public DialogController {
    DESCRIBED(TutorialSkipButtonController, DialogController)
    FIELD(WeakRef<HitArea>, m_SkipButtonCollider);
    FIELD(WeakRef<AlphaTween>, m_SkipTweenAlpha);
    // The button's usual place. This place and those below are offsets for the button's `Anchor`.
    FIELD(Vector2, m_Place);
    FIELD(Vector2, m_PlaceOnMap);  // on a map, where the button is beside the mission
    // in the base, while the lesson has set the player a task
    FIELD(Vector2, m_PlaceInTask);
    FIELD(Vector2, m_PlaceInMapTask);
    FIELD(Vector2, m_PlaceInBattle);
    // while the lesson's text is hidden, or a large dialog is open during a task; this place is outside of the
    // screen, so that the button covers nothing
    FIELD(Vector2, m_PlaceInDialog);
    DESCRIBED_END
public:
    static constexpr int DISABLED = -1, ENABLED = 0;
    // Whether the screen is so narrow that the text of a task needs two lines.
    static bool IsNarrow(const SceneObject& object);
    static constexpr int LINE = 22;
    // call this when the script begins to wait for the player, and when it goes on
    void SetClientSuspended(bool isSuspended);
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
