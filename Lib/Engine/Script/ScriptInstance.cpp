/*
 * Executes the commands of one server script and tells the server when to go on. `Run` notes the
 * response id, and `Execute` tries the built-in commands and then the libraries. A command that
 * takes time calls `WaitFor`, which moves the id to `mWait`. `Update` advances this wait, and once
 * it has finished or timed out, `ResumeServer` sends the answer and runs the stored resume calls.
 * Stored calls use `Execute` too, but without a response id, so they can't answer the server.
 */
#include "Lib/Engine/Script/ScriptInstance.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptManager.h"

namespace qd {

// `Run` turns this id into an empty one, which stands for "no answer expected" in the rest of the
// class.
constexpr std::string_view NO_RESPONSE = "-1";

ScriptInstance::ScriptInstance(std::string_view id, IScriptComms& comms)
    : mId(id), mComms(&comms), mInputLock(New<ScriptInputLock>(*this)), mDialogs(New<ScriptDialogs>(*this)) {}

void ScriptInstance::Init(std::vector<Ref<ScriptFunctionLibrary>> libraries) {
    mComms->SendClientScriptVersion(mId, CLIENT_SCRIPT_VER);
    mLibraries = std::move(libraries);
}

// ---- Commands ----

bool ScriptInstance::Run(
    std::string_view responseId, std::string_view block, std::string_view line, std::string_view cmd, Arguments args) {
    mLogIdentifier = std::string(block) + ":" + std::string(line);
    // The server repeats a command that isn't answered for a while. The answer is sent when `mWait` ends.
    if (mWait && responseId == mWaitResponseId && cmd == mWaitCommand) return true;
    // The new command still runs. If it waits as well, `WaitFor` first ends the old wait and sends
    // its answer.
    if (mWait) log.Fatal(this, "Received execute command but not waiting on server: ", cmd);
    mRunningResponseId = responseId == NO_RESPONSE ? std::string_view() : responseId;
    mRunningCommand = cmd;
    const bool isKnown = Execute(cmd, args);
    // An id that no `WaitFor` has taken is dropped here, and no answer is sent for it.
    mRunningResponseId.clear();
    return isKnown;
}

bool ScriptInstance::Execute(std::string_view cmd, Arguments args) {
    bool isAnswered = false;
    try {
        if (RunBuiltIn(cmd, args)) return true;
        // Iterates over a copy, since a command can load or unload libraries. The first library
        // that knows the command runs it.
        for (const Ref<ScriptFunctionLibrary>& library : std::vector(mLibraries)) {
            const ScriptCommands commands = library->GetCommands();
            const auto command = std::ranges::find(commands, cmd, &ScriptCommand::Name);
            if (command == commands.end()) continue;
            // Set before the command runs, so that the handler below can still answer if the
            // command throws.
            isAnswered = command->Answers == ScriptCommand::Answer::ALWAYS;
            const bool isAwaited = !mRunningResponseId.empty();
            command->Run.Invoke(*library, args);
            // `WaitFor` empties the response id, so an id that has disappeared shows that the
            // command has begun a wait.
            const bool hasWait = isAwaited && mRunningResponseId.empty();
            DebugUtils::Assert(command->Answers != ScriptCommand::Answer::NEVER || !hasWait,
                "A script doesn't expect an answer to ", cmd);
            // The server gets its answer at the next update, unless the command has begun to wait for something.
            if (isAnswered) WaitFor(nullptr);
            return true;
        }
    } catch (const std::exception& error) {
        log.Error(this, "Error while running command: ", cmd, ", Exception: ", error);
        // Without an answer the server's script would stay stuck. If the command had already begun
        // a wait, the id is gone and this does nothing.
        if (isAnswered) WaitFor(nullptr);
        return true;
    }
    log.Fatal(this, "Unknown command: ", cmd);
    return false;
}

bool ScriptInstance::RunBuiltIn(std::string_view cmd, Arguments args) {
    // Requires at least one word, because `TextForm` and `RunCall` read `Words[0]`. With too few
    // arguments the command counts as not built in.
    if (cmd == "callOnResume" && !args.empty()) mRunOnResume.emplace_back(args);
    else if (cmd == "callOnEngineDestroy" && !args.empty()) mRunOnEngineDestroy.emplace_back(args);
    else if (cmd == "clearCallOnEngineDestroy") mRunOnEngineDestroy.clear();
    else if (cmd == "setNextCallTimeoutOrCall" && args.size() > 1) {
        // The first argument is the limit in seconds, the rest is a call. `5`, `hide`, `panel`
        // gives a limit of 5 and later runs `hide` with `panel`.
        mTimeout = NumberOf<float>(args[0]);
        mTimeoutCall.emplace(args.subspan(1));
    } else return false;
    return true;
}

// For the words `hide`, `panel` and `2`, the result is `(hide "panel" "2")`.
std::string ScriptInstance::PendingScriptCall::TextForm() const {
    std::string text = "(" + Words[0];
    for (size_t i = 1; i < Words.size(); ++i) text += " \"" + Words[i] + "\"";
    return text + ")";
}

void ScriptInstance::RunCall(std::string_view occasion, const PendingScriptCall& call) {
    log.Info(this, "Running ", occasion, " call: ", call.TextForm());
    // Hides the id of the command in progress, so that the stored call can't use up its answer. It
    // is put back afterwards.
    const std::string awaited = std::exchange(mRunningResponseId, {});
    const std::vector<std::string_view> words(call.Words.begin(), call.Words.end());
    Execute(words[0], Arguments(words).subspan(1));
    mRunningResponseId = awaited;
}

// ---- Waiting ----

void ScriptInstance::WaitFor(Ref<ScriptWait> wait) {
    const std::string responseId = std::exchange(mRunningResponseId, {});
    // Only the first wait of a command gets the id. Later ones, and those of commands without an
    // answer, are disposed of at once.
    if (responseId.empty() || IsDisposed()) return wait ? wait->Dispose() : void();
    if (mWait) EndWait();
    // Null stands for a wait that is already over, so the answer goes out at the next `Update`.
    if (!wait) (wait = New<ScriptWait>())->Finish();
    mWait = wait;
    mWaitResponseId = responseId;
    mWaitCommand = mRunningCommand;
    Tell<&ScriptFunctionLibrary::OnSuspendClient>();
}

void ScriptInstance::Update(float dt) {
    if (!mWait || IsPaused()) return;
    // Holds the wait, because its `Update` can lead to another wait or end this script. The
    // comparison below then stops this method.
    const Ref<ScriptWait> wait = mWait;
    try {
        if (!wait->IsFinished()) wait->Update(dt);
    } catch (const std::exception& error) {
        log.Error(this, "Error while waiting: ", error);
        // A failed wait counts as finished, so the server isn't left waiting.
        wait->Finish();
    }
    if (mWait != wait) return;
    if (wait->IsFinished()) return ResumeServer();
    // Time only runs for waits that can time out. One update takes off at most 1 second, so after
    // a 5 second hitch a limit of 3 still has 2 left.
    if (mTimeout <= 0 || !wait->CanTimeOut() || (mTimeout -= std::min(dt, 1.f)) > 0) return;
    log.Info(this, "State ", TypeName(typeid(*wait)), " has timed out");
    wait->Dispose();
    if (const auto call = std::exchange(mTimeoutCall, {})) RunCall("time-out", *call);
    // The time-out call may have ended the script, and then there is nothing to resume.
    if (mWait == wait) ResumeServer();
}

void ScriptInstance::EndWait() {
    // The members are emptied first, so the wait is no longer current while it is disposed of and
    // answered.
    const Ref<ScriptWait> wait = std::exchange(mWait, nullptr);
    const std::string responseId = std::exchange(mWaitResponseId, {});
    wait->Dispose();
    if (!mComms) return;
    if (wait->Answer()) {
        log.Info(this, "Returning data to server: ", *wait->Answer());
        mComms->ReturnScriptVariable(mId, responseId, *wait->Answer());
    } else {
        log.Info(this, "Resuming execution on server");
        mComms->ResumeScript(mId, responseId);
    }
}

void ScriptInstance::ResumeServer() {
    // Locks before the answer is sent, so the player can't act between two steps of the script.
    if (mInputLock->AutoLock) mInputLock->LockAllInput();
    EndWait();
    Tell<&ScriptFunctionLibrary::OnResumeServer>();
    // Iterates over a copy, since a call can itself add to `mRunOnResume`.
    for (const PendingScriptCall& call : std::vector(mRunOnResume)) RunCall("resume", call);
    mRunOnResume.clear();
    // A time limit and its call hold for one wait only.
    SetNextSuspendTimeout(-1);
}

void ScriptObjectWait::Update(float) {
    if (std::ranges::all_of(Split(mIds, ','), [this](std::string_view id) { return IsThere(id); })) Finish();
}

bool ScriptObjectWait::IsThere(std::string_view id) const {
    const SceneObject* object = ScriptIDRegistry::Inst().GetObject(id);
    // For `VISIBLE_ENTITIES`, an interface object with this id is enough, even if inactive. Only
    // if there is none does an entity count, and it must not be hidden.
    if (object || mKind != Kind::VISIBLE_ENTITIES)
        return object && (mKind != Kind::ACTIVE_SCRIPT_OBJECTS || object->IsActiveInHierarchy());
    const Entity* entity = mOwner->GetEntity(id);
    return entity && !entity->IsHidden();
}

// ---- Pauses ----

void ScriptInstance::SetCanBePaused(bool value) {
    mCanBePaused = value;
    // The script ignored a pause that began earlier, so it is told about it now.
    if (IsPaused()) OnPauseStateChanged(true);
}

bool ScriptInstance::IsPaused() const { return mCanBePaused && ScriptManager::Inst().IsPaused(); }

void ScriptInstance::OnPauseStateChanged(bool isPaused) {
    if (!mCanBePaused) return;
    mDialogs->OnPauseStateChanged(isPaused);
    Tell<&ScriptFunctionLibrary::OnPauseStateChanged>(isPaused);
}

void ScriptInstance::OnViewChangeInitiated(ViewType view) { Tell<&ScriptFunctionLibrary::OnViewChangeInitiated>(view); }

// ---- Libraries ----

Entity* ScriptInstance::GetEntity(std::string_view path) const {
    if (path.empty()) return nullptr;
    // Names that a library defines take precedence over paths in the entity tree.
    for (const Ref<ScriptFunctionLibrary>& library : mLibraries)
        if (Entity* entity = library->GetEntity(path)) return entity;
    Entity* root = EntityManager::Inst().EntityRoot();
    return root ? root->FindChild(path) : nullptr;
}

void ScriptInstance::LoadLibrary(std::string_view name) {
    if (std::ranges::any_of(mLibraries, [&](const auto& library) { return library->Name() == name; })) return;
    const std::vector<Ref<ScriptFunctionLibrary>> made = ScriptManager::Inst().GetNewLibrary(name, *this);
    if (made.empty()) log.Error(this, "Unknown library: ", name);
    mLibraries.insert(mLibraries.end(), made.begin(), made.end());
}

void ScriptInstance::UnloadLibrary(std::string_view name) {
    std::vector<Ref<ScriptFunctionLibrary>> unloaded;
    for (const auto& library : mLibraries)
        if (library->Name() == name) unloaded.push_back(library);
    // Removed from the list before disposal, so that lookups and notifications no longer reach
    // these libraries.
    std::erase_if(mLibraries, [&](const auto& library) { return library->Name() == name; });
    SafeDispose(unloaded);
}

// ---- Ending the script ----

void ScriptInstance::Dispose() {
    if (IsDisposed()) return;
    // Must run while the libraries still exist, since they execute these calls. The exchange keeps
    // a nested `Dispose` from running them twice.
    for (const PendingScriptCall& call : std::exchange(mRunOnEngineDestroy, {})) RunCall("destroy", call);
    Disposable::Dispose();
    // Disposed of directly and not with `EndWait`, so the server gets no answer.
    SafeDispose(mWait);
    mInputLock->Dispose();
    SafeDispose(mLibraries);
    mDialogs->Dispose();
    mRunOnResume.clear();
}

}  // namespace qd
