#pragma once
#include "Lib/Engine/UIManagement/DialogQueue.h"

namespace qd {

class ScriptInstance;
class ScriptWait;

// The dialogs that one script has opened, by the names that it gave them. While scripts are paused they are hidden.
// Main thread.
class ScriptDialogs : public Disposable {
public:
    explicit ScriptDialogs(ScriptInstance& owner);
    void Dispose() override;

    struct Request {
        std::string Name, Path, Context = {};  // the context's path may be empty
        int Layer = 0;
        // called before the script continues; not called if the dialog can't be loaded
        Ref<DialogLoadCall> OnLoad = nullptr;
    };
    enum class Double { REFUSED, REPLACES };                        // if a dialog of that name is open
    void Load(Request request, Double ifDouble = Double::REFUSED);  // the script waits for it
    bool HasDialog(std::string_view name) const { return mScriptDialogs.contains(name); }
    // The script's own dialog of this name; else the dialog with this script id, or with this tag. Null when there is
    // none.
    DialogController* GetDialog(std::string_view name) const;
    void CloseDialog(std::string_view name);

    void OnPauseStateChanged(bool isPaused);
    void UpdatePausedDialogState(DialogController* dialog);  // also for one that a library has opened itself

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
