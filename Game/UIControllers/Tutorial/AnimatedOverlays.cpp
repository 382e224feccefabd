#include "Game/UIControllers/Tutorial/AnimatedOverlays.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Button.h"

namespace qd {

DESCRIBE(AnimatedDialogController)
DESCRIBE(ScriptAnimationController)
DESCRIBE(EditEquipmentAnimationController)

// ---- Functions that animations call ----

void ScriptAnimationController::OnCreated() {
    Button::OnAnyClicked.Add<&ScriptAnimationController::OnAnyClicked>(this);
}

void ScriptAnimationController::SetSpeed(float speed) {
    if (auto* animator = Object().Get<Animator>()) animator->SetSpeed(speed);
}

void ScriptAnimationController::OnAnimationStateEnd(int event) {
    if (AnimatedDialogOwner) AnimatedDialogOwner->OnAnimatedDialogEnd(event);
}

void ScriptAnimationController::OnAnimationPauseTime(float seconds) {
    SetSpeed(0);
    mPausedUntil = TimeManager::GetGameTimeSeconds() + seconds;
}

void ScriptAnimationController::OnFrame() {
    if (mPausedUntil > 0 && TimeManager::GetGameTimeSeconds() >= mPausedUntil) {
        mPausedUntil = 0;
        SetSpeed(1);
    }
}

void ScriptAnimationController::WaitOnButtonClick(std::string_view scriptId) {
    SceneObject* button = ScriptIDRegistry::Inst().GetObject(scriptId);
    if (!button) return;
    SetSpeed(0);
    mWaitingOnClick.emplace_back(button);
}

void ScriptAnimationController::OnAnyClicked(SceneObject* button) {
    if (std::ranges::any_of(mWaitingOnClick, [&](const auto& waiting) { return waiting && waiting.Get() == button; }))
        SetSpeed(1);
}

// ---- The hand that shows how to drag a part ----

void EditEquipmentAnimationController::Init(SceneObject& from, SceneObject& to) {
    mItem = from.GetInSubtree<Item>(Inactive::INCLUDE);
    Item::OnItemStartDrag.Add<&EditEquipmentAnimationController::OnStartDrag>(this);
    Item::OnItemStopDrag.Add<&EditEquipmentAnimationController::OnStopDrag>(this);
    if (!TemplateToLoadAtTargetWhenDragging.empty())
        UIManager::Inst().QueueDialog("EditEquipmentAnimationControllerTarget", TemplateToLoadAtTargetWhenDragging,
            DialogLoadCall::Make<&EditEquipmentAnimationController::OnTargetTemplateLoad>(this, Ref(&to)), 201, 0);
}

void EditEquipmentAnimationController::OnTargetTemplateLoad(SceneObject* loaded, SceneObject& to) {
    auto* follower = loaded ? loaded->Get<FollowEntityDialog>() : nullptr;
    DebugUtils::Assert(follower || !loaded, "The sign at the slot follows nothing");
    if (!follower) return;
    mTargetTemplate = follower;
    follower->SetSceneObjectTarget(&to);
    loaded->SetActive(mDragging);
}

void EditEquipmentAnimationController::OnStartDrag(Item& item) {
    if (!mItem || &item != mItem.Get()) return;
    mDragging = true;
    Object().SetActive(false);
    if (mTargetTemplate) mTargetTemplate->Object().SetActive(true);
}

void EditEquipmentAnimationController::OnStopDrag(Item&) {
    if (!std::exchange(mDragging, false)) return;
    Object().SetActive(true);
    if (mTargetTemplate) mTargetTemplate->Object().SetActive(false);
    for (Tween* tween : Object().GetAllInSubtree<Tween>(Inactive::INCLUDE)) {
        tween->ResetToBeginning();
        tween->PlayForward();
    }
}

void EditEquipmentAnimationController::OnZelDestroy() {
    DialogController::OnZelDestroy();
    if (mTargetTemplate) mTargetTemplate->Close();
}

}  // namespace qd
