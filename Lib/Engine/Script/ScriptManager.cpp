/*
 * Routes the server's script lines to the `ScriptInstance` with the given id and keeps the list of
 * live scripts. `Dispatch` either holds a line back for a paused script or passes it to the
 * handler in `LINES`. Pauses are counted; the last `UnPause` first notifies the scripts and then
 * replays the held lines in order. Changes to the set of scripts go through `UpdateActiveContext`,
 * which publishes whether one is running. Loops that call into scripts use a copy of the list,
 * because a script can end meanwhile.
 */
#include "Lib/Engine/Script/ScriptManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

const LineTable<ScriptManager> ScriptManager::LINES{
    // a script has begun on the server
    LineTable<ScriptManager>::On<&ScriptManager::ResponseOnNewInstance>("nsc"),
    // it is a script for developers, which doesn't count as running
    LineTable<ScriptManager>::On<&ScriptManager::ResponseSetScriptAsDebug>("sdsc"),
    // the script is over
    LineTable<ScriptManager>::On<&ScriptManager::RemoveActiveScript>("rasc"),
    // has no effect, as it is meant for developers' tools
    LineTable<ScriptManager>::On<&ScriptManager::ResponseOnDebugDisplay>("scdd"),
    // runs the command CMD. A backtick begins each of its arguments, since these may contain commas
    LineTable<ScriptManager>::On<&ScriptManager::Run>("crs"),
};

void ScriptManager::Init(IScriptComms& comms) {
    mComms = &comms;
    RegisterLibrary<ScriptFunctionsCoreLibrary>(ScriptFunctionsCoreLibrary::NAME, Given::ALWAYS);
    // Sets the context item to 0 at the start, which is why the data tree has to exist.
    UpdateActiveContext();
}

void ScriptManager::AddLibrary(Library library) {
    const auto old = std::ranges::find(mScriptLibraries, library.Name, &Library::Name);
    // A library with a known name replaces the old one in its place, so the order in which scripts
    // search their libraries stays the same. Running scripts keep the objects they have.
    if (old == mScriptLibraries.end()) mScriptLibraries.push_back(std::move(library));
    else *old = std::move(library);
}

std::vector<Ref<ScriptFunctionLibrary>> ScriptManager::GetNewLibrary(
    std::string_view name, ScriptInstance& instance) const {
    std::vector<Ref<ScriptFunctionLibrary>> made;
    const auto library = std::ranges::find(mScriptLibraries, name, &Library::Name);
    if (library == mScriptLibraries.end()) return made;
    for (const auto make : library->Parts) made.push_back(make());
    // The script doesn't list these parts yet, so during `Init` they can't be found with
    // `GetActiveLibrary`.
    for (const Ref<ScriptFunctionLibrary>& part : made) part->Init(instance, name);
    return made;
}

// ---- Commands from the server ----

ScriptInstance* ScriptManager::Find(std::string_view id) const {
    const auto script = std::ranges::find(
        mAllScripts, id, [](const Ref<ScriptInstance>& each) -> std::string_view { return each->Id(); });
    return script == mAllScripts.end() ? nullptr : script->Get();
}

bool ScriptManager::Dispatch(Tokens line) {
    if (IsDisposed() || line.empty()) return false;
    // Only the end of a script and its commands are held back. Both have the script's id as their
    // second token. Other lines, such as the start of a script, take effect during a pause too.
    const ScriptInstance* script = IsPaused() && line.size() > 1 && (line[0] == "rasc" || line[0] == "crs")
        ? Find(line[1])
        : nullptr;
    // A script that can't be paused gets its commands even while others are paused.
    if (!script || !script->IsPaused()) return LINES.Dispatch(*this, line);
    log.Info("Caching server command for paused script.");
    // Copies the tokens, since they are views of text that may not last until `UnPause`.
    mCachedPauseCommands.emplace_back(line.begin(), line.end());
    return true;
}

void ScriptManager::ResponseOnNewInstance(std::string_view id) {
    log.Info("New script instance: ", id);
    // Ends an older script with the same id, so ids stay unique and `Find` is unambiguous.
    RemoveActiveScript(id);
    if (!mComms) return;
    const Ref<ScriptInstance> script = New<ScriptInstance>(id, *mComms);
    std::vector<Ref<ScriptFunctionLibrary>> libraries;
    for (const Library& library : mScriptLibraries)
        if (library.When == Given::ALWAYS)
            std::ranges::move(GetNewLibrary(library.Name, *script), std::back_inserter(libraries));
    mAllScripts.push_back(script);
    // Set here as well as in `Update`, so that `OnAllEnded` is raised even for a script that
    // starts and ends between two updates.
    mHadScripts = true;
    script->Init(std::move(libraries));
    UpdateActiveContext();
}

void ScriptManager::ResponseSetScriptAsDebug(std::string_view id) {
    if (ScriptInstance* script = Find(id)) script->SetAsDebugScriptInstance();
    // Marking a script as debug can change the result of `HasRunningScript`.
    UpdateActiveContext();
}

// Reading `line[1]` relies on `Dispatch`, which holds only lines with at least two tokens.
void ScriptManager::RemoveActiveScript(std::string_view id) {
    // Removes commands that are waiting for this script, since a later script could have the same id.
    std::erase_if(mCachedPauseCommands, [&](const HeldLine& line) { return line[1] == id; });
    if (const Ref<ScriptInstance> script = Find(id)) {
        // Taken off the list before `Dispose`, whose destroy calls can run commands. The local
        // reference keeps the object alive.
        std::erase(mAllScripts, script);
        script->Dispose();
        mTimeStampOnLastScriptEnd = TimeManager::GetTimeSeconds();
    }
    UpdateActiveContext();
}

