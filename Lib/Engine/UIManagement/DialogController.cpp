#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

DESCRIBE(DialogController)

void DialogController::OnCreated() {
    if (!IsFullscreen || !FullScreenStretch) return;
    FullScreenStretch->SetEnabled(false);
    if (auto* widget = FullScreenStretch->Object().Get<Widget>())
        widget->SetSize(UIManager::DIALOG_WIDTH, UIManager::DIALOG_HEIGHT);
}

void DialogController::Close() {
    mIsDisposed = true;
    if (Ref<UIManager> manager = mUIManager.Hold()) manager->CloseDialog(*this);
    OnClosedByUIManager();
}

bool DialogController::AcceptByKey() {
    if (ClosesByReturnKey) Close();
    return ClosesByReturnKey;
}

void DialogController::CloseAll() {
    if (Ref<UIManager> manager = mUIManager.Hold()) manager->CloseAll(UIManager::IncludingHUD::NO);
    else mIsDisposed = true;
}

void DialogController::SetUIManager(UIManager& manager) {
    mUIManager = &manager;
    mHiddenByUIManager = false;
}

void DialogController::OnClosedByUIManager() {
    if (!std::exchange(mUIManager, nullptr)) return;
    mIsDisposed = true;
    OnDialogClosed.Raise();
}

void DialogController::OnZelDestroy() {
    DisposeRootZelBehaviour::OnZelDestroy();
    Close();  // needed if the object was destroyed without a call of `Close`
}

void DialogController::Show() {
    Object().SetActive(true);
    mHiddenByUIManager = mHiddenExternally = false;
    OnShow();
}

void DialogController::Hide() {
    Object().SetActive(false);
    mHiddenByUIManager = false;
    mHiddenExternally = true;
}

bool DialogController::UIManagerHide(bool hide) {
    if (hide ? !Object().IsActiveInHierarchy() : !mHiddenByUIManager) return false;
    if (hide) {
        Object().SetActive(false);
        mHiddenByUIManager = true;
    } else {
        mHiddenByUIManager = false;
        Show();
    }
    return true;
}

void DialogController::SetChildDepthMod(int depth) {
    mLayerDepth = depth;
    OnChildDepthLayerChanged();
}

}  // namespace qd
