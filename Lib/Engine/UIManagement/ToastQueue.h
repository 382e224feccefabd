#pragma once
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/UIManagement/DialogQueue.h"
#include "Platform/Scene/SceneObject.h"
#include <deque>
#include <optional>

namespace qd {

// Interface of toasts for the queue. The component belongs on the root of the toast's template.
class IToastDialog {
public:
    virtual void SetToastTime(float seconds) = 0;
    virtual void SetAlphaDecayRate(float rate) = 0;  // how much opacity the toast loses per frame while it fades
    virtual void PlayToast(std::string_view animation) = 0;
    virtual bool WasSeen() const = 0;  // whether the toast has become visible
    virtual void Close() = 0;          // the toast must call `UIManager::OnToastClose` when it has disappeared
    std::string DialogTag;
protected:
    ~IToastDialog() = default;
};

struct Toast {
    std::string Tag, Path = {};
    std::string ToastAnimation = {};
    float DisplayTime = 5;  // seconds
    float AlphaDecayRate = 0.1f;
    Ref<DialogLoadCall> OnLoad = nullptr;  // optional
};

// Shows toasts one at a time, but only while no dialog and no loading screen covers the game. Main thread.
class ToastQueue : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    void SetRoot(Ref<SceneObject> root) { mRoot = std::move(root); }
    void Add(Toast toast);
    enum class Duplicates { KEEP, DROP };
    void AddSimple(Toast toast, Duplicates duplicates);  // adds a toast that plays an animation of the common template
    void PlayNext();
    void OnClose(IToastDialog& toast);
    void GiveWay();  // call it when a dialog opens: a toast that isn't visible yet is shown after the dialog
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
    std::optional<Toast> mLoading, mShown;  // the toast that is loading, and the one that is shown
    // The number of the toast that is loading. If a template arrives for another number, it comes too late and is
    // ignored.
    int mNumber = 0;
    RunningTimer mSchedule;
    IToastDialog* mCurrent = nullptr;  // calls `OnClose` before it is destroyed
};

}  // namespace qd
