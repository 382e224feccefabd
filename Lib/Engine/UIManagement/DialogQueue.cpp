#include "Lib/Engine/UIManagement/DialogQueue.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

// ---- DialogPackage ----

void DialogPackage::Answer(SceneObject* dialog) {
    if (Ref<DialogLoadCall> call = std::exchange(mOnLoad, nullptr)) call->Process(dialog);
}

// After each call in this function, the dialog may have been closed. `mDialogController` is null then.
void DialogPackage::OnLoadDialog(DialogController& dialog) {
    if (mHasBeenLoaded) return;
    mHasBeenLoaded = true;
    mDialogController = &dialog;
    if (dialog.IsFullscreen) UIManager::StopFollowingFleet();
    if (!mOnLoad || mOnLoad->IsCallbackTargetDisposed()) return dialog.Close();
    Answer(&dialog.Object());
    if (mDialogController && dialog.IsFullscreen) LoadFullscreenBackground();
    if (mDialogController) dialog.SetChildDepthMod(mDepthModifier);
    if (mDialogController && mHidden) dialog.UIManagerHide(true);
}

static constexpr std::string_view BACKGROUND_PATH = "UIAssets/GenericComponents/NonFullScreenBackGround.template";

void DialogPackage::LoadFullscreenBackground() {
    if (UIManager* manager = mDialogController->Manager())
        manager->LoadCachedCommonTemplate(
            BACKGROUND_PATH, CallWith<Ref<Template>>::Make<&DialogPackage::OnBackgroundLoaded>(this));
}

void DialogPackage::OnBackgroundLoaded(Ref<Template> background) {
    if (!mDialogController || !background) return;
    AddChild(mDialogController->Object(), *background).SetName("NonFullscreenBackground");
}

void DialogPackage::HideDialog(bool hide) {
    mHidden = hide;
    if (mDialogController && mDialogController->UIManagerHide(hide) && !hide) AdjustDepth();
}

bool DialogPackage::IsHidden() const {
    if (!mDialogController) return mHidden;
    return !mDialogController->Object().IsActiveInHierarchy() && mDialogController->HiddenByUIManager();
}

void DialogPackage::SetHasFocus(bool hasFocus) {
    if (!mIsOpen || mHasFocus == hasFocus) return;
    mHasFocus = hasFocus;
    if (!mDialogController) return;
    if (hasFocus) mDialogController->OnGainFocus();
    else mDialogController->OnLoseFocus();
}

void DialogPackage::AdjustDepth() {
    if (!mDialogController) return;
    SceneObject& object = mDialogController->Object();
    if (const int modifier = std::exchange(mDepthModifier, 0)) qd::AdjustDepth(object, modifier);
    mDialogController->OnDepthLayerChanged(NextDepth(object, Inactive::INCLUDE));
}

void DialogPackage::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    log.Info("Disposing dialog package: ", mTag);
    if (Ref<DialogController> dialog = std::exchange(mDialogController, nullptr)) {
        SceneObject& object = dialog->Object();
        FadeAway(object);
        object.SetActive(false);  // the dialog can't be pressed any more
        dialog->OnClosedByUIManager();
        object.Destroy();
    }
    Answer(nullptr);
}

// ---- DialogQueue ----

void DialogQueue::AddDialogPackage(Ref<DialogPackage> package) {
    const auto isBefore = [](const Ref<DialogPackage>& a, const Ref<DialogPackage>& b) {
        return std::pair(a->SubPriority(), a->IsOpen()) < std::pair(b->SubPriority(), b->IsOpen());
    };
    mDialogPackages.insert(std::ranges::upper_bound(mDialogPackages, package, isBefore), package);
}

DialogPackage* DialogQueue::GetFirstOpenDialogInQueue() const {
    const auto found = std::ranges::find_if(mDialogPackages, &DialogPackage::IsVisible, &Ref<DialogPackage>::operator*);
    return found == mDialogPackages.end() ? nullptr : found->Get();
}

DialogPackage* DialogQueue::GetCurrentOpenFullscreenPackage() const {
    for (const Ref<DialogPackage>& package : mDialogPackages)
        if (package->IsVisible() && package->Dialog() && package->Dialog()->IsDismissable) return package.Get();
    return nullptr;
}

