#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/LocalizedText.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

void UserFacingErrorMessage::OpenDoor() {
    doors::SystemMessages::Show.Set<&UserFacingErrorMessage::ShowMessage>(this);
    doors::SystemMessages::Remove.Set<&UserFacingErrorMessage::RemoveMessage>(this);
    doors::SystemMessages::RemoveAll.Set<&UserFacingErrorMessage::RemoveAllMessages>(this);
    doors::SystemMessages::IsActive.Set<&UserFacingErrorMessage::IsActive>(this);
    Button::OnAnyClicked.Add<&UserFacingErrorMessage::OnAnyPressed>(this);
}

bool UserFacingErrorMessage::ShowMessage(const SystemMessage& message) {
    if (!mDialog) return Open(message);
    log.Warn(
        "Dialog is already being shown to player with label: ", mShown.Text, ". The next one waits: ", message.Text);
    mWaiting.push_back(message);
    return false;
}

bool UserFacingErrorMessage::Open(const SystemMessage& message) {
    log.Info("Show Message: ", message.Text);
    const Ref<ZelObject> loaded = DataManager::Inst().LoadFromResourcesImmediately(
        "UIAssets/Prefabs/UI/Popups/UserFacingErrorMessage");
    const auto* found = dynamic_cast<const Template*>(loaded.Get());
    if (!found || InterfaceRoot::All().empty())
        return log.Remote("ERROR.UserFacingErrorMessage.ShowMessage", "UserFacingErrorMessage template not found"),
               false;
    SceneObject& root = InterfaceRoot::All().front()->Object();
    const int depth = NextDepth(root);
    mDialog = &AddChild(root, *found);
    AdjustDepth(*mDialog, depth);
    mShown = message;
    const auto show = [&](SceneObject& object, const std::string& key) {
        if (auto* text = object.GetInSubtree<LocalizedText>(Inactive::INCLUDE)) text->SetKey(key);
        else log.Error("UserFacingErrorMessage has no text for ", key);
    };
    show(*mDialog, message.Text);
    auto* button = mDialog->GetInSubtree<SimpleButton>(Inactive::INCLUDE);
    if (button) button->Object().SetActive(!message.Button.empty());
    if (button && !message.Button.empty()) show(button->Object(), message.Button);
    if (message.IsReported) log.RemoteGameError("Displayed Error Message to Player", message.Text);
    return true;
}

void UserFacingErrorMessage::RemoveMessage() {
    if (!mDialog) return;
    log.Info("UserFacingErrorMessage::RemoveMessage");
    MisclickGuard::NoteClosed();
    mDialog->SetActive(false);
    SafeDispose(mDialog);
    mShown = {};
    if (mWaiting.empty()) return;
    const SystemMessage next = std::move(mWaiting.front());
    mWaiting.pop_front();
    Open(next);
}

void UserFacingErrorMessage::RemoveAllMessages() {
    mWaiting.clear();
    RemoveMessage();
}

void UserFacingErrorMessage::OnAnyPressed(SceneObject* pressed) {
    if (mDialog && pressed && pressed->IsInSubtreeOf(*mDialog)) PressButton();
}

void UserFacingErrorMessage::PressButton() {  // the message stays until the function that is called here removes it
    if (const Ref<Call> call = mShown.OnButton) call->Process();
}

bool UserFacingErrorMessage::OnBackButtonPress() {
    if (!IsActive()) return false;
    if (mShown.BackKey == SystemMessage::Back::PRESSES_BUTTON && mShown.OnButton) PressButton();
    else if (MisclickGuard::HasJustClosed()) return true;
    else if (mShown.BackKey == SystemMessage::Back::QUITS) doors::Session::DelayedGameQuit();
    else doors::Session::SpawnQuitGamePopup();
    return true;
}

}  // namespace qd
