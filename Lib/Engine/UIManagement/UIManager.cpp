#include "Lib/Engine/UIManagement/UIManager.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/UIManagement/InputGracePeriod.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Widgets/ClickScope.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

constexpr int DEPTH_PER_QUEUE = 2000;

// ---- Set-up ----

void UIManager::AddQueue(Ref<DialogQueue> queue) {
    mDialogQueues.insert(std::ranges::upper_bound(mDialogQueues, queue->Priority(), {},
                             [](const Ref<DialogQueue>& other) { return other->Priority(); }),
        queue);
}

void UIManager::OnGameReady() {
    if (mIsGameReady) return;
    LoadCachedCommonTemplate("UIAssets/GenericComponents/SimpleLoadingIcon.template",
        CallWith<Ref<Template>>::Make<&UIManager::OnLoadingIconLoaded>(this));
    mIsGameReady = true;
    LoadingItemFinished(1);
    for (PendingQueueCall& call : std::exchange(mGameReadyPendingCalls, {}))
        QueueDialog(call.Tag, call.Path, std::move(call.OnLoad), call.PriorityQueue, call.SubPriority);
}

void UIManager::OnDisconnect() {
    ClearToasts();
    CloseAll(IncludingHUD::YES);
    mCachedCommonTemplates.clear();
}

// ---- Opening ----

bool UIManager::QueueDialog(
    std::string_view tag, std::string_view path, Ref<DialogLoadCall> onLoad, int priorityQueue, int subPriority) {
    if (!mIsGameReady) {
        mGameReadyPendingCalls.push_back(
            {std::string(tag), std::string(path), std::move(onLoad), priorityQueue, subPriority});
        return true;
    }
    DialogQueue* queue = FindQueueWithPriority(priorityQueue);
    if (!queue) log.Error("Launch failed - queue not found: ", priorityQueue);
    if (!queue
        || (queue->Has(DialogQueue::UserSpawnedDialogLayer)
            && (ServerSpamProtectionOn || queue->GetDialogPackageByTag(tag)))) {
        if (onLoad) onLoad->Process(nullptr);
        return false;
    }
    const auto place = std::ranges::find(mDialogQueues, queue, &Ref<DialogQueue>::Get) - mDialogQueues.begin();
    const int depth = (static_cast<int>(mDialogQueues.size()) - static_cast<int>(place)) * DEPTH_PER_QUEUE;
    const Ref<DialogPackage> package = New<DialogPackage>(path, subPriority, tag, std::move(onLoad), depth);
    queue->AddDialogPackage(package);
    if (queue->Has(DialogQueue::SHOWN_AT_ONCE)) OpenHUDElement(*queue, *package);
    else if (IsPackageHighestPriority(priorityQueue, subPriority)) OpenNextDialogInQueue(*queue);
    return true;
}

// A dialog that was requested. `Record` says what the dialog must show. It becomes null when the dialog has been opened
// or refused.
struct RequestedDialog : ZelObject {
    RequestedDialog(DialogPropertyLoader& loader, Ref<DialogInitProperties> record)
        : Loader(&loader), Record(std::move(record)) {}
    void OnLoaded(SceneObject* dialog) {
        if (const Ref<DialogInitProperties> record = std::exchange(Record, nullptr))
            Loader->OnDialogLoaded(dialog, record);
    }
    bool IsWaiting() const { return Package && !Package->IsDisposed() && !Package->IsOpen(); }
    bool IsOpen() const { return Package && !Package->IsDisposed() && Package->IsOpen(); }
    const Ref<DialogPropertyLoader> Loader;
    Ref<DialogInitProperties> Record;
    Ref<DialogPackage> Package;
    Ref<DialogQueue> Queue;
};
static std::vector<Ref<RequestedDialog>> sClickedDialogs;

