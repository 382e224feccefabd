#pragma once
#include "Game/UIControllers/Common/PaperDoll/OutfitArea.h"
#include "Game/UIControllers/Tutorial/FollowEntityDialog.h"
#include "Platform/Scene/Animator.h"

namespace qd {

// A small animation in front of the game. The script that opens it also selects what it shows, by the names of the
// animation's states.
class AnimatedDialogController : public ScriptedDialogController {
    DESCRIBED(AnimatedDialogController, ScriptedDialogController)
    FIELD(WeakRef<Animator>, m_RootAnimator);
    METHOD(OnAnimatedDialogEnd);
    DESCRIBED_END
public:
    enum class AnimationEvent { OnAnimationComplete, OnAnimatorStateComplete };
    Animator* RootAnimator() const { return m_RootAnimator.Get(); }
    void OnAnimatedDialogEnd(int reason) { onAnimationEnd.Raise(static_cast<AnimationEvent>(reason)); }
    Event<AnimationEvent> onAnimationEnd;
};

// Functions that animations can call by name. They pause the animation for some time, or until the player has pressed a
// certain button.
class ScriptAnimationController : public ZelBehaviour {
    DESCRIBED(ScriptAnimationController, ZelBehaviour)
    FIELD(WeakRef<AnimatedDialogController>, AnimatedDialogOwner);
    METHOD(OnAnimationStateEnd);
    METHOD(OnAnimationStop);
    METHOD(PauseAnimation);
    METHOD(PlayAnimation);
    METHOD(OnAnimationPauseTime);
    METHOD(PauseForButtonClick);
    METHOD(WaitOnButtonClick);
    DESCRIBED_END
public:
    void OnAnimationStateEnd(int event);
    void OnAnimationStop() { SetSpeed(0); }
    void PauseAnimation() { SetSpeed(0); }
    void PlayAnimation() { SetSpeed(1); }
    void OnAnimationPauseTime(float seconds);
    void PauseForButtonClick() { SetSpeed(0); }
    void WaitOnButtonClick(std::string_view scriptId);
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void SetSpeed(float speed);
    void OnAnyClicked(SceneObject* button);
    std::vector<WeakRef<SceneObject>> mWaitingOnClick;
    double mPausedUntil = 0;
};

// A hand that shows how to drag a part into its slot. While the player drags the part, the hand is hidden, and the slot
// is highlighted instead.
class EditEquipmentAnimationController : public DialogController {
    DESCRIBED(EditEquipmentAnimationController, DialogController)
    FIELD(std::string, TemplateToLoadAtTargetWhenDragging);
    DESCRIBED_END
public:
    void Init(SceneObject& from, SceneObject& to);
protected:
    void OnZelDestroy() override;
private:
    void OnStartDrag(Item& item);
    void OnStopDrag(Item& item);
    void OnTargetTemplateLoad(SceneObject* loaded, SceneObject& to);
    WeakRef<FollowEntityDialog> mTargetTemplate;
    WeakRef<Item> mItem;
    bool mDragging = false;
};

}  // namespace qd