DialogPackage* DialogQueue::GetDialogPackageByTag(std::string_view tag) const {
    for (const Ref<DialogPackage>& package : mDialogPackages)
        if (package->Tag() == tag) return package.Get();
    return nullptr;
}

DialogPackage* DialogQueue::Find(const DialogController& dialog) const {
    for (const Ref<DialogPackage>& package : mDialogPackages)
        if (package->Dialog() == &dialog) return package.Get();
    return nullptr;
}

bool DialogQueue::IsPackageHighestPriorityInQueue(int subPriority) const {
    return Has(IgnoreSubPriorities) || IsEmpty() || mDialogPackages[0]->SubPriority() >= subPriority;
}

// Events of a dialog may close other dialogs. Therefore loops that cause such events use a copy of the list, and skip
// dialogs that have been closed.

bool DialogQueue::ProcessInput(ACTION_TYPE action) {
    for (const Ref<DialogPackage>& package : std::vector(mDialogPackages))
        if (package->IsVisible() && package->Dialog() && package->Dialog()->ProcessInput(action)) return true;
    return false;
}

bool DialogQueue::Remove(DialogPackage& removed) {
    const auto found = std::ranges::find(mDialogPackages, &removed, &Ref<DialogPackage>::Get);
    if (found == mDialogPackages.end()) return false;
    const Ref<DialogPackage> package = *found;
    mDialogPackages.erase(found);
    if (Has(UserSpawnedDialogLayer)) package->SetHasFocus(false);
    package->Dispose();
    return true;
}

bool DialogQueue::Close(DialogPackage& package) {
    if (!Remove(package)) return false;
    UpdateSingleOpenDialogQueue();
    return true;
}

void DialogQueue::CloseAllDialogs() {
    for (const Ref<DialogPackage>& package : std::vector(mDialogPackages)) Remove(*package);
}

void DialogQueue::Hide(DialogPackage& package) {
    if (!package.IsOpen() || package.IsDisposed()) return;
    package.HideDialog(true);
    if (Has(UserSpawnedDialogLayer)) package.SetHasFocus(false);
}

void DialogQueue::HideOpenDialogs() {
    if (!Has(CanBeDisabled)) return;
    for (const Ref<DialogPackage>& package : std::vector(mDialogPackages)) Hide(*package);
}

void DialogQueue::HideLowerPriorityDialogs() {
    if (!Has(DialogsHideLowerPriorityDialogs | CanBeDisabled)) return;
    const std::vector packages(mDialogPackages);
    for (size_t i = 1; i < packages.size(); ++i)
        if (!packages[i]->Dialog() || !packages[i]->Dialog()->HiddenExternally()) Hide(*packages[i]);
}

void DialogQueue::UpdateSingleOpenDialogQueue() {
    if (!Has(HideLowerPriorityOnlyWithinSameQueue)) return;
    if (Ref<DialogPackage> first = GetNextDialogInQueue()) first->HideDialog(false);
    HideLowerPriorityDialogs();
}

void DialogQueue::UnhideAllDialogs() {
    if (Has(HideLowerPriorityOnlyWithinSameQueue)) return UpdateSingleOpenDialogQueue();
    for (const Ref<DialogPackage>& package : std::vector(mDialogPackages))
        if (!package->IsDisposed()) package->HideDialog(false);
}

DialogQueue::Next DialogQueue::RestoreNextDialog() {
    if (Has(HUDLayer | IgnoreSubPriorities)) return UnhideAllDialogs(), Next::OPEN;
    const Ref<DialogPackage> first = GetNextDialogInQueue();
    if (!first) return Next::EMPTY;
    if (!first->IsOpen()) return Next::CLOSED;
    if (first->IsHidden()) first->HideDialog(false);
    if (Has(UserSpawnedDialogLayer) && first->HasBeenLoaded()) first->SetHasFocus(true);
    return Next::OPEN;
}

void DialogQueue::BringFirstToFront() {
    if (DialogPackage* first = GetNextDialogInQueue()) first->AdjustDepth();
}

}  // namespace qd