// A click can request a dialog that must wait behind others. This function moves the dialog to the front, since the
// click would otherwise seem to do nothing. If there are several such dialogs, the most important one is shown. Dialogs
// that the game itself has opened stay in front.
static void ShowClickedDialogs(UIManager& manager, const std::vector<Ref<DialogQueue>>& queues) {
    std::vector<Ref<RequestedDialog>> asked = std::exchange(sClickedDialogs, {});
    if (std::ranges::any_of(asked, &RequestedDialog::IsOpen, &Ref<RequestedDialog>::operator*)) return;
    std::erase_if(asked, [](const Ref<RequestedDialog>& each) { return !each->IsWaiting(); });
    std::ranges::stable_sort(asked, std::greater(), [](const Ref<RequestedDialog>& each) {
        return std::pair(each->Queue->Priority(), each->Package->SubPriority());
    });
    for (const Ref<RequestedDialog>& each : asked) {
        if (!each->IsWaiting()) continue;  // opening the previous dialog may have closed this one
        DialogQueue *place = nullptr, *front = nullptr;
        for (size_t i = 0; i < queues.size() && !front; ++i) {
            DialogQueue& queue = *queues[i];
            if (queue.Has(DialogQueue::IsDebugLayer)) continue;
            if (queue.Has(DialogQueue::UserSpawnedDialogLayer)
                && queue.Has(DialogQueue::DialogsHideLowerPriorityDialogs))
                place = &queue;
            if (!queue.IsEmpty()) front = &queue;
        }
        if (!place || !front->Has(DialogQueue::UserSpawnedDialogLayer)) return;
        const Ref<DialogPackage> waiting = each->Package;
        const int subPriority = (place->IsEmpty() ? waiting.Get() : place->GetNextDialogInQueue())->SubPriority();
        const Ref<DialogInitProperties> record = std::exchange(each->Record, nullptr);
        each->Queue->Close(*waiting);
        each->Record = record;
        manager.QueueDialog(waiting->Tag(), waiting->Path(),
            DialogLoadCall::Make<&RequestedDialog::OnLoaded>(each.Get()), place->Priority(), subPriority);
    }
}

bool UIManager::QueueDialog(Ref<DialogInitProperties> record, int preferredQueue) {
    record->PreInit();
    DialogPropertyLoader* loader = mDialogRegistration ? mDialogRegistration->GetLoader(*record) : nullptr;
    if (!loader && mMissing.emplace(TypeName(typeid(*record))).second)
        log.Remote("ERROR.UIManager.QueueDialog",
            "QueueDialog is being called with init properties for an unregistered type: ", TypeName(typeid(*record)));
    if (!loader || !record->CanLoadDialog() || !loader->CanOpen(*record)) return record->OnDialogLoaded(nullptr), false;
    const auto tag = [&] { return record->DialogTagOverride.empty() ? loader->Tag : record->DialogTagOverride; };
    if (IsShownAgain(*loader, tag(), *record)) return true;
    record->DialogWillBeQueued();
    const DialogInitLayerOverride layer = record->DialogLayerOverride.value_or(DialogInitLayerOverride{
        preferredQueue == REGISTERED_QUEUE ? loader->PriorityQueue : preferredQueue, loader->SubPriority});
    DialogQueue* queue = FindQueueWithPriority(layer.PriorityQueue);
    const bool isInLine = queue && !queue->Has(DialogQueue::SHOWN_AT_ONCE);
    if (isInLine && queue->GetDialogPackageByTag(tag())) return record->OnDialogLoaded(nullptr), false;
    const Ref<RequestedDialog> asked = New<RequestedDialog>(*loader, record);
    if (!QueueDialog(tag(), record->GetTemplateOverride(loader->Template),
            DialogLoadCall::Make<&RequestedDialog::OnLoaded>(asked.Get()), layer.PriorityQueue, layer.SubPriority))
        return false;
    if (!isInLine || !ClickScope::IsActive()) return true;
    asked->Package = queue->GetDialogPackageByTag(tag());
    asked->Queue = queue;
    if (sClickedDialogs.empty())  // runs later, since the same click may also close the front dialog
        MainThread::Post([self = WeakRef<UIManager>(this)] {
            if (self) ShowClickedDialogs(*self, self->mDialogQueues);
            else sClickedDialogs.clear();
        });
    sClickedDialogs.push_back(asked);
    return true;
}

