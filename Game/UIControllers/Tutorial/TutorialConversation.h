#pragma once
#include "Game/UIControllers/Tutorial/FollowEntityDialog.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Script/ScriptTriggers.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// What people of the story say, one at each side. The server's script writes it to "dialog.tut": "left" and "right"
// with "text" and "character". Once "enableBtn" is 1 the player is asked to tap, and any new press lets the script go
// on. Before, they may be asked for something else, so presses reach what lies behind. They also do in the first second
// of new words, as they weren't meant for those: the words hide, and come again once the player has stopped pressing.
class TutorialConversationDialogController : public ScriptedDialogController, public IScriptContinueTrigger {
    DESCRIBED(TutorialConversationDialogController, ScriptedDialogController)
    FIELD(WeakRef<MultiStateButton>, FullScreenToggleButton);
    FIELD(WeakRef<ContextBindDispatchComponent>, ContextEventDispatcher);         // follows "enableBtn"
    FIELD(WeakRef<ContextBindDispatchComponent>, ContextConversationDispatcher);  // follows the texts
    FIELD(WeakRef<SceneObject>, ClickToContinueText);
    FIELD(WeakRef<SceneObject>, m_LeftWords);  // above the other side's while both talk
    FIELD(WeakRef<HitArea>, m_Talk);           // takes the taps while somebody only talks
    FIELD(WeakRef<Sprite>, m_Task);            // the line that stays while the player does what it says
    FIELD(int, m_TaskTop) = 0;                 // from the screen's upper edge, outside of dialogs
    FIELD(int, m_TaskHeight) = 84;
    FIELD(std::string, m_SilentIn);                        // the task hides in dialogs whose tags begin so
    FIELD(float, DelayAfterEnableClickToContinue) = 0.5f;  // so that an earlier tap doesn't count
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
    struct Place {  // of the task, from the screen's edges
        int Left = 0, Right = 0, Top = 0, Height = 0;
        bool operator==(const Place&) const = default;
    } mUsual, mShown;
    void PlaceInTitle(Place& place) const;
    static bool IsNewPress();
    bool mTouchDown = false;  // one press counts once
    double mStartClickToContinue = -1;
    double mTalksSince = 0;
    double mBackSince = 0;
    bool mIsTalking = false, mIsNew = false;
    bool mIsAside = false, mWasAside = false;
    Vector2 mAbove;  // how far the left side's words have moved
    std::string mLeftTutorialConversation, mRightTutorialConversation;
};

}  // namespace qd
