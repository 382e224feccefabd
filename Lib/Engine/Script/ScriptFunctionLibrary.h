// The server runs scripts, such as the tutorial, which send commands to the client. A library defines commands by a
// table of names and methods, whose parameters are the arguments of the command:
//     ScriptCommands ArrowCommands::GetCommands() const {
//         static constexpr ScriptCommand COMMANDS[] = {
//             ScriptCommand::Of<&ArrowCommands::HideFootprint>("hideFootprint"),
//             ScriptCommand::Answered<&ArrowCommands::WaitForDialogClose>("waitForDialogClose"),
//         };
//         return COMMANDS;
//     }
//
// The server waits for an answer to each `Answered` command. If the command's method calls `Instance().WaitFor`, the
// answer is sent when that wait ends. Otherwise it is sent at the next update.
#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Process/Function.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class Entity;
class ScriptInstance;
enum class ViewType;

struct ScriptCommand {
    std::string_view Name;
    Function Run;
    std::span<const std::string_view> Parameters;
    enum class Answer { NEVER, ON_FAILURE, ALWAYS } Answers;

    template <auto M> static constexpr ScriptCommand Of(std::string_view name) {
        return {name, Function::Make<M>(), TYPES<M>, Answer::NEVER};
    }
    template <auto M> static constexpr ScriptCommand Answered(std::string_view name) {
        return {name, Function::Make<M>(), TYPES<M>, Answer::ALWAYS};
    }
    template <auto M> static constexpr ScriptCommand AnsweredOnFailure(std::string_view name) {
        return {name, Function::Make<M>(), TYPES<M>, Answer::ON_FAILURE};
    }
private:
    template <auto M> static constexpr auto TYPES = []<class... P>(std::tuple<P...>*) {
        return std::array<std::string_view, sizeof...(P)>{TypeName<std::decay_t<P>>()...};
    }(static_cast<ParametersOf<M>*>(nullptr));
};
using ScriptCommands = std::span<const ScriptCommand>;

// Base class for a group of commands. Each script has its own object of it. Main thread.
class ScriptFunctionLibrary : public Disposable {
public:
    virtual void Init(ScriptInstance& instance, std::string_view name);
    const std::string& Name() const { return mName; }
    virtual ScriptCommands GetCommands() const = 0;
    std::string TextForm() const override;  // the text with which each log line of this class begins

    virtual void OnSuspendClient() {}
    virtual void OnResumeServer() {}
    virtual void OnPauseStateChanged(bool /*isPaused*/) {}
    virtual void OnViewChangeInitiated(ViewType /*view*/) {}
    // For libraries that have their own names for entities. Null if `path` isn't such a name.
    virtual Entity* GetEntity(std::string_view /*path*/) { return nullptr; }

protected:
    ScriptInstance& Instance() const { return *mInstance; }
    // What `GetView` does if the current view isn't a `T`, besides returning null.
    enum class IfOtherView { SILENT, LOGGED };
    template <class T> T* GetView(IfOtherView ifOther) const {
        T* view = dynamic_cast<T*>(ISceneView::Current());
        if (!view && ifOther == IfOtherView::LOGGED) ReportView(TypeName<T>());
        return view;
    }
private:
    void ReportView(std::string_view expected) const;
    WeakRef<ScriptInstance> mInstance;
    std::string mName;
};

// Commands that every script can use.
class ScriptFunctionsCoreLibrary : public ScriptFunctionLibrary {
public:
    static constexpr std::string_view NAME = "core";
    ScriptCommands GetCommands() const override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptFunctionsCoreLibrary>();
    void LoadLibrary(std::string_view name);
    void UnloadLibrary(std::string_view name);
    void Ping() { Sleep(0); }
    void Sleep(float seconds);
    void SetNextCallTimeout(float seconds);
    void AlwaysEnableEntity(std::string_view ids);
    void ClearAlwaysEnabledEntities();
    void SetInputLockOnlyOnParent(std::string_view ids);
    void ClearInputParentLockRestriction();
    void LockInput(std::string_view ids);
    void LockInputAndChildren(std::string_view ids);
    void StopLockingInput();
    void LockAllInput();
    void EnableAutoLock();
    void DisableAutoLock();
    void NewContext(std::string_view path);
    void DeleteContext(std::string_view path);
    void SetContextString(std::string_view path, std::string_view text);
    void SetContextNumber(std::string_view path, float number);
    void SetContextInt(std::string_view path, int number);
    void SetCanBePaused(bool canBePaused);
    void SendSceneObjectScriptEvent(std::string_view id, std::string_view message);
    void LogRemote(std::string_view key, std::string_view message);
};

}  // namespace qd
