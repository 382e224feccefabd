#pragma once
#include "Lib/Engine/Script/IScriptComms.h"
#include "Lib/Engine/Script/ScriptDialogs.h"
#include "Lib/Engine/Script/ScriptFunctionLibrary.h"
#include "Lib/Engine/Script/ScriptInputLock.h"
#include "Lib/Engine/Script/ScriptWait.h"

namespace qd {

// A script that runs on the server. This class executes its commands with the help of libraries. Main thread.
class ScriptInstance : public Disposable {
public:
    static constexpr int CLIENT_SCRIPT_VER = 21;
    ScriptInstance(std::string_view id, IScriptComms& comms);
    void Dispose() override;
    const std::string& Id() const { return mId; }
    std::string TextForm() const override { return "Script[" + mId + ":" + mLogIdentifier + "] "; }

    // ---- Called by the `ScriptManager` ----

    void Init(std::vector<Ref<ScriptFunctionLibrary>> libraries);
    // False if there is no such command. Errors during the command are logged.
    bool Run(std::string_view responseId, std::string_view block, std::string_view line, std::string_view cmd,
        std::span<const std::string_view> args);
    void Update(float dt);
    void OnPauseStateChanged(bool isPaused);
    void OnViewChangeInitiated(ViewType view);
    void SetAsDebugScriptInstance() { mIsDebugScript = true; }
    bool IsDebugScript() const { return mIsDebugScript; }  // `ScriptManager::HasRunningScript` ignores debug scripts

    // ---- Called by the libraries ----

    // If the server expects an answer to the current command, the answer is sent when `wait` has ended.
    void WaitFor(Ref<ScriptWait> wait);
    void SetNextSuspendTimeout(float seconds) { mTimeout = seconds, mTimeoutCall = {}; }  // 0 or less: no time limit
    void SetCanBePaused(bool value);
    bool IsPaused() const;
    // Finds an entity by its path, or by a name that a library defines. Null if there is none.
    Entity* GetEntity(std::string_view path) const;
    void LoadLibrary(std::string_view name);
    void UnloadLibrary(std::string_view name);
    template <class T> T* GetActiveLibrary() const {
        for (const Ref<ScriptFunctionLibrary>& library : mLibraries)
            if (T* found = dynamic_cast<T*>(library.Get())) return found;
        return nullptr;
    }
    ScriptInputLock& InputLock() const { return *mInputLock; }
    ScriptDialogs& Dialogs() const { return *mDialogs; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptInstance>();
    using Arguments = std::span<const std::string_view>;
    struct PendingScriptCall {
        explicit PendingScriptCall(Arguments words) : Words(words.begin(), words.end()) {}
        std::string TextForm() const;
        std::vector<std::string> Words;  // the name of the command, and its arguments
    };
    bool RunBuiltIn(std::string_view cmd, Arguments args);
    bool Execute(std::string_view cmd, Arguments args);
    void RunCall(std::string_view occasion, const PendingScriptCall& call);
    void EndWait();  // also sends the answer
    void ResumeServer();
    template <auto M, class... A> void Tell(A... values) {
        for (const Ref<ScriptFunctionLibrary>& library : std::vector(mLibraries)) (*library.*M)(values...);
    }

    std::string mId, mLogIdentifier;
    WeakRef<IScriptComms> mComms;
    std::vector<Ref<ScriptFunctionLibrary>> mLibraries;
    Ref<ScriptInputLock> mInputLock;
    Ref<ScriptDialogs> mDialogs;

    // Identifies the answer to the current command. Empty if the server doesn't expect an answer.
    std::string mRunningResponseId, mRunningCommand;
    Ref<ScriptWait> mWait;
    std::string mWaitResponseId, mWaitCommand;
    float mTimeout = -1;  // the time limit of the current or the next wait, in seconds
    std::optional<PendingScriptCall> mTimeoutCall;
    std::vector<PendingScriptCall> mRunOnResume, mRunOnEngineDestroy;
    bool mIsDebugScript = false;
    bool mCanBePaused = false;
};

// Waits until several objects exist, are active or are visible, depending on `Kind`. `ids` has the names of interface
// objects or the paths of entities, separated by commas.
class ScriptObjectWait : public ScriptWait {
public:
    enum class Kind { SCRIPT_OBJECTS, ACTIVE_SCRIPT_OBJECTS, VISIBLE_ENTITIES };
    ScriptObjectWait(const ScriptInstance& owner, std::string_view ids, Kind kind)
        : mOwner(&owner), mIds(ids), mKind(kind) {}
    void Update(float dt) override;
private:
    bool IsThere(std::string_view id) const;
    WeakRef<const ScriptInstance> mOwner;
    std::string mIds;
    Kind mKind;
};

}  // namespace qd
