#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class Template;

// Called once for each request: with the dialog's object, before its first frame, or with null when there will be no
// dialog.
using DialogLoadCall = CallWith<SceneObject*>;

// One requested dialog, from the request until it is closed. Owns the `DialogController`.
class DialogPackage : public Disposable {
public:
    DialogPackage(
        std::string_view path, int subPriority, std::string_view tag, Ref<DialogLoadCall> onLoad, int depthModifier)
        : mPath(path), mTag(tag), mOnLoad(std::move(onLoad)), mSubPriority(subPriority), mDepthModifier(depthModifier) {
    }

    const std::string& Path() const { return mPath; }
    const std::string& Tag() const { return mTag; }
    int SubPriority() const { return mSubPriority; }
    DialogController* Dialog() const { return mDialogController.Get(); }  // null until the dialog has loaded
    bool IsOpen() const { return mIsOpen; }                               // whether its template has been requested
    bool IsLoading() const { return mIsOpen && !mHasBeenLoaded; }
    bool HasBeenLoaded() const { return mHasBeenLoaded; }
    bool IsHidden() const;  // whether the manager has hidden the dialog; if game code has hidden it, this is false
    bool IsVisible() const { return mIsOpen && !IsHidden(); }
    bool HasFocus() const { return mHasFocus; }
    void SetHasFocus(bool hasFocus);

    void OnOpenDialog() { mIsOpen = true; }
    void OnLoadDialog(DialogController& dialog);
    void HideDialog(bool hide);
    void AdjustDepth();  // moves the dialog's widgets to the depths of its layer; only the first call has an effect
    void Dispose() override;

private:
    void Answer(SceneObject* dialog);
    void LoadFullscreenBackground();
    void OnBackgroundLoaded(Ref<Template> background);

    static constexpr Logger log = Log::GetLoggerForClass<DialogPackage>();
    std::string mPath, mTag;
    Ref<DialogLoadCall> mOnLoad;  // released after its call, since it keeps its target alive
    Ref<DialogController> mDialogController;
    int mSubPriority, mDepthModifier;
    bool mIsOpen = false;
    bool mHasBeenLoaded = false;
    bool mHidden = false;  // whether the manager wants to hide the dialog, which may still be loading
    bool mHasFocus = false;
};

// The dialogs of one layer of the interface, the most urgent one first. The `UIManager` owns and controls it. Events of
// a dialog may do anything, even close other dialogs.
class DialogQueue : public ZelObject {
public:
    enum Settings {
        None = 0,
        HUDLayer = 2,                // shown at once, behind the dialogs; stays open when the view changes
        UserSpawnedDialogLayer = 4,  // a tag can't be queued twice; dialogs of this layer get the focus
        ClosesLowerPriorityUserSpawnedDialogs = 8,  // dialogs of this layer don't get the focus
        IsFullscreen = 16,                          // the game is hidden while this layer has any dialog
        IsDebugLayer = 32,                          // shown at once, and not closed together with others
        IgnoreSubPriorities = 64,                   // shown at once, side by side
        DialogsHideLowerPriorityDialogs = 128,
        CanBeDisabled = 256,                          // may be hidden by others
        ImmuneToViewSwitchClosure = 512,              // stays open when the view changes, and doesn't hide the HUD
        IsModalDialogTutorialLayer = 1024,            // a part of the HUD that is visible in front of dialogs
        IsHideableHUDLayer = 2048,                    // hidden while a dialog is open
        HideLowerPriorityOnlyWithinSameQueue = 4096,  // shows only one dialog at a time
    };
    static constexpr int SHOWN_AT_ONCE = HUDLayer | IsDebugLayer | IgnoreSubPriorities;
    enum class Next { EMPTY, CLOSED, OPEN };

    DialogQueue(int priority, SceneObject& layer, int settings)
        : mPriority(priority), mLayer(&layer), mSettings(settings) {}
    int Priority() const { return mPriority; }  // the smallest is the most urgent
    SceneObject& Layer() const { return *mLayer; }
    int QueueSettings() const { return mSettings; }
    bool Has(int anyOf) const { return mSettings & anyOf; }

    size_t DialogCount() const { return mDialogPackages.size(); }
    bool IsEmpty() const { return mDialogPackages.empty(); }
    const std::vector<Ref<DialogPackage>>& Packages() const { return mDialogPackages; }
    void AddDialogPackage(Ref<DialogPackage> package);  // the new dialog comes before open ones of the same priority
    DialogPackage* GetNextDialogInQueue() const { return IsEmpty() ? nullptr : mDialogPackages[0].Get(); }
    DialogPackage* GetFirstOpenDialogInQueue() const;        // the first one that the player sees
    DialogPackage* GetCurrentOpenFullscreenPackage() const;  // the first visible one that the Back key may close
    DialogPackage* GetDialogPackageByTag(std::string_view tag) const;
    DialogPackage* Find(const DialogController& dialog) const;
    template <class T> T* GetOpenDialogOfType() const {
        for (const Ref<DialogPackage>& package : mDialogPackages)
            if (T* dialog = package->IsVisible() ? dynamic_cast<T*>(package->Dialog()) : nullptr) return dialog;
        return nullptr;
    }
    bool IsPackageHighestPriorityInQueue(int subPriority) const;

    bool ProcessInput(ACTION_TYPE action);
    bool Close(DialogPackage& package);  // false when the queue doesn't have the dialog
    void CloseAllDialogs();              // closes only dialogs that the queue has at the time of the call
    void HideOpenDialogs();
    void HideLowerPriorityDialogs();
    void UpdateSingleOpenDialogQueue();
    void UnhideAllDialogs();
    Next RestoreNextDialog();  // shows what should be seen; returns the state of the first dialog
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
