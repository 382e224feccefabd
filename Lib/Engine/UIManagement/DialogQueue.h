#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class Template;

// Called once for each request, before the dialog's first frame. The object is null if the dialog can't be opened.
using DialogLoadCall = CallWith<SceneObject*>;

// A dialog, from the request to open it until it is closed. Owns the `DialogController`.
class DialogPackage : public Disposable {
public:
    DialogPackage(
        std::string_view path, int subPriority, std::string_view tag, Ref<DialogLoadCall> onLoad, int depthModifier)
        : mPath(path), mTag(tag), mOnLoad(std::move(onLoad)), mSubPriority(subPriority), mDepthModifier(depthModifier) {
    }

    const std::string& Path() const { return mPath; }
    const std::string& Tag() const { return mTag; }
    int SubPriority() const { return mSubPriority; }
    DialogController* Dialog() const { return mDialogController.Get(); }  // null until the dialog has been loaded
    bool IsOpen() const { return mIsOpen; }  // whether the dialog is being loaded or has been loaded
    bool IsLoading() const { return mIsOpen && !mHasBeenLoaded; }
    bool HasBeenLoaded() const { return mHasBeenLoaded; }
    bool IsHidden() const;  // only true if `UIManager` has hidden the dialog
    bool IsVisible() const { return mIsOpen && !IsHidden(); }
    bool HasFocus() const { return mHasFocus; }
    void SetHasFocus(bool hasFocus);

    void OnOpenDialog() { mIsOpen = true; }
    void OnLoadDialog(DialogController& dialog);
    void HideDialog(bool hide);
    void AdjustDepth();
    void Dispose() override;

private:
    void Answer(SceneObject* dialog);
    void LoadFullscreenBackground();
    void OnBackgroundLoaded(Ref<Template> background);

    static constexpr Logger log = Log::GetLoggerForClass<DialogPackage>();
    std::string mPath, mTag;
    Ref<DialogLoadCall> mOnLoad;  // set to null after its call, since it keeps its target alive
    Ref<DialogController> mDialogController;
    int mSubPriority, mDepthModifier;
    bool mIsOpen = false;
    bool mHasBeenLoaded = false;
    bool mHidden = false;  // whether the dialog should be hidden; it may still be loading
    bool mHasFocus = false;
};

// The dialogs of one layer of the interface, sorted by priority. `UIManager` owns and controls this object. An event of
// a dialog may close other dialogs.
class DialogQueue : public ZelObject {
public:
    enum Settings {
        None = 0,
        HUDLayer = 2,  // opens immediately, behind the other dialogs; stays open when the view changes
        // dialogs that the player opens: each tag can only be open once, and the front dialog has the focus
        UserSpawnedDialogLayer = 4,
        // dialogs of a `UserSpawnedDialogLayer` don't get the focus when they open
        ClosesLowerPriorityUserSpawnedDialogs = 8,
        IsFullscreen = 16,         // the game is hidden while this layer contains a dialog
        IsDebugLayer = 32,         // opens immediately; not closed together with other dialogs
        IgnoreSubPriorities = 64,  // opens immediately; several dialogs of this layer can be visible together
        DialogsHideLowerPriorityDialogs = 128,
        CanBeDisabled = 256,                // other dialogs can hide this layer
        ImmuneToViewSwitchClosure = 512,    // stays open when the view changes, and doesn't hide the heads-up display
        IsModalDialogTutorialLayer = 1024,  // a part of the heads-up display in front of the dialogs
        IsHideableHUDLayer = 2048,          // hidden while a dialog is open
        HideLowerPriorityOnlyWithinSameQueue = 4096,  // only one dialog of this layer is shown at a time
    };
    static constexpr int SHOWN_AT_ONCE = HUDLayer | IsDebugLayer | IgnoreSubPriorities;
    enum class Next { EMPTY, CLOSED, OPEN };

    DialogQueue(int priority, SceneObject& layer, int settings)
        : mPriority(priority), mLayer(&layer), mSettings(settings) {}
    int Priority() const { return mPriority; }  // layers with lower numbers are more important
    SceneObject& Layer() const { return *mLayer; }
    int QueueSettings() const { return mSettings; }
    bool Has(int anyOf) const { return mSettings & anyOf; }

    size_t DialogCount() const { return mDialogPackages.size(); }
    bool IsEmpty() const { return mDialogPackages.empty(); }
    const std::vector<Ref<DialogPackage>>& Packages() const { return mDialogPackages; }
    void AddDialogPackage(Ref<DialogPackage> package);  // a new dialog comes before open ones of the same priority
    DialogPackage* GetNextDialogInQueue() const { return IsEmpty() ? nullptr : mDialogPackages[0].Get(); }
    DialogPackage* GetFirstOpenDialogInQueue() const;
    // The first visible dialog that the Back key can close. It needn't fill the screen.
    DialogPackage* GetCurrentOpenFullscreenPackage() const;
    DialogPackage* GetDialogPackageByTag(std::string_view tag) const;
    DialogPackage* Find(const DialogController& dialog) const;
    template <class T> T* GetOpenDialogOfType() const {
        for (const Ref<DialogPackage>& package : mDialogPackages)
            if (T* dialog = package->IsVisible() ? dynamic_cast<T*>(package->Dialog()) : nullptr) return dialog;
        return nullptr;
    }
    bool IsPackageHighestPriorityInQueue(int subPriority) const;

    bool ProcessInput(ACTION_TYPE action);
    bool Close(DialogPackage& package);  // false if the dialog isn't in this queue
    void CloseAllDialogs();              // ignores dialogs that are added meanwhile
    void HideOpenDialogs();
    void HideLowerPriorityDialogs();
    void UpdateSingleOpenDialogQueue();
    void UnhideAllDialogs();
    // Shows the dialogs that should be visible. `EMPTY`: there are none. `CLOSED`: the first one must still be opened.
    Next RestoreNextDialog();
    void BringFirstToFront();

private:
    bool Remove(DialogPackage& package);
    void Hide(DialogPackage& package);
    int mPriority;
    Ref<SceneObject> mLayer;
    int mSettings;
    std::vector<Ref<DialogPackage>> mDialogPackages;
};

}  // namespace qd
