#pragma once
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/UIManagement/DialogQueue.h"
#include "Platform/Scene/SceneObject.h"
#include <deque>
#include <optional>

namespace qd {

// A toast: a short notice that disappears by itself. Put the component on the root object of its template.
class IToastDialog {
public:
    virtual void SetToastTime(float seconds) = 0;
    virtual void SetAlphaDecayRate(float rate) = 0;  // by how much the opacity decreases per frame at the end
    virtual void PlayToast(std::string_view animation) = 0;
    virtual bool WasSeen() const = 0;
    virtual void Close() = 0;  // the toast must call `UIManager::OnToastClose` when it has disappeared
    std::string DialogTag;
protected:
    ~IToastDialog() = default;
};

struct Toast {
    std::string Tag, Path = {};
    std::string ToastAnimation = {};
    float DisplayTime = 5;  // in seconds
    float AlphaDecayRate = 0.1f;
    Ref<DialogLoadCall> OnLoad = nullptr;
};

// Shows toasts (short notices) one at a time. They wait while a dialog or the loading screen covers the game. Main
// thread.
class ToastQueue : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    void SetRoot(Ref<SceneObject> root) { mRoot = std::move(root); }
    void Add(Toast toast);
    enum class Duplicates { KEEP, DROP };
    void AddSimple(Toast toast, Duplicates duplicates);  // uses the default template if the toast names none
    void PlayNext();
    void OnClose(IToastDialog& toast);
    // Call this when a dialog opens. If the toast isn't visible yet, it is shown after the dialog.
    void PostponeForDialog();
    void ClearCurrent();
    void Clear();
    IToastDialog* Current() const { return mCurrent; }
    bool HasAny() const { return mCurrent || mLoading || !mPending.empty(); }
private:
    void Load(int number);
    void OnLoaded(Ref<ZelObject> asset, int number);
    void OnFailed(std::string_view path, int number);

    Ref<SceneObject> mRoot;
    std::deque<Toast> mPending;
    std::optional<Toast> mLoading, mShown;
    // Increases with each toast. A template with an old number belongs to a toast that was cancelled.
    int mNumber = 0;
    RunningTimer mSchedule;
    IToastDialog* mCurrent = nullptr;  // no `Ref` is needed, since the toast calls `OnClose` before it is destroyed
};

}  // namespace qd