bool ScriptManager::Run(std::string_view id, std::string_view responseId, std::string_view blockName,
    std::string_view line, std::string_view cmd, const RestOfLine& args) {
    std::vector<std::string_view> arguments;
    // Splits only at a comma followed by a backtick. The text "`a,`b,c" gives `a` and `b,c`. An
    // empty text gives one empty argument, so the list is never empty.
    std::string_view rest = args.Text;
    if (rest.starts_with('`')) rest.remove_prefix(1);
    for (size_t end = rest.find(",`"); end != rest.npos; end = rest.find(",`")) {
        arguments.push_back(rest.substr(0, end));
        rest.remove_prefix(end + 2);
    }
    arguments.push_back(rest);
    // The reference keeps the script alive if its own command ends it.
    if (const Ref<ScriptInstance> script = Find(id)) return script->Run(responseId, blockName, line, cmd, arguments);
    log.Error("Got script command but no script instance found. Id:", id, ", ResponseId:", responseId,
        ", BlockName:", blockName, ", Line:", line, ", Cmd:", cmd, ", Args:", args.Text);
    log.Remote("ERROR.ScriptManager.executeCommand",
        "Got script command but no script instance found. (See log for more info)");
    return false;
}

// ---- Frames and pauses ----

void ScriptManager::Update(float dt) {
    for (const Ref<ScriptInstance>& script : std::vector(mAllScripts))
        if (!script->IsDisposed()) script->Update(dt);
    // True only at the change from some scripts to none, so the event is raised once. If a new
    // script has started before this update, it isn't raised.
    if (std::exchange(mHadScripts, !mAllScripts.empty()) && mAllScripts.empty()) OnAllEnded.Raise();
}

void ScriptManager::OnViewChangeInitiated(ViewType view) {
    for (const Ref<ScriptInstance>& script : std::vector(mAllScripts)) script->OnViewChangeInitiated(view);
}

void ScriptManager::Pause() {
    // The count is raised inside this log call, so the line can't be removed on its own. `UnPause`
    // lowers it in the same way.
    log.Info("Paused Scripts PauseCalls[", ++mPausedCount, "]");
    // Scripts are told only about the first of several nested pauses.
    if (mPausedCount > 1) return;
    log.Info("Triggering Pause");
    for (const Ref<ScriptInstance>& script : std::vector(mAllScripts)) script->OnPauseStateChanged(true);
}

void ScriptManager::UnPause() {
    DebugUtils::Assert(mPausedCount > 0, "Tutorial unpaused more then the number of times it was paused.");
    // A surplus call is ignored, so the count never drops below 0.
    if (mPausedCount < 1) return;
    log.Info("Unpause Scripts PauseCalls[", --mPausedCount, "]");
    if (IsPaused()) return;
    log.Info("Triggering Unpause");
    // Scripts learn that the pause is over before they get the held commands.
    for (const Ref<ScriptInstance>& script : std::vector(mAllScripts)) script->OnPauseStateChanged(false);
    if (!mCachedPauseCommands.empty())
        log.Info("Running ", mCachedPauseCommands.size(), " cached commands for paused scripts");
    // A command can open another popup, which pauses the scripts again.
    while (!mCachedPauseCommands.empty() && !IsPaused()) {
        // Taken off the queue before it runs, since the command can change the queue, for example
        // by ending a script. If the scripts are paused again, the remaining lines wait, and new
        // ones queue up behind them.
        const HeldLine held = std::move(mCachedPauseCommands.front());
        mCachedPauseCommands.pop_front();
        const std::vector<std::string_view> line(held.begin(), held.end());
        log.Info("dispatchScript: [", JoinTokens(line), "]");
        try {
            Dispatch(line);
        } catch (const std::exception& error) {
            log.Remote("CRITICAL.ScriptManager.UnPause", "Failed processing paused message: ", JoinTokens(line),
                " Error: ", error);
        }
    }
}

// ---- Running scripts ----

bool ScriptManager::HasRunningScript() const {
    return std::ranges::any_of(mAllScripts, [](const Ref<ScriptInstance>& script) { return !script->IsDebugScript(); });
}

float ScriptManager::TimeSinceLastScript() const {
    // Until a script has ended, the time stamp is 0, so the result is the full time of the
    // `TimeManager`.
    return HasRunningScript() ? 0 : static_cast<float>(TimeManager::GetTimeSeconds() - mTimeStampOnLastScriptEnd);
}

void ScriptManager::UpdateActiveContext() {
    Context::Root().SetItem(CONTEXT_SCRIPT_ACTIVE, HasRunningScript() ? 1 : 0);
    // Raised at each call, even if the value is the same as before.
    OnActiveScriptsChanged.Raise();
}

// ---- Ending scripts ----

void ScriptManager::OnGameDisconnect() {
    mCachedPauseCommands.clear();
    // From now on `ResponseOnNewInstance` starts no scripts until `Init` provides a connection
    // again. The pause count stays, so each `Pause` still needs its `UnPause`.
    mComms = nullptr;
    if (mAllScripts.empty()) return;
    SafeDispose(mAllScripts);
    mTimeStampOnLastScriptEnd = TimeManager::GetTimeSeconds();
    UpdateActiveContext();
}

// Unlike `OnGameDisconnect`, this also forgets the registered libraries and doesn't publish the
// change.
void ScriptManager::Dispose() {
    Singleton::Dispose();
    SafeDispose(mAllScripts);
    mCachedPauseCommands.clear();
    mScriptLibraries.clear();
}

}  // namespace qd
