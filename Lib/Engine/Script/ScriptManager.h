#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include <deque>

namespace qd {

// The scripts that the server runs on this client: lessons and guided flows. It gives each line to its script, and
// holds the lines back while a popup has paused them. Made anew with each session. Main thread.
class ScriptManager : public Singleton<ScriptManager> {
public:
    static constexpr std::string_view CONTEXT_SCRIPT_ACTIVE = "dialog.scriptActive";
    void Init(IScriptComms& comms);  // once the data tree is there
    void Dispose() override;

    // Each script gets a new object of these classes: from its start on, or when it asks for the library.
    enum class Given { ALWAYS, ON_DEMAND };
    template <std::derived_from<ScriptFunctionLibrary>... T> void RegisterLibrary(std::string_view name, Given given) {
        AddLibrary({std::string(name), given, {+[] { return Ref<ScriptFunctionLibrary>(New<T>()); }...}});
    }
    // none for an unknown name
    std::vector<Ref<ScriptFunctionLibrary>> GetNewLibrary(std::string_view name, ScriptInstance& instance) const;

    bool Dispatch(Tokens line);  // true when the line was for scripts
    void Update(float dt);       // once a frame
    void OnViewChangeInitiated(ViewType view);
    void OnGameDisconnect();  // ends all scripts

    void Pause();  // call `UnPause` as often
    void UnPause();
    bool IsPaused() const { return mPausedCount > 0; }

    bool HasScripts() const { return !mAllScripts.empty(); }
    bool HasRunningScript() const;      // debug scripts don't count
    float TimeSinceLastScript() const;  // seconds; 0 while one runs
    Event<> OnActiveScriptsChanged;
    Event<> OnAllEnded;  // at the first update without any script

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
    void ResponseOnDebugDisplay() {}  // for a developer's tool of the server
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
