// The activities of a building, such as an upgrade or a repair. The server starts and ends each by its tag. Each kind
// of activity has one of six priorities, and a building has at most one activity of each priority.
#pragma once
#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include <array>

namespace qd {

class ModuleController;
class ModuleStateManager;

// One activity, from its start to its end. Kinds of activities that differ only in their values share a class.
class State : public Disposable {
public:
    struct Kind {
        std::string_view Tag;
        int Priority;                // 0 to 5, where 0 is the highest
        std::string_view Look;       // how the building looks while no other activity has a higher priority
        std::string_view MenuState;  // chooses the building's menu while the building has power
        // the key of the building's value that says what the activity builds, repairs or researches
        std::string_view Subject = {};
        // The build queue of the base that the activity uses. "[KEY]" is replaced by a value of the building.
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
    // Called for each value that the server sends for the building, as the activity may need the value.
    virtual void OnValue(std::string_view /*name*/) {}
    void UpdateVisState() const;
protected:
    const Kind& mKind;
    ModuleController* OwnerModule() const { return mModule.Get(); }  // null once this activity is disposed
    Ref<Context> Node() const;                                       // the activity's own values in the data tree
    WeakRef<ModuleStateManager> mManager;
private:
    WeakRef<ModuleController> mModule;
};

// An activity that ends when its timer ends.
class ProgressState : public State {
public:
    using State::State;
    void Dispose() override;
    void OnInit(double duration, double completed, bool paused) override;
    void Refresh(double duration, double completed, bool paused) override;
    ProgressWithCostProcess* Process() const { return mProcess.Get(); }
    // The path of the timer's values in the data tree. Empty if no timer runs.
    const std::string& ProcessFullContextString() const { return mProcessFullContextStr; }
protected:
    virtual Ref<ProgressWithCostProcess> MakeProcess(ModuleController& module) const;
private:
    Ref<ProgressWithCostProcess> mProcess;
    std::string mProcessFullContextStr, mQueue;
};

// All activities of one building. The activity with the highest priority has the focus: it decides how the building
// looks. The activity that began last is the active one: players see its timer. When it ends, the activity with the
// focus becomes active. Any event handler may dispose the building. Main thread.
class ModuleStateManager : public Disposable {
    using Text = std::string_view;
public:
    static constexpr int PRIORITY_MAX = 5;
    static constexpr Text STATIC_PROCESS_PATH_REDIRECT = ">!/static.moduleState";

    explicit ModuleStateManager(ModuleController& module);
    void Start();
    void Dispose() override;
    ModuleController* OwnerModule() const { return mModule.Get(); }

    State* CurrentState() const;  // the activity whose timer players see; "idle" if there is none
    ProgressState* CurrentProgress() const { return dynamic_cast<ProgressState*>(CurrentState()); }
    State* Find(Text tag) const;
    bool HasFocus(const State& state) const { return mFocused.Get() == &state; }
    std::vector<Text> ModuleStateNames() const;  // tags, the highest priority first

    // Starts an activity and ends the one with the same priority. If `completed` is 1, the new activity ends at once.
    void AddActivity(Text tag, double duration, double completed, bool paused);
    enum class End { CANCELLED, COMPLETED };
    void RemoveActivity(Text tag, End end);
    void AccelerateActivity(Text tag, int remaining);  // `remaining` is in seconds; 0 completes the activity
    void HelpActivity(Text tag, int helped, int time);
    void OnValue(Text name);
    // true: timers run to their end, but don't complete their activities. Lessons that explain the timers need this.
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