// True if a dialog with this tag is already open and now shows what `record` asks for.
bool UIManager::IsShownAgain(const DialogPropertyLoader& loader, std::string_view tag, DialogInitProperties& record) {
    const DialogPackage* open = GetDialogPackageWithTag(tag);
    if (record.ClosesOthers && !(open && open->IsVisible())) {
        CloseAll(IncludingHUD::NO);
        return false;
    }
    const Ref<DialogController> dialog = open ? open->Dialog() : nullptr;
    const auto answer = dialog ? loader.GoTo(*dialog, record) : DialogPropertyLoader::IfOpen::REFUSED;
    if (answer == DialogPropertyLoader::IfOpen::SHOWN) record.OnDialogLoaded(dialog.Get());
    else if (answer == DialogPropertyLoader::IfOpen::OPENED_ANEW) dialog->Close();
    return answer == DialogPropertyLoader::IfOpen::SHOWN;
}

bool UIManager::IsPackageHighestPriority(int queuePriority, int subPriority) const {
    for (const Ref<DialogQueue>& queue : mDialogQueues) {
        if (queue->Has(DialogQueue::IsDebugLayer) || queue->IsEmpty()) continue;
        return queue->Priority() == queuePriority && queue->IsPackageHighestPriorityInQueue(subPriority);
    }
    return true;
}

// `Load` must be called last: if the template is in memory, it creates the dialog at once, and the dialog may even
// close itself.
void UIManager::OpenNextDialogInQueue(DialogQueue& queue) {
    DialogPackage* package = queue.GetNextDialogInQueue();
    if (!package || package->IsOpen()) return;
    mToasts->PostponeForDialog();
    package->OnOpenDialog();
    if (queue.Has(DialogQueue::DialogsHideLowerPriorityDialogs)) {
        queue.HideLowerPriorityDialogs();
        for (const Ref<DialogQueue>& other : mDialogQueues)
            if (other->Priority() > queue.Priority()) other->HideOpenDialogs();
    }
    if (!queue.Has(DialogQueue::HUDLayer)) HideConcealableHUDLayerDialogs(true);
    Load(queue, *package);
}

void UIManager::OpenHUDElement(DialogQueue& queue, DialogPackage& package) {
    package.OnOpenDialog();
    if (queue.Has(DialogQueue::HUDLayer) && !queue.Has(DialogQueue::IsModalDialogTutorialLayer)
        && IsFullScreenDialogOpen())
        package.HideDialog(true);
    else if (queue.Has(DialogQueue::HUDLayer)) queue.UpdateSingleOpenDialogQueue();
    Load(queue, package);
}

// Templates of closed dialogs and their pictures stay in memory, so the dialogs open faster next time. This removes
// them when all pictures together take too much memory.
static void MakeRoomForPictures() {
    constexpr size_t TOO_MANY_BYTES = 140 << 20;
    size_t bytes = 0;
    for (const LoadedAsset& picture : Assets::ListLoaded(TEXTURE_KIND)) bytes += picture.Bytes;
    // later, since the caller may still use a template
    if (bytes > TOO_MANY_BYTES) MainThread::Post([] { Template::ForgetUnused(); });
}

void UIManager::Load(DialogQueue& queue, DialogPackage& package) {
    MakeRoomForPictures();
    DataManager::Inst().Load(package.Path(),
        DataManager::LoadedCall::Make<&UIManager::OnDialogLoaded>(this, &queue, &package),
        DataManager::ErrorCall::Make<&UIManager::OnDialogFailed>(this, &queue, &package));
}

void UIManager::OnDialogFailed(std::string_view, DialogQueue& queue, DialogPackage& package) {
    const bool isAwaited = !package.IsDisposed() && queue.Has(DialogQueue::UserSpawnedDialogLayer);
    const std::string tag = package.Tag();
    OnDialogLoaded(nullptr, queue, package);
    if (isAwaited) OnDialogMissing.Raise(tag);
}

