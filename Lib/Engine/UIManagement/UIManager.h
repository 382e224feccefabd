#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/UIManagement/DialogQueue.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Lib/Engine/UIManagement/ToastQueue.h"
#include "Platform/Templates/Template.h"
#include <set>

namespace qd {

// Opens and closes all dialogs, popups, toasts and parts of the heads-up display. Each layer has a queue of dialogs.
// The first queue that isn't empty shows its dialogs, while those behind it wait or are hidden. Events of dialogs may
// call any function of this class. Main thread.
class UIManager : public Singleton<UIManager> {
public:
    UIManager();
    ~UIManager() override;
    static constexpr int DIALOG_WIDTH = 1024, DIALOG_HEIGHT = 768;  // the size of a dialog that covers the screen
    static constexpr std::string_view OPEN_DIALOG_PATH = "dialog.currentOpenDialog";
    static constexpr int REGISTERED_QUEUE = -1;
    enum class IncludingHUD { NO, YES };

    void AddQueue(Ref<DialogQueue> queue);
    void Init(Ref<SceneObject> uiRoot, Ref<DialogRegistration> registration) {
        mUIRoot = std::move(uiRoot);
        mDialogRegistration = std::move(registration);
    }
    void OnGameReady();  // opens the dialogs that were requested before
    bool IsInitialised() const { return mIsGameReady; }
    SceneObject* UIRoot() const { return mUIRoot.Get(); }
    void EnableUI() {
        if (mUIRoot) mUIRoot->SetActive(true);
    }
    void DisableUI() {
        if (mUIRoot) mUIRoot->SetActive(false);
    }
    void OnDisconnect();

    // ---- Opening dialogs; the result is false if the request is refused ----

    bool QueueDialog(Ref<DialogInitProperties> record, int preferredQueue = REGISTERED_QUEUE);
    // For dialogs without init data: parts of the heads-up display, and dialogs that servers request by name.
    bool QueueDialog(
        std::string_view tag, std::string_view path, Ref<DialogLoadCall> onLoad, int priorityQueue, int subPriority);
    bool ServerSpamProtectionOn = false;  // while this is set, the player can't open dialogs

    // ---- Closing ----

    void CloseDialog(DialogController& dialog);
    void CloseDialogWithTag(std::string_view tag);  // also works if the dialog hasn't been opened yet
    template <class Record> void CloseDialogWithInitData() {
        if (DialogPropertyLoader* loader = mDialogRegistration ? mDialogRegistration->GetLoader<Record>() : nullptr)
            CloseDialogWithTag(loader->Tag);
    }
    void CloseAll(IncludingHUD including);  // except for tools for developers
    void CloseAllDialogsOnLayer(int priority);
    void LockView();  // closes the dialogs; call this before the view changes

    // ---- Finding dialogs ----

    template <class T> T* GetOpenDialogOfType() const {
        for (const Ref<DialogQueue>& queue : mDialogQueues)
            if (T* dialog = queue->GetOpenDialogOfType<T>()) return dialog;
        return nullptr;
    }
    DialogPackage* GetDialogPackageWithTag(std::string_view tag) const;
    bool DialogPackageWithTagExists(std::string_view tag) const { return GetDialogPackageWithTag(tag); }
    bool DialogPackageWithTagExistsAndVisible(std::string_view tag) const;
    bool IsDialogInLoadingQueue(std::string_view tag) const;
    bool IsFullScreenDialogOpen() const;  // also true while such a dialog waits in its queue
    DialogQueue* FindQueueWithPriority(int priority) const;
    // The tag of the dialog that covers the screen.
    const std::string& CurrentOpenDialog() const { return mCurrentOpenDialog; }
    std::string GetCurrentVisibleFullscreenDialogTag() const;
    std::string DebugUIManagerStatus() const;

    Event<std::string_view> OnDialogTagLoaded;
    Event<std::string_view> OnDialogMissing;  // raised if the dialog that should be in front can't be loaded
    // Passes the tag of the current dialog, or the name of the view if there is none.
    Event<std::string_view> OnDialogTagChanged;

    // ---- Hiding the heads-up display and the game ----

    void SetHUDVisible();
    void SuppressHUD();
    void HideConcealableHUDLayerDialogs(bool hide);
    void ShowSceneObjects();  // hides the game while a dialog covers it, and shows it otherwise

    // ---- Input, which dialogs receive before the view does ----

