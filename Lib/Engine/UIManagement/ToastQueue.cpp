#include "Lib/Engine/UIManagement/ToastQueue.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

static constexpr Logger toastLog = Log::GetLoggerForClass<UIManager>();

void ToastQueue::Add(Toast toast) {
    mPending.push_back(std::move(toast));
    toastLog.Info("Adding toast ", mPending.back().Tag, "(", mPending.back().Path, ") to the queue.  ", mPending.size(),
        " toasts are now Queued");
    PlayNext();
}

void ToastQueue::AddSimple(Toast toast, Duplicates duplicates) {
    const auto isSame = [&](const Toast& other) { return other.Tag == toast.Tag; };
    if (duplicates == Duplicates::DROP && ((mLoading && isSame(*mLoading)) || std::ranges::any_of(mPending, isSame)))
        return toastLog.Info("Unique toast with tag ", toast.Tag, " already in queue.  Ignoring");
    if (toast.Path.empty()) toast.Path = "UIAssets/Toasts/DefaultToast.template";
    mPending.push_back(std::move(toast));
    PlayNext();
}

void ToastQueue::PlayNext() {
    if (mPending.empty() || mLoading || mCurrent || UIManager::Inst().IsFullScreenDialogOpen()
        || UIManager::IsLoadingScreenUp())
        return;
    mLoading = std::move(mPending.front());
    mPending.pop_front();
    toastLog.Info("Loading Toast ", mLoading->Tag, ".  ", mPending.size(), " toasts remaining in the queue");
    mSchedule = New<ScheduledCall>(Call::Make<&ToastQueue::Load>(this, ++mNumber), 1.0);
}

void ToastQueue::Load(int number) {
    if (!mLoading || number != mNumber) return;
    DataManager::Inst().Load(mLoading->Path, DataManager::LoadedCall::Make<&ToastQueue::OnLoaded>(this, number),
        DataManager::ErrorCall::Make<&ToastQueue::OnFailed>(this, number));
}

void ToastQueue::OnFailed(std::string_view, int number) { OnLoaded(nullptr, number); }

void ToastQueue::OnLoaded(Ref<ZelObject> asset, int number) {
    if (!mLoading || number != mNumber) return;
    const Toast toast = *std::exchange(mLoading, std::nullopt);
    const auto* found = dynamic_cast<const Template*>(asset.Get());
    SceneObject* object = found && mRoot ? &AddChild(*mRoot, *found) : nullptr;
    mCurrent = object ? object->Get<IToastDialog>() : nullptr;
    if (mCurrent) {
        toastLog.Info(toast.Tag, " loaded.");
        mShown = toast;
        mCurrent->SetToastTime(toast.DisplayTime);
        mCurrent->SetAlphaDecayRate(toast.AlphaDecayRate);
        mCurrent->DialogTag = toast.Tag;
        if (!toast.ToastAnimation.empty()) mCurrent->PlayToast(toast.ToastAnimation);
    } else {
        toastLog.Error("The toast ", toast.Tag, " can't be shown: ", toast.Path);
        if (object) object->Destroy();
        object = nullptr;
    }
    if (toast.OnLoad) toast.OnLoad->Process(object);
    PlayNext();  // does nothing while a toast is shown
}

void ToastQueue::OnClose(IToastDialog& toast) {
    if (mCurrent != &toast) return;
    mCurrent = nullptr;
    PlayNext();
}

void ToastQueue::PostponeForDialog() {
    if (mLoading) mPending.push_front(*std::exchange(mLoading, std::nullopt));
    else if (mCurrent && mShown && !mCurrent->WasSeen()) mPending.push_front(*std::exchange(mShown, std::nullopt));
    ClearCurrent();
}

void ToastQueue::ClearCurrent() {
    mSchedule = nullptr;
    mLoading.reset();
    if (IToastDialog* toast = std::exchange(mCurrent, nullptr)) toast->Close();
}

void ToastQueue::Clear() {
    ClearCurrent();
    mPending.clear();
}

}  // namespace qd