void UIManager::OnDialogLoaded(Ref<ZelObject> asset, DialogQueue& queue, DialogPackage& package) {
    if (package.IsDisposed()) return;
    const std::string& tag = package.Tag();
    DialogController* dialog = MakeDialog(asset.Get(), queue, package);
    if (!dialog) return Drop(queue, package);
    dialog->SetUIManager(*this);
    try {
        package.OnLoadDialog(*dialog);
        // Nothing else would close the dialog after an error.
    } catch (const std::exception& error) {
        log.Error("The dialog ", tag, " can't be opened. ", error);
        return Drop(queue, package);
    }
    if (package.IsDisposed())
        return log.Warn("Attempting to find Dialog in package with Tag = [", tag, "] but dialog is not in package");
    NormalizeDepths(dialog->Object());
    const bool isOvertaken = queue.Has(DialogQueue::UserSpawnedDialogLayer) && queue.GetNextDialogInQueue() != &package;
    // Another dialog was requested later, but was loaded sooner. It stays in front.
    if (isOvertaken) AdjustDepth(dialog->Object(), -1);
    package.AdjustDepth();
    for (const Ref<DialogQueue>& other : mDialogQueues)
        if (other->Has(DialogQueue::IsDebugLayer)) other->BringFirstToFront();
    OnDialogTagLoaded.Raise(tag);
    if (package.IsDisposed()) return;
    const bool isBehind = package.IsHidden();
    if (isBehind || dialog->ShowsScene) ShowDialogsBehind();
    if (package.IsDisposed() || isBehind) return;
    if (queue.Has(DialogQueue::IsFullscreen)) {
        // Without a click, the player may not expect this dialog, and the next press may be meant for something behind
        // it.
        if (!MisclickGuard::IsResultOfInput()) dialog->Object().GetOrAdd<InputGracePeriod>();
        log.Info("Fullscreen dialog opened. Unlocking Input target");
        ReleaseInputLock();
        SetCurrentDialog(tag);
        ShowSceneObjects();
    }
    if (queue.Has(DialogQueue::UserSpawnedDialogLayer)
        && !queue.Has(DialogQueue::ClosesLowerPriorityUserSpawnedDialogs))
        GiveFocus(queue, package);
}

// Opening a dialog hides all others. If the front dialog is small, this function shows the dialogs behind it again,
// down to the first one that fills the screen. Only the front dialog receives keys.
void UIManager::ShowDialogsBehind() {
    bool isBehind = false;
    for (const Ref<DialogQueue>& queue : std::vector(mDialogQueues)) {
        const DialogPackage* first = queue->GetNextDialogInQueue();
        if (!first || queue->Has(DialogQueue::HUDLayer | DialogQueue::IsDebugLayer)) continue;
        if (!isBehind && !(first->Dialog() && first->Dialog()->ShowsScene)) return;
        if (isBehind && !queue->Has(DialogQueue::UserSpawnedDialogLayer)) continue;
        isBehind = true;
        for (const Ref<DialogPackage>& package : std::vector(queue->Packages())) {
            const Ref<DialogController> dialog = package->Dialog();
            if (!dialog || dialog->HiddenExternally() || (dialog->ShowsScene && package.Get() != first)) continue;
            package->HideDialog(false);
            if (!dialog->ShowsScene) return;
        }
    }
}

DialogController* UIManager::MakeDialog(ZelObject* asset, DialogQueue& queue, DialogPackage& package) {
    const auto* found = dynamic_cast<const Template*>(asset);
    if (!found) {
        if (mMissing.insert(package.Path()).second)
            log.Error("Dialog object failed to load: ", package.Tag(), " (", package.Path(), ")");
        return nullptr;
    }
    log.Info("Dialog package: ", package.Tag(), " loaded. (", package.Path(), ")");
    SceneObject& object = AddChild(queue.Layer(), *found);
    // all parts of the dialog are drawn together, either in front of another dialog or behind it
    object.GetOrAdd<Panel>().SetLayer(true);
    // Without an animation in its template, the dialog grows and appears gradually.
    if (Motion::AreOn() && !object.GetInSubtree<Motion>(Inactive::INCLUDE))
        Motion::Enter(object, {.Scale = queue.Has(DialogQueue::HUDLayer) ? 1 : 0.96f, .Alpha = 0});
    auto* dialog = object.Get<DialogController>();
    if (!dialog && mMissing.insert(package.Path()).second)
        log.Fatal("Dialog controller not found on template: ", package.Path());
    if (dialog && !dialog->IsDisposed()) return dialog;
    object.Destroy();  // the dialog may have closed itself while it was created
    return nullptr;
}