    bool ProcessInput(ACTION_TYPE action);
    bool CloseCurrentVisibleFullscreenDialog();  // called for the Back key; true if nothing else should use the key
    // The dialog that receives keys. Null if there is none or if it is still being loaded.
    DialogController* FrontDialog() const;

    // ---- Toasts, one at a time ----

    using Duplicates = ToastQueue::Duplicates;
    void SetToastRoot(Ref<SceneObject> root) { mToasts->SetRoot(std::move(root)); }
    void QueueToast(Toast toast) {  // does nothing if the game isn't ready yet
        if (mIsGameReady) mToasts->Add(std::move(toast));
    }
    void QueueSimpleToast(Toast toast, Duplicates duplicates = Duplicates::KEEP) {
        mToasts->AddSimple(std::move(toast), duplicates);
    }
    void PlayNextToast() { mToasts->PlayNext(); }
    void OnToastClose(IToastDialog& toast) { mToasts->OnClose(toast); }
    void ClearCurrentToast() { mToasts->ClearCurrent(); }
    void ClearToasts() { mToasts->Clear(); }
    IToastDialog* CurrentToast() const { return mToasts->Current(); }
    bool HasToasts() const { return mToasts->HasAny(); }
    bool IsGameCovered() const { return IsFullScreenDialogOpen() || HasToasts(); }

    // ---- Templates that many dialogs share ----

    // If there is no such template, `onLoaded` receives null.
    void LoadCachedCommonTemplate(std::string_view path, Ref<CallWith<Ref<Template>>> onLoaded);
    const Template* LoadingIcon() const { return mLoadingIcon.Get(); }

    // ---- Functions that classes in `Game` set ----

    inline static Slot<std::string()> ViewName;
    inline static Slot<bool()> HasGameQuit, IsLoadingScreenUp;
    inline static Slot<void(int steps)> LoadingItemFinished;
    inline static Slot<void(bool show)> OnShowSceneObjects;
    inline static Slot<void()> StopFollowingFleet, ReleaseInputLock;

private:
    struct PendingQueueCall {
        std::string Tag, Path;
        Ref<DialogLoadCall> OnLoad;
        int PriorityQueue, SubPriority;
    };
    static constexpr Logger log = Log::GetLoggerForClass<UIManager>();

    bool IsPackageHighestPriority(int queue, int subPriority) const;
    bool IsShownAgain(const DialogPropertyLoader& loader, std::string_view tag, DialogInitProperties& record);
    void OpenNextDialogInQueue(DialogQueue& queue);
    void OpenHUDElement(DialogQueue& queue, DialogPackage& package);
    void Load(DialogQueue& queue, DialogPackage& package);
    void OnDialogLoaded(Ref<ZelObject> asset, DialogQueue& queue, DialogPackage& package);
    void ShowDialogsBehind();
    void OnDialogFailed(std::string_view path, DialogQueue& queue, DialogPackage& package);
    DialogController* MakeDialog(ZelObject* asset, DialogQueue& queue, DialogPackage& package);
    void Drop(DialogQueue& queue, DialogPackage& package);
    void SearchForNextDialogAndOpenIfNotHidden();
    void SetCurrentDialog(std::string_view tag);
    void GiveFocus(DialogQueue& queue, DialogPackage& package);

    void OnCommonTemplateLoaded(Ref<ZelObject> asset, const std::string& path, CallWith<Ref<Template>>* onLoaded);
    void OnCommonTemplateFailed(std::string_view path, CallWith<Ref<Template>>* onLoaded);
    void OnLoadingIconLoaded(Ref<Template> icon) { mLoadingIcon = icon; }

    std::vector<Ref<DialogQueue>> mDialogQueues;  // sorted by priority
    Ref<SceneObject> mUIRoot;
    Ref<Template> mLoadingIcon;
    Ref<DialogRegistration> mDialogRegistration;
    std::vector<PendingQueueCall> mGameReadyPendingCalls;
    std::set<std::string, std::less<>> mMissing;  // dialogs that couldn't be loaded; each is logged only once
    std::map<std::string, Ref<Template>, std::less<>> mCachedCommonTemplates;
    std::string mCurrentOpenDialog;
    bool mIsGameReady = false;
    const Ref<ToastQueue> mToasts = New<ToastQueue>();
};

// Creates init data from `values` and opens its dialog, for example `OpenDialog<ShipInitData>(id)`.
template <class Record, class... Values> void OpenDialog(Values... values) {
    UIManager::Inst().QueueDialog(New<Record>(values...));
}

}  // namespace qd
