/*
 * Provides what command libraries share and the core commands, which are bound to script names by
 * one table. Most commands pass their arguments straight on: to the script's instance for
 * libraries, waits and pauses, to its input lock, or to the data tree at `Context::Root()`. `Init`
 * must run before any command that uses `Instance()`, since that dereferences the stored instance
 * without a check.
 */
#include "Lib/Engine/Script/ScriptFunctionLibrary.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include "Lib/Engine/Script/ScriptTriggers.h"

namespace qd {

void ScriptFunctionLibrary::Init(ScriptInstance& instance, std::string_view name) {
    mInstance = &instance;
    mName = name;
}

// Works without an instance too, so that log lines can be written before `Init` or after the
// instance has gone: a library named "core" then gives "Script[Null Instance] [core] ".
std::string ScriptFunctionLibrary::TextForm() const {
    return (mInstance ? mInstance->TextForm() : "Script[Null Instance] ") + "[" + mName + "] ";
}

void ScriptFunctionLibrary::ReportView(std::string_view expected) const {
    static constexpr Logger log = Log::GetLoggerForClass<ScriptFunctionLibrary>();
    const ISceneView* view = ISceneView::Current();
    // `typeid(*view)` names the actual class of the view rather than the interface. The test for
    // null must come first, because `typeid` throws on a dereferenced null pointer.
    log.Error(this, "Invalid view. Current view type: ", view ? TypeName(typeid(*view)) : "null",
        ", Expected View Type: ", expected);
}

ScriptCommands ScriptFunctionsCoreLibrary::GetCommands() const {
    using Core = ScriptFunctionsCoreLibrary;
    // Must be static, because the returned span points into it after the method has ended.
    // Parameter types are taken from each method's signature, so changing a signature also changes
    // the arguments that scripts must send. Entries made with `Of` send no answer even on failure;
    // a script that needs to know when a step is done can follow it with "ping".
    // "setContextNumber" and "setContextFloat" are two names for one method.
    static constexpr ScriptCommand COMMANDS[] = {
        ScriptCommand::Of<&Core::LoadLibrary>("loadLibrary"),
        ScriptCommand::Of<&Core::UnloadLibrary>("unloadLibrary"),
        ScriptCommand::Answered<&Core::Ping>("ping"),
        ScriptCommand::Answered<&Core::Sleep>("sleep"),
        ScriptCommand::Of<&Core::SetNextCallTimeout>("setNextCallTimeout"),
        ScriptCommand::Of<&Core::AlwaysEnableEntity>("alwaysEnableEntity"),
        ScriptCommand::Of<&Core::ClearAlwaysEnabledEntities>("clearAlwaysEnabledEntities"),
        ScriptCommand::Of<&Core::SetInputLockOnlyOnParent>("setInputLockOnlyOnParent"),
        ScriptCommand::Of<&Core::ClearInputParentLockRestriction>("clearInputParentLockRestriction"),
        ScriptCommand::Of<&Core::LockInput>("lockInput"),
        ScriptCommand::Of<&Core::LockInputAndChildren>("lockInputAndChildren"),
        ScriptCommand::Of<&Core::StopLockingInput>("stopLockingInput"),
        ScriptCommand::Of<&Core::LockAllInput>("lockAllInput"),
        ScriptCommand::Of<&Core::EnableAutoLock>("enableAutoLock"),
        ScriptCommand::Of<&Core::DisableAutoLock>("disableAutoLock"),
        ScriptCommand::Of<&Core::NewContext>("newContext"),
        ScriptCommand::Of<&Core::DeleteContext>("deleteContext"),
        ScriptCommand::Of<&Core::SetContextString>("setContextString"),
        ScriptCommand::Of<&Core::SetContextNumber>("setContextNumber"),
        ScriptCommand::Of<&Core::SetContextNumber>("setContextFloat"),
        ScriptCommand::Of<&Core::SetContextInt>("setContextInt"),
        ScriptCommand::Of<&Core::SetCanBePaused>("setCanBePaused"),
        ScriptCommand::Of<&Core::SendSceneObjectScriptEvent>("sendSceneObjectScriptEvent"),
        ScriptCommand::Of<&Core::LogRemote>("logRemote"),
    };
    return COMMANDS;
}

void ScriptFunctionsCoreLibrary::LoadLibrary(std::string_view name) { Instance().LoadLibrary(name); }

void ScriptFunctionsCoreLibrary::UnloadLibrary(std::string_view name) { Instance().UnloadLibrary(name); }

// The wait is what delays the answer to "sleep". `Ping` comes here with 0 seconds, so its answer
// is also tied to a wait.
void ScriptFunctionsCoreLibrary::Sleep(float seconds) { Instance().WaitFor(New<ScriptSleep>(seconds)); }

void ScriptFunctionsCoreLibrary::SetNextCallTimeout(float seconds) { Instance().SetNextSuspendTimeout(seconds); }

void ScriptFunctionsCoreLibrary::SetCanBePaused(bool canBePaused) { Instance().SetCanBePaused(canBePaused); }

void ScriptFunctionsCoreLibrary::AlwaysEnableEntity(std::string_view ids) {
    Instance().InputLock().SetAlwaysEnableEntities(ids);
}

// Clearing is the same call as setting, with an empty list of ids.
void ScriptFunctionsCoreLibrary::ClearAlwaysEnabledEntities() { Instance().InputLock().SetAlwaysEnableEntities({}); }

void ScriptFunctionsCoreLibrary::SetInputLockOnlyOnParent(std::string_view ids) {
    Instance().InputLock().SetInputLockOnlyOnParents(ids);
}

void ScriptFunctionsCoreLibrary::ClearInputParentLockRestriction() {
    Instance().InputLock().ClearInputParentLockRestriction();
}

// Differs from `LockInputAndChildren` only in the last argument, which selects the entities alone
// or all that is below them.
void ScriptFunctionsCoreLibrary::LockInput(std::string_view ids) {
    Instance().InputLock().LockInputToEntityObject(ids, ScriptInputLock::Of::ENTITIES);
}

void ScriptFunctionsCoreLibrary::LockInputAndChildren(std::string_view ids) {
    Instance().InputLock().LockInputToEntityObject(ids, ScriptInputLock::Of::ALL_BELOW);
}

void ScriptFunctionsCoreLibrary::StopLockingInput() { Instance().InputLock().StopLockingInput(); }

void ScriptFunctionsCoreLibrary::LockAllInput() { Instance().InputLock().LockAllInput(); }

// Only sets a flag; a lock that is already in place is neither added to nor removed here.
void ScriptFunctionsCoreLibrary::EnableAutoLock() { Instance().InputLock().AutoLock = true; }

void ScriptFunctionsCoreLibrary::DisableAutoLock() { Instance().InputLock().AutoLock = false; }

// The result of `Get` is dropped: the call is made only for its effect on the tree.
void ScriptFunctionsCoreLibrary::NewContext(std::string_view path) { Context::Root().Get(path); }

void ScriptFunctionsCoreLibrary::DeleteContext(std::string_view path) { Context::Root().ClearData(path); }

void ScriptFunctionsCoreLibrary::SetContextString(std::string_view path, std::string_view text) {
    Context::Root().SetItem(path, text);
}

void ScriptFunctionsCoreLibrary::SetContextNumber(std::string_view path, float number) {
    Context::Root().SetItem(path, number);
}

// Separate from `SetContextNumber` so that the value never passes through a float, which can't
// hold every large int: 16777217 would become 16777216.
void ScriptFunctionsCoreLibrary::SetContextInt(std::string_view path, int number) {
    Context::Root().SetItem(path, number);
}

void ScriptFunctionsCoreLibrary::SendSceneObjectScriptEvent(std::string_view id, std::string_view message) {
    SceneObject* object = ScriptIDRegistry::Inst().GetObject(id);
    if (!object) return log.Error(this, "Unable to find game object: ", id);
    // Receivers are asked in turn until one returns true, and later ones don't see the message. A
    // receiver that returns false lets the search go on, and the warning below appears only if all
    // of them did.
    for (IScriptMessageReciever* reciever : object->GetAll<IScriptMessageReciever>())
        if (reciever->OnScriptMessage(message)) return;
    log.Warn(this, "Nothing processed event: ", message, ". Looking for: ", id);
}

void ScriptFunctionsCoreLibrary::LogRemote(std::string_view key, std::string_view message) {
    // The prefix keeps keys from scripts apart from others: "shop" is sent as "SCRIPT.shop".
    log.Remote("SCRIPT." + std::string(key), message);
}

}  // namespace qd