void UIManager::GiveFocus(DialogQueue& queue, DialogPackage& package) {
    for (const Ref<DialogQueue>& other : mDialogQueues) {
        if (!other->Has(DialogQueue::UserSpawnedDialogLayer)) continue;
        // Another dialog is in front of this one, and continues to receive keys.
        if (other->Priority() < queue.Priority() && other->GetFirstOpenDialogInQueue()) return;
        for (const Ref<DialogPackage>& seen : std::vector(other->Packages()))
            if (seen.Get() != &package) seen->SetHasFocus(false);
    }
    if (!package.IsDisposed()) package.SetHasFocus(true);
}

// ---- Closing ----

void UIManager::Drop(DialogQueue& queue, DialogPackage& package) {
    if (const Ref<DialogController> dialog = package.Dialog(); dialog && dialog.Get() == FrontDialog())
        MisclickGuard::NoteClosed();
    if (!queue.Close(package)) return;
    SearchForNextDialogAndOpenIfNotHidden();
    ShowSceneObjects();
}

void UIManager::CloseDialog(DialogController& dialog) {
    for (const Ref<DialogQueue>& queue : mDialogQueues)
        if (Ref<DialogPackage> package = queue->Find(dialog)) return Drop(*queue, *package);
    log.Error("Tried to close a dialog that is not in the manager");
    dialog.Object().Destroy();
}

void UIManager::CloseDialogWithTag(std::string_view tag) {
    if (const auto pending = std::ranges::find(mGameReadyPendingCalls, tag, &PendingQueueCall::Tag);
        pending != mGameReadyPendingCalls.end()) {
        const Ref<DialogLoadCall> onLoad = pending->OnLoad;
        mGameReadyPendingCalls.erase(pending);
        if (onLoad) onLoad->Process(nullptr);
        return;
    }
    for (const Ref<DialogQueue>& queue : mDialogQueues) {
        const Ref<DialogPackage> package = queue->GetDialogPackageByTag(tag);
        if (!package) continue;
        if (Ref<DialogController> dialog = package->Dialog()) dialog->Close();
        else Drop(*queue, *package);
        return;
    }
}

void UIManager::CloseAll(IncludingHUD including) {
    if (FrontDialog()) MisclickGuard::NoteClosed();
    const int kept = including == IncludingHUD::YES
        ? DialogQueue::IsDebugLayer
        : DialogQueue::IsDebugLayer | DialogQueue::HUDLayer | DialogQueue::ImmuneToViewSwitchClosure;
    for (const Ref<DialogQueue>& queue : mDialogQueues)
        if (!queue->Has(kept)) queue->CloseAllDialogs();
    ShowSceneObjects();
    if (including == IncludingHUD::YES) return;
    SetHUDVisible();
    PlayNextToast();
}

void UIManager::LockView() {
    CloseAll(IncludingHUD::NO);
    Template::ForgetUnused();  // the next view has other dialogs
}

void UIManager::CloseAllDialogsOnLayer(int priority) {
    if (DialogQueue* queue = FindQueueWithPriority(priority)) queue->CloseAllDialogs();
}

// Only the queue with the highest priority opens a dialog. Dialogs in queues with lower priorities wait.
void UIManager::SearchForNextDialogAndOpenIfNotHidden() {
    if (HasGameQuit()) return;
    for (const Ref<DialogQueue>& queue : mDialogQueues) {
        if (queue->Has(DialogQueue::HUDLayer | DialogQueue::IsDebugLayer)) continue;
        const DialogQueue::Next next = queue->RestoreNextDialog();
        if (next == DialogQueue::Next::EMPTY) continue;
        if (next == DialogQueue::Next::OPEN) ShowDialogsBehind();
        if (next == DialogQueue::Next::CLOSED) OpenNextDialogInQueue(*queue);
        else if (DialogPackage* current = queue->Has(DialogQueue::IsFullscreen)
                ? queue->GetCurrentOpenFullscreenPackage()
                : nullptr)
            SetCurrentDialog(std::string(current->Tag()));
        break;
    }
    if (IsFullScreenDialogOpen()) return;
    HideConcealableHUDLayerDialogs(false);
    SetHUDVisible();
    PlayNextToast();
}

