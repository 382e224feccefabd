#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include <deque>

namespace qd {

// The scripts that the server runs on this client: lessons and guided flows. It passes each line to its script. While a
// popup pauses the scripts, it holds the lines back. Each session has a new instance. Main thread.
class ScriptManager : public Singleton<ScriptManager> {
public:
    static constexpr std::string_view CONTEXT_SCRIPT_ACTIVE = "dialog.scriptActive";
    void Init(IScriptComms& comms);  // call it once the data tree exists
    void Dispose() override;

    // Each script gets new objects of these classes. ALWAYS: when the script starts. ON_DEMAND: when the script asks
    // for the library.
    enum class Given { ALWAYS, ON_DEMAND };
    template <std::derived_from<ScriptFunctionLibrary>... T> void RegisterLibrary(std::string_view name, Given given) {
        AddLibrary({std::string(name), given, {+[] { return Ref<ScriptFunctionLibrary>(New<T>()); }...}});
    }
    // none for an unknown name
    std::vector<Ref<ScriptFunctionLibrary>> GetNewLibrary(std::string_view name, ScriptInstance& instance) const;

    bool Dispatch(Tokens line);  // true if the line was meant for scripts
    void Update(float dt);       // once a frame
    void OnViewChangeInitiated(ViewType view);
    void OnGameDisconnect();  // ends all scripts

    void Pause();  // each call needs a call of `UnPause`
    void UnPause();
    bool IsPaused() const { return mPausedCount > 0; }

    bool HasScripts() const { return !mAllScripts.empty(); }
    bool HasRunningScript() const;      // debug scripts don't count
    float TimeSinceLastScript() const;  // in seconds; 0 while a script runs
    Event<> OnActiveScriptsChanged;
    Event<> OnAllEnded;  // raised at the first update without scripts

private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptManager>();
    static const LineTable<ScriptManager> LINES;
    using HeldLine = std::vector<std::string>;
    struct Library {
        std::string Name;
        Given When;
        std::vector<Ref<ScriptFunctionLibrary> (*)()> Parts;
    };
    void AddLibrary(Library library);
    void ResponseOnNewInstance(std::string_view id);
    void ResponseSetScriptAsDebug(std::string_view id);
    void RemoveActiveScript(std::string_view id);
    void ResponseOnDebugDisplay() {}  // only a developer's tool of the server needs this line
    bool Run(std::string_view id, std::string_view responseId, std::string_view blockName, std::string_view line,
        std::string_view cmd, const RestOfLine& args);
    ScriptInstance* Find(std::string_view id) const;
    void UpdateActiveContext();

    WeakRef<IScriptComms> mComms;
    std::vector<Library> mScriptLibraries;
    std::vector<Ref<ScriptInstance>> mAllScripts;  // in the order in which they came
    std::deque<HeldLine> mCachedPauseCommands;
    int mPausedCount = 0;
    double mTimeStampOnLastScriptEnd = 0;
    bool mHadScripts = false;
};

}  // namespace qd
