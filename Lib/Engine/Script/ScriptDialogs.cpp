/*
 * Opens dialogs for a script, makes the script wait for each load, and hides the dialogs while it
 * is paused. A request goes from `Load` through the dialog queue to `OnLoaded`, which ends the
 * wait and passes the dialog to `Record`. There it gets its entry in the map of names, and is
 * hidden at once if the script is already paused. Closed dialogs leave the map through an event,
 * so entries are taken out before code here closes dialogs in bulk or replaces one.
 */
#include "Lib/Engine/Script/ScriptDialogs.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// Lets a script wait until a dialog is loaded, without a time limit, since the dialog may be in a queue for long.
class DialogLoadWait : public ScriptWait {
    bool CanTimeOut() const override { return false; }
};

ScriptDialogs::ScriptDialogs(ScriptInstance& owner) : mOwner(&owner) {}

void ScriptDialogs::Load(Request request, Double ifDouble) {
    constexpr int SUB_PRIORITY = 10;
    if (ifDouble == Double::REFUSED && HasDialog(request.Name))
        return log.Error(mOwner.Get(), "Dialog '", request.Name, "' has already been created for this instance");
    if (request.Path.find("..") != std::string::npos)
        return log.Error(mOwner.Get(), "A script names a template outside of the content: ", request.Path);
    // Both refusals return before this line, so a refused request leaves no wait behind.
    const Ref<ScriptWait> wait = New<DialogLoadWait>();
    mOwner->WaitFor(wait);
    UIManager::Inst().QueueDialog(request.Name, request.Path,
        DialogLoadCall::Make<&ScriptDialogs::OnLoaded>(
            nullptr, this, request.Name, request.Context, request.OnLoad, wait),
        request.Layer, SUB_PRIORITY);
}

// Closes the dialog if the script has ended meanwhile, since nothing else would.
void ScriptDialogs::OnLoaded(SceneObject* object, ScriptDialogs& asker, std::string_view name, std::string_view context,
    DialogLoadCall* onLoad, ScriptWait& wait) {
    // Comes before every return, since this wait has no time limit and a failed load would
    // otherwise hold the script.
    wait.Finish();
    if (!object) return log.Error(asker.mOwner.Get(), "The dialog can't be had: ", name);
    if (asker.IsDisposed()) return object->Get<DialogController>()->Close();
    // The path is set before `Record`, which calls `InitScriptDialog`, so the dialog has its data
    // path by then.
    if (!context.empty()) object->GetOrAdd<ContextPathComponent>().SetPath(context);
    asker.Record(name, *object->Get<DialogController>());
    if (onLoad) onLoad->Process(object);
}

void ScriptDialogs::Record(std::string_view name, DialogController& dialog) {
    dialog.DialogScriptName = name;
    if (const auto old = mScriptDialogs.find(name); old != mScriptDialogs.end()) {
        log.Warn(mOwner.Get(), "Removing old dialog using name: ", name);
        // Keeps the old dialog alive through `Close` once its entry is gone. The entry goes first
        // because `ForgetClosed` erases from the same map.
        const Ref<DialogController> replaced = old->second;
        mScriptDialogs.erase(old);
        replaced->Close();
    }
    mScriptDialogs.emplace(name, &dialog);
    dialog.OnDialogClosed.Add<&ScriptDialogs::ForgetClosed>(this);
    dialog.InitScriptDialog();
    UpdatePausedDialogState(&dialog);
}

void ScriptDialogs::ForgetClosed() {
    // The event doesn't tell which dialog closed, so the whole map is swept.
    std::erase_if(mScriptDialogs, [](const auto& entry) { return !entry.second || entry.second->IsDisposed(); });
}

DialogController* ScriptDialogs::GetDialog(std::string_view name) const {
    if (const auto own = mScriptDialogs.find(name); own != mScriptDialogs.end()) return own->second.Get();
    // An object with this name ends the search even if it has no dialog; the tag isn't tried then.
    if (const SceneObject* object = ScriptIDRegistry::Inst().GetObject(name)) return object->Get<DialogController>();
    const DialogPackage* package = UIManager::Inst().GetDialogPackageWithTag(name);
    return package ? package->Dialog() : nullptr;
}

void ScriptDialogs::CloseDialog(std::string_view name) {
    if (const Ref<DialogController> dialog = GetDialog(name)) dialog->Close();
}

// ---- Pauses ----

void ScriptDialogs::OnPauseStateChanged(bool isPaused) {
    if (isPaused) {
        for (const auto& [name, dialog] : mScriptDialogs) UpdatePausedDialogState(dialog.Get());
        return;
    }
    for (const HiddenDialog& hidden : std::exchange(mHiddenDialogs, {}))
        if (hidden.Dialog && !hidden.Dialog->IsDisposed() && hidden.PreviousParent)
            hidden.Dialog->Object().SetParent(hidden.PreviousParent.Get(), Keep::LOCAL_PLACE);
}

void ScriptDialogs::UpdatePausedDialogState(DialogController* dialog) {
    const auto isIt = [&](const HiddenDialog& hidden) { return hidden.Dialog.Get() == dialog; };
    // Hiding a dialog twice would record the hidden root as its previous parent, and the end of
    // the pause would then put it back there.
    if (!dialog || !mOwner->IsPaused() || std::ranges::any_of(mHiddenDialogs, isIt)) return;
    if (!mHiddenSceneObjectRoot) {
        mHiddenSceneObjectRoot = New<SceneObject>("HiddenDialogsScriptID: " + mOwner->Id(), UIManager::Inst().UIRoot());
        mHiddenSceneObjectRoot->SetActive(false);
    }
    mHiddenDialogs.push_back({dialog, dialog->Object().Parent()});
    dialog->Object().SetParent(mHiddenSceneObjectRoot.Get(), Keep::LOCAL_PLACE);
}

void ScriptDialogs::Dispose() {
    // Comes first so that a dialog which finishes loading later finds this object disposed, and
    // `OnLoaded` closes it.
    Disposable::Dispose();
    mHiddenDialogs.clear();
    for (const auto& [name, dialog] : std::exchange(mScriptDialogs, {}))
        if (dialog && !dialog->IsDisposed()) dialog->Close();
    SafeDispose(mHiddenSceneObjectRoot);
}

}  // namespace qd
