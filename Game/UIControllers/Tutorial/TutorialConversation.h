#pragma once
#include "Game/UIControllers/Tutorial/FollowEntityDialog.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Script/ScriptTriggers.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// The conversation of a lesson, with a character at each side. The server's script writes the texts to "dialog.tut",
// where "left" and "right" each have a "text" and a "character". If "enableBtn" is 1, any new press continues the
// script. Otherwise the player may have to do something in the game, so the text blocks presses only while a
// character talks without giving a task.
class TutorialConversationDialogController : public ScriptedDialogController, public IScriptContinueTrigger {
    DESCRIBED(TutorialConversationDialogController, ScriptedDialogController)
    FIELD(WeakRef<MultiStateButton>, FullScreenToggleButton);
    FIELD(WeakRef<ContextBindDispatchComponent>, ContextEventDispatcher);  // raises an event when "enableBtn" changes
    // raises an event when one of the texts changes
    FIELD(WeakRef<ContextBindDispatchComponent>, ContextConversationDispatcher);
    FIELD(WeakRef<SceneObject>, ClickToContinueText);
    // while both characters speak, this text moves above the text at the right
    FIELD(WeakRef<SceneObject>, m_LeftWords);
    FIELD(WeakRef<HitArea>, m_Talk);  // takes the player's taps while a character only talks
    FIELD(WeakRef<Sprite>, m_Task);   // shows the text in one line while the player does what it says
    FIELD(int, m_TaskTop) = 0;        // the task's distance from the top of the screen if no dialog is open
    FIELD(int, m_TaskHeight) = 84;
    FIELD(std::string, m_SilentIn);  // the task is hidden in dialogs whose tags begin with this text
    // A tap within this time after a change of "enableBtn" is ignored, since it was meant for something else. In
    // seconds.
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
    void UpdateTalk();
    struct Place {  // the distances between the task and the edges of the screen
        int Left = 0, Right = 0, Top = 0, Height = 0;
        bool operator==(const Place&) const = default;
    } mUsual, mShown;
    void PlaceInTitle(Place& place) const;
    static bool IsNewPress();
    bool mTouchDown = false;  // whether the present press has already been handled
    double mStartClickToContinue = -1;
    double mTalksSince = 0;
    double mBackSince = 0;
    bool mIsTalking = false, mIsNew = false;
    bool mIsHidden = false, mWasHidden = false;
    Vector2 mAbove;  // how far the left text has moved to make room for the other one
    std::string mLeftTutorialConversation, mRightTutorialConversation;
};

}  // namespace qd
