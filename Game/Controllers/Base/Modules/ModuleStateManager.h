// The activities of a module, such as an upgrade or a repair. The server starts and ends each by its tag. A module has
// at most one activity of each of the six priorities.
#pragma once
#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include <array>

namespace qd {

class ModuleController;
class ModuleStateManager;

// One activity, from the line that starts it to its end. Kinds of activities that differ only in values are rows of the
// table in the source file.
class State : public Disposable {
public:
    struct Kind {
        std::string_view Tag;
        int Priority;                   // 0 to 5, where 0 is the highest
        std::string_view Look;          // the module's "visstate" while this activity has the focus
        std::string_view MenuState;     // the state of the context menu while the module has power
        std::string_view Subject = {};  // the key, below the module's node, of the object on which the activity works
        // the build queue of the base that the activity uses; "[KEY]" stands for a value of the module
        std::string_view Queue = {};
        Ref<State> (*Make)(const Kind& kind, ModuleStateManager& manager) = nullptr;
    };
    State(const Kind& kind, ModuleStateManager& manager);
    void Dispose() override;

    std::string_view Tag() const { return mKind.Tag; }
    int Priority() const { return mKind.Priority; }
    std::string_view ProcessContext() const { return mKind.Subject; }
    virtual std::string_view VisState() const { return mKind.Look; }
    virtual std::string_view GetCurrentContextMenuState() const;

    // `duration` is in seconds, `completed` from 0 to 1. `paused`: the server has stopped the activity for now.
    virtual void OnInit(double /*duration*/, double /*completed*/, bool /*paused*/) {}
    virtual void Refresh(double /*duration*/, double /*completed*/, bool /*paused*/) {}
    // called for each value that the server sends for the module, as the activity may have waited for it
    virtual void OnValue(std::string_view /*name*/) {}
    void UpdateVisState() const;
protected:
    const Kind& mKind;
    ModuleController* OwnerModule() const { return mModule.Get(); }  // null once this activity is disposed
    Ref<Context> Node() const;  // the child of the module's node that has this activity's tag as its key
    WeakRef<ModuleStateManager> mManager;
private:
    WeakRef<ModuleController> mModule;
};

// An activity with a timer that ends it.
class ProgressState : public State {
public:
    using State::State;
    void Dispose() override;
    void OnInit(double duration, double completed, bool paused) override;
    void Refresh(double duration, double completed, bool paused) override;
    ProgressWithCostProcess* Process() const { return mProcess.Get(); }
    // the timer's node; empty when none runs
    const std::string& ProcessFullContextString() const { return mProcessFullContextStr; }
protected:
    virtual Ref<ProgressWithCostProcess> MakeProcess(ModuleController& module) const;
private:
    Ref<ProgressWithCostProcess> mProcess;
    std::string mProcessFullContextStr, mQueue;
};

// The activities of one module. The activity with the highest priority has the focus: it decides how the module looks.
// The module also shows the timer of one activity, the active one. That is the last one that has begun, and after its
// end the one with the focus. Any event may dispose the module. Main thread.
class ModuleStateManager : public Disposable {
    using Text = std::string_view;
public:
    static constexpr int PRIORITY_MAX = 5;
    static constexpr Text STATIC_PROCESS_PATH_REDIRECT = ">!/static.moduleState";

    explicit ModuleStateManager(ModuleController& module);
    void Start();  // begins with the activity "idle"
    void Dispose() override;
    ModuleController* OwnerModule() const { return mModule.Get(); }

    State* CurrentState() const;  // the active one; if there is none, "idle"
    ProgressState* CurrentProgress() const { return dynamic_cast<ProgressState*>(CurrentState()); }
    State* Find(Text tag) const;
    bool HasFocus(const State& state) const { return mFocused.Get() == &state; }
    std::vector<Text> ModuleStateNames() const;  // tags, by priority

    // Starts an activity, and ends another one of the same priority. An activity that is already complete begins and
    // ends at once.
    void AddActivity(Text tag, double duration, double completed, bool paused);
    enum class End { CANCELLED, COMPLETED };
    void RemoveActivity(Text tag, End end);
    void AccelerateActivity(Text tag, int remaining);  // seconds; 0 completes it
    void HelpActivity(Text tag, int helped, int time);
    void OnValue(Text name);  // the server has sent a value of the module
    // With true, timers run to their end but don't complete their activities. Scripts that explain the timers need
    // this.
    void DisableProgressCompleteAndReset(bool disabled);
private:
    static constexpr Logger log = Log::GetLoggerForClass<ModuleStateManager>();
    static const State::Kind KINDS[];
    void Complete(Text tag) { RemoveActivity(tag, End::COMPLETED); }
    State* FirstHeld() const;
    void MoveFocus();
    void SetActiveProcess(State* state);
    void SetProcessProductRedirect(State* state);
    void LogStates() const;
    friend class ProgressState;

    WeakRef<ModuleController> mModule;
    std::array<Ref<State>, PRIORITY_MAX + 1> mStates;
    Ref<State> mFocused;
};

}  // namespace qd
