#pragma once
#include "Lib/Engine/UIManagement/DialogQueue.h"

namespace qd {

class ScriptInstance;
class ScriptWait;

// The dialogs that a script has opened, by the names that the script gave them. The dialogs are hidden while scripts
// are paused. Main thread.
class ScriptDialogs : public Disposable {
public:
    explicit ScriptDialogs(ScriptInstance& owner);
    void Dispose() override;

    struct Request {
        std::string Name, Path, Context = {};  // `Context` is a path in the data tree, and may be empty
        int Layer = 0;
        // Called before the script continues, but not if the dialog can't be loaded.
        Ref<DialogLoadCall> OnLoad = nullptr;
    };
    enum class Double { REFUSED, REPLACES };  // what happens if a dialog with this name is already open
    void Load(Request request, Double ifDouble = Double::REFUSED);  // the script waits until the dialog is open
    bool HasDialog(std::string_view name) const { return mScriptDialogs.contains(name); }
    // Finds a dialog that this script has opened, or any other dialog by its tag or its name for scripts. Null if there
    // is none.
    DialogController* GetDialog(std::string_view name) const;
    void CloseDialog(std::string_view name);

    void OnPauseStateChanged(bool isPaused);
    // Hides the dialog if the script is paused. Call this for dialogs that weren't opened by `Load`.
    void UpdatePausedDialogState(DialogController* dialog);

private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptDialogs>();
    struct HiddenDialog {
        Ref<DialogController> Dialog;
        WeakRef<SceneObject> PreviousParent;
    };
    static void OnLoaded(SceneObject* object, ScriptDialogs& asker, std::string_view name, std::string_view context,
        DialogLoadCall* onLoad, ScriptWait& wait);
    void Record(std::string_view name, DialogController& dialog);
    void ForgetClosed();

    WeakRef<ScriptInstance> mOwner;
    std::map<std::string, Ref<DialogController>, std::less<>> mScriptDialogs;
    Ref<SceneObject> mHiddenSceneObjectRoot;
    std::vector<HiddenDialog> mHiddenDialogs;
};

}  // namespace qd