void UIManager::SetCurrentDialog(std::string_view tag) {
    if (!tag.empty() && tag == mCurrentOpenDialog) return;
    mCurrentOpenDialog = tag;
    Context::Root().SetItem(OPEN_DIALOG_PATH, mCurrentOpenDialog);
    OnDialogTagChanged.Raise(tag.empty() ? ViewName() : std::string(tag));
}

// ---- Finding dialogs ----

DialogQueue* UIManager::FindQueueWithPriority(int priority) const {
    const auto found = std::ranges::find(
        mDialogQueues, priority, [](const Ref<DialogQueue>& queue) { return queue->Priority(); });
    return found == mDialogQueues.end() ? nullptr : found->Get();
}

DialogPackage* UIManager::GetDialogPackageWithTag(std::string_view tag) const {
    for (const Ref<DialogQueue>& queue : mDialogQueues)
        if (DialogPackage* package = queue->GetDialogPackageByTag(tag)) return package;
    return nullptr;
}

bool UIManager::DialogPackageWithTagExistsAndVisible(std::string_view tag) const {
    const DialogPackage* package = GetDialogPackageWithTag(tag);
    return package && package->IsVisible();
}

bool UIManager::IsDialogInLoadingQueue(std::string_view tag) const {
    return std::ranges::any_of(mDialogQueues, [&](const Ref<DialogQueue>& queue) {
        return std::ranges::any_of(queue->Packages(),
            [&](const Ref<DialogPackage>& package) { return package->IsLoading() && package->Tag() == tag; });
    });
}

bool UIManager::IsFullScreenDialogOpen() const {
    return std::ranges::any_of(mDialogQueues,
        [](const Ref<DialogQueue>& queue) { return queue->Has(DialogQueue::IsFullscreen) && !queue->IsEmpty(); });
}

std::string UIManager::GetCurrentVisibleFullscreenDialogTag() const {
    for (const Ref<DialogQueue>& queue : mDialogQueues)
        if (DialogPackage* seen = queue->Has(DialogQueue::HUDLayer | DialogQueue::IsDebugLayer)
                ? nullptr
                : queue->GetFirstOpenDialogInQueue())
            return seen->Tag();
    return {};
}

std::string UIManager::DebugUIManagerStatus() const {
    std::string text;
    for (const Ref<DialogQueue>& queue : mDialogQueues) {
        if (queue->IsEmpty()) continue;
        AppendText(text, queue->Priority());
        text += ":";
        for (const Ref<DialogPackage>& package : queue->Packages()) {
            text += " " + package->Tag() + "[";
            AppendText(text, package->SubPriority());
            if (!package->IsOpen()) text += " waiting";
            else if (package->IsLoading()) text += " loading";
            else if (package->IsHidden()) text += " hidden";
            text += "]";
        }
        text += "\n";
    }
    return text;
}

// ---- Hiding the heads-up display and the game ----

void UIManager::SetHUDVisible() {
    if (HasGameQuit()) return;
    for (const Ref<DialogQueue>& queue : mDialogQueues) {
        if (queue->Has(DialogQueue::ImmuneToViewSwitchClosure) && !queue->IsEmpty()) return;
        if (queue->Has(DialogQueue::HUDLayer)) queue->UnhideAllDialogs();
    }
    SetCurrentDialog({});
}

void UIManager::SuppressHUD() {
    for (const Ref<DialogQueue>& queue : mDialogQueues) {
        if (queue->Has(DialogQueue::ImmuneToViewSwitchClosure) && !queue->IsEmpty()) return;
        if (queue->Has(DialogQueue::HUDLayer)) queue->HideOpenDialogs();
    }
}

void UIManager::HideConcealableHUDLayerDialogs(bool hide) {
    for (const Ref<DialogQueue>& queue : mDialogQueues) {
        if (!queue->Has(DialogQueue::IsHideableHUDLayer)) continue;
        if (hide) queue->HideOpenDialogs();
        else queue->UnhideAllDialogs();
    }
}

