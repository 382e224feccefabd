#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include <deque>

namespace qd {

// Receives commands of the scripts that run on the server, such as tutorials, and passes them to the right
// `ScriptInstance`. While a popup pauses the scripts, commands are delayed. Each game session has its own manager. Main
// thread.
class ScriptManager : public Singleton<ScriptManager> {
public:
    static constexpr std::string_view CONTEXT_SCRIPT_ACTIVE = "dialog.scriptActive";
    void Init(IScriptComms& comms);  // call this once the data tree exists
    void Dispose() override;

    // Registers the classes of a library. Each script gets its own objects of them: with `ALWAYS` when it starts, with
    // `ON_DEMAND` when it asks for the library.
    enum class Given { ALWAYS, ON_DEMAND };
    template <std::derived_from<ScriptFunctionLibrary>... T> void RegisterLibrary(std::string_view name, Given given) {
        AddLibrary({std::string(name), given, {+[] { return Ref<ScriptFunctionLibrary>(New<T>()); }...}});
    }
    // Empty if there is no such library.
    std::vector<Ref<ScriptFunctionLibrary>> GetNewLibrary(std::string_view name, ScriptInstance& instance) const;

    bool Dispatch(Tokens line);  // true if the line was meant for scripts
    void Update(float dt);
    void OnViewChangeInitiated(ViewType view);
    void OnGameDisconnect();  // ends all scripts

    void Pause();  // scripts continue when `UnPause` has been called as often as `Pause`
    void UnPause();
    bool IsPaused() const { return mPausedCount > 0; }

    bool HasScripts() const { return !mAllScripts.empty(); }
    bool HasRunningScript() const;      // ignores debug scripts
    float TimeSinceLastScript() const;  // in seconds; 0 while a script is running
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
    void ResponseOnDebugDisplay() {}  // only developers' tools need this command
    bool Run(std::string_view id, std::string_view responseId, std::string_view blockName, std::string_view line,
        std::string_view cmd, const RestOfLine& args);
    ScriptInstance* Find(std::string_view id) const;
    void UpdateActiveContext();

    WeakRef<IScriptComms> mComms;
    std::vector<Library> mScriptLibraries;
    std::vector<Ref<ScriptInstance>> mAllScripts;
    std::deque<HeldLine> mCachedPauseCommands;
    int mPausedCount = 0;
    double mTimeStampOnLastScriptEnd = 0;
    bool mHadScripts = false;
};

}  // namespace qd
