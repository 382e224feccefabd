#pragma once
#include "Game/UIControllers/Tutorial/FollowEntityDialog.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Script/ScriptTriggers.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// The conversation of a lesson, with one character at each side. The server's script writes the texts to "dialog.tut":
// "left" and "right", each with "text" and "character". If "enableBtn" is 1, the player is asked to tap, and any new
// press continues the script. Otherwise the player may have to do something else, so presses reach the game behind. The
// same is true in the first second of a new text, when a press was meant for the game: the text is then hidden, and
// appears again when the player has stopped pressing.
class TutorialConversationDialogController : public ScriptedDialogController, public IScriptContinueTrigger {
    DESCRIBED(TutorialConversationDialogController, ScriptedDialogController)
    FIELD(WeakRef<MultiStateButton>, FullScreenToggleButton);
    FIELD(WeakRef<ContextBindDispatchComponent>, ContextEventDispatcher);         // listens to "enableBtn"
    FIELD(WeakRef<ContextBindDispatchComponent>, ContextConversationDispatcher);  // listens to the texts
    FIELD(WeakRef<SceneObject>, ClickToContinueText);
    FIELD(WeakRef<SceneObject>, m_LeftWords);  // moves above the text at the right while both characters talk
    FIELD(WeakRef<HitArea>, m_Talk);           // takes the taps while a character only talks
    FIELD(WeakRef<Sprite>, m_Task);            // shows the text in one line while the player does the task
    FIELD(int, m_TaskTop) = 0;                 // the distance from the top of the screen while no dialog is open
    FIELD(int, m_TaskHeight) = 84;
    FIELD(std::string, m_SilentIn);  // the task is hidden in dialogs whose tags begin with this text
    // seconds until a tap counts, so that an earlier one doesn't
    FIELD(float, DelayAfterEnableClickToContinue) = 0.5f;
    METHOD(OnFullScreenToggleClick);
    DESCRIBED_END
public:
    void OnFullScreenToggleClick();
    void BackButtonClose() override {}
protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    void OnEnableChanged(Context& context);
    void OnConversationChanged();
    void OnFullscreenStateChanged(bool isFullscreen);
    void ChooseSize() const;
    void PlaceTask();
    void FollowTalk();
    struct Place {  // the task's distances from the edges of the screen
        int Left = 0, Right = 0, Top = 0, Height = 0;
        bool operator==(const Place&) const = default;
    } mUsual, mShown;
    void PlaceInTitle(Place& place) const;
    static bool IsNewPress();
    bool mTouchDown = false;  // set until the press ends, so that it counts only once
    double mStartClickToContinue = -1;
    double mTalksSince = 0;
    double mBackSince = 0;
    bool mIsTalking = false, mIsNew = false;
    bool mIsAside = false, mWasAside = false;
    Vector2 mAbove;  // how far the left text has been moved
    std::string mLeftTutorialConversation, mRightTutorialConversation;
};

}  // namespace qd