// Hides the game while a dialog covers it, and shows it otherwise. A dialog that is still being loaded doesn't cover
// anything.
void UIManager::ShowSceneObjects() {
    const auto covers = [](const Ref<DialogPackage>& package) {
        return package->Dialog() && !package->Dialog()->ShowsScene;
    };
    OnShowSceneObjects(std::ranges::none_of(mDialogQueues, [&](const Ref<DialogQueue>& queue) {
        return queue->Has(DialogQueue::IsFullscreen) && std::ranges::any_of(queue->Packages(), covers);
    }));
}

// ---- Input ----

// Finds the dialog of this queue that receives keys. Parts of the heads-up display receive none, except for dialogs of
// the tutorial that fill the screen.
static DialogPackage* FindKeyboardDialog(const DialogQueue& queue) {
    if (queue.Has(DialogQueue::IsDebugLayer)) return nullptr;
    if (!queue.Has(DialogQueue::HUDLayer)) return queue.GetFirstOpenDialogInQueue();
    if (!queue.Has(DialogQueue::IsModalDialogTutorialLayer)) return nullptr;
    const auto found = std::ranges::find_if(queue.Packages(), [](const Ref<DialogPackage>& package) {
        return package->IsVisible() && package->Dialog() && package->Dialog()->IsFullscreen;
    });
    return found == queue.Packages().end() ? nullptr : found->Get();
}

DialogController* UIManager::FrontDialog() const {
    for (const Ref<DialogQueue>& queue : mDialogQueues)
        if (const DialogPackage* seen = FindKeyboardDialog(*queue)) return seen->Dialog();
    return nullptr;
}

bool UIManager::ProcessInput(ACTION_TYPE action) {
    if (const Ref<DialogController> front = action == ACTION_TYPE::AcceptDialog ? FrontDialog() : nullptr) {
        const ClickScope click;
        return MisclickGuard::IsInputBlocked(&front->Object()) || MisclickGuard::HasReturnKeyJustClosed()
            || front->AcceptByKey();
    }
    return std::ranges::any_of(
        mDialogQueues, [&](const Ref<DialogQueue>& queue) { return queue->ProcessInput(action); });
}

bool UIManager::CloseCurrentVisibleFullscreenDialog() {
    for (const Ref<DialogQueue>& queue : mDialogQueues) {
        const DialogPackage* seen = FindKeyboardDialog(*queue);
        if (!seen) continue;
        const Ref<DialogController> dialog = seen->Dialog();
        if (dialog && dialog->IsDismissable && !MisclickGuard::IsInputBlocked(&dialog->Object())) {
            log.Info("Closing Current Dialog via BACK");
            const ClickScope click;
            dialog->BackButtonClose();
        }
        return true;  // the dialog can't be closed this way, but nothing else should use the key
    }
    return false;
}

// ---- Templates that many dialogs share ----

void UIManager::LoadCachedCommonTemplate(std::string_view path, Ref<CallWith<Ref<Template>>> onLoaded) {
    if (const auto cached = mCachedCommonTemplates.find(path); cached != mCachedCommonTemplates.end())
        return onLoaded->Process(Ref(cached->second));
    DataManager::Inst().Load(path,
        DataManager::LoadedCall::Make<&UIManager::OnCommonTemplateLoaded>(this, std::string(path), onLoaded.Get()),
        DataManager::ErrorCall::Make<&UIManager::OnCommonTemplateFailed>(this, onLoaded.Get()));
}

void UIManager::OnCommonTemplateLoaded(
    Ref<ZelObject> asset, const std::string& path, CallWith<Ref<Template>>* onLoaded) {
    const Ref<Template> found = dynamic_cast<Template*>(asset.Get());
    if (found) mCachedCommonTemplates[path] = found;
    else log.Remote("ERROR.UIManager.OnCachedCommonTemplateLoaded", "Invalid object type for common template: ", path);
    onLoaded->Process(found);
}

void UIManager::OnCommonTemplateFailed(std::string_view, CallWith<Ref<Template>>* onLoaded) {
    onLoaded->Process(nullptr);
}

UIManager::UIManager() = default;
UIManager::~UIManager() = default;

}  // namespace qd
