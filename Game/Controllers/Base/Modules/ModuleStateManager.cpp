#include "Game/Controllers/Base/Modules/ModuleStateManager.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

// ---- State ----

State::State(const Kind& kind, ModuleStateManager& manager)
    : mKind(kind), mManager(&manager), mModule(manager.OwnerModule()) {}

void State::Dispose() {
    Disposable::Dispose();
    mManager = nullptr;
    mModule = nullptr;
}

Ref<Context> State::Node() const {
    const ModuleController* module = OwnerModule();
    return module && module->CurrentContext() ? module->CurrentContext()->Get(Tag()) : nullptr;
}

void State::UpdateVisState() const {
    if (const ModuleController* module = OwnerModule(); module && module->CurrentContext())
        module->CurrentContext()->SetItem("visstate", VisState());
}

std::string_view State::GetCurrentContextMenuState() const {
    const ModuleController* module = OwnerModule();
    if (!module) return {};
    if (!BaseQueueAgent::IsPowered(*module)) return "unpowered";
    return mKind.MenuState == "normal" && module->IsMaxLevel() ? "normalmax" : mKind.MenuState;
}

// ---- ProgressState ----

void ProgressState::OnInit(double duration, double completed, bool paused) {
    const Ref<ModuleController> module = OwnerModule();
    const Ref<Context> node = Node();
    if (!node) return;
    mProcessFullContextStr = module->FullContextStr() + "." + std::string(Tag());
    node->SetItem("tag", Tag());
    node->SetItem("paused", paused ? 1 : 0);
    const Ref<ProgressWithCostProcess> process = MakeProcess(*module);
    mProcess = process;
    process->Init(Call::Make<&ModuleStateManager::Complete>(mManager.Get(), Tag()), duration, completed, node);
    process->Pause(paused);
    if (process->IsDisposed()) return;
    Scheduler::Inst().Register(process);

    bool isIncomplete = false;
    const std::string queue = module->Node().Process(mKind.Queue, isIncomplete);
    // A laboratory without a field of research uses no queue.
    if (queue.empty() || isIncomplete) return;
    mQueue = queue;
    module->OnStartConstruction(*this, queue);
}

void ProgressState::Refresh(double duration, double completed, bool paused) {
    if (const Ref<Context> node = Node()) node->SetItem("paused", paused ? 1 : 0);
    if (const Ref<ProgressWithCostProcess> process = mProcess) {
        process->Pause(paused);
        process->Reset(duration, completed, ProgressProcess::IfComplete::CALL_NOW);
    }
}

Ref<ProgressWithCostProcess> ProgressState::MakeProcess(ModuleController&) const {
    return New<ProgressWithCostProcess>();
}

void ProgressState::Dispose() {
    const Ref<ModuleController> module = OwnerModule();
    State::Dispose();
    SafeDispose(mProcess);
    if (!module) return;
    if (module->CurrentContext()) module->CurrentContext()->ClearData(Tag());
    if (!mQueue.empty()) module->OnStopConstruction(std::exchange(mQueue, {}));
}

namespace {

class RepairingFleetState : public ProgressState {
    using ProgressState::ProgressState;

    Ref<ProgressWithCostProcess> MakeProcess(ModuleController& module) const override {
        return New<RepairFleet>(&module.Node());
    }

    void OnValue(std::string_view name) override {
        const auto process = dynamic_cast<RepairFleet*>(Process());
        if (process && name == "repairs" && process->AwaitsShips())
            process->Reset(process->Duration(), process->Progress());
    }
};

// A damaged building. Its timer doesn't run until the server starts the repair.
class RepairingState : public ProgressState {
    using ProgressState::ProgressState;

    Ref<ProgressWithCostProcess> MakeProcess(ModuleController& module) const override {
        return New<RepairProcess>(&module.Node());
    }

    std::string_view VisState() const override { return mRepairsStarted ? mKind.Look : "normal"; }

    std::string_view GetCurrentContextMenuState() const override { return mKind.MenuState; }

    void OnInit(double duration, double completed, bool paused) override {
        mRepairsStarted = completed > 0 || !paused;
        ProgressState::OnInit(duration, completed, paused);
    }

    void Refresh(double duration, double completed, bool paused) override {
        ProgressState::Refresh(duration, completed, paused);
        if (mRepairsStarted || (completed <= 0 && paused) || IsDisposed()) return;
        mRepairsStarted = true;
        if (!mManager->HasFocus(*this)) return;
        UpdateVisState();
        if (const Ref<ModuleController> module = OwnerModule()) module->StateChanged();
    }

    void OnValue(std::string_view name) override {
        if (auto* process = dynamic_cast<RepairProcess*>(Process()); process && name == "health") process->ReadHealth();
    }

    bool mRepairsStarted = false;
};

// A building that produces something. It fills its own storage, and stays in this state while the storage is full.
class GeneratingState : public State {
    using State::State;

    std::string_view VisState() const override { return mProcess ? mKind.Look : "prodfull"; }

    std::string_view GetCurrentContextMenuState() const override {
        const ModuleController* module = OwnerModule();
        if (!module || !module->IsPowered()) return State::GetCurrentContextMenuState();
        if (!mProcess) return module->IsMaxLevel() ? "resfullmax" : "resfull";
        if (module->Node().GetValueOrElse("prodlim", 0) == 1) return module->IsMaxLevel() ? "reslimmax" : "reslim";
        return State::GetCurrentContextMenuState();
    }

    void OnInit(double duration, double completed, bool paused) override { Fill(duration, completed, paused); }

    void Refresh(double duration, double completed, bool paused) override {
        const bool wasFull = !mProcess;
        Fill(duration, completed, paused);
        if (const Ref<ModuleController> module = OwnerModule(); module && wasFull != !mProcess) module->StateChanged();
    }

    void OnValue(std::string_view name) override {
        if (name == "cargo_capacity" && mAwaitsCapacity) Refresh(mDuration, mCompleted, mIsPaused);
    }

    void Fill(double duration, double completed, bool paused) {
        const Ref<ModuleController> module = OwnerModule();
        const Ref<Context> node = Node();
        if (!node) return;
        SafeDispose(mProcess);
        node->SetItem("paused", paused ? 1 : 0);
        const float capacity = module->Node().GetValueOrElse("cargo_capacity", 0.f);
        mAwaitsCapacity = capacity <= 0;
        mDuration = duration, mCompleted = completed, mIsPaused = paused;
        if (capacity > 0) {
            // the mine's own rate, which replaces the usual rate of its type
            if (duration > 0) node->SetItem("hourly", ToInt(std::round(capacity * 3600 / duration)));
            const Ref<ProgressProcess> process = module->MakeProduction();
            process->Init(completed < 1 ? Call::Make<&GeneratingState::OnProductionFull>(this) : nullptr, duration,
                completed, node);
            process->Pause(paused);
            if (completed < 1 && !IsDisposed()) {
                mProcess = process;
                Scheduler::Inst().Register(process);
            } else process->Dispose();
        }
        ShowProduction();
    }

    void OnProductionFull() {
        SafeDispose(mProcess);
        ShowProduction();
        if (const Ref<ModuleController> module = OwnerModule()) module->StateChanged();
    }

    void ShowProduction() {
        if (const Ref<Context> node = Node()) node->SetItem("full", mProcess ? 0 : 1);
        if (const Ref<ModuleController> module = OwnerModule())
            module->OnProductionChanged(mProcess && !mProcess->IsPaused());
        if (!IsDisposed() && mManager->HasFocus(*this)) UpdateVisState();
    }

    void Dispose() override {
        State::Dispose();
        SafeDispose(mProcess);
    }

    Ref<ProgressProcess> mProcess;  // null while the storage is full
    double mDuration = 0, mCompleted = 0;
    bool mIsPaused = false, mAwaitsCapacity = false;
};

template <class T> Ref<State> Make(const State::Kind& kind, ModuleStateManager& manager) {
    return New<T>(kind, manager);
}

}  // namespace

// ---- ModuleStateManager ----

const State::Kind ModuleStateManager::KINDS[] = {
    {"repair", 1, "repairing", "damaged", "type", {}, &Make<RepairingState>},
    {"dying", 1, "normal", "", {}, {}, &Make<State>},
    {"unpow", 2, "normal", "unpowered", {}, {}, &Make<ProgressState>},
    {"build", 3, "building", "accel", "type", "build", &Make<ProgressState>},
    {"upgrade", 3, "building", "accel", "type.upgradesTo", "build", &Make<ProgressState>},
    {"concomp", 3, "building", "accel", "type", "edit", &Make<ProgressState>},
    {"conship", 3, "active", "buildaccel", "constructing", "shipconstruction", &Make<ProgressState>},
    {"refitship", 3, "active", "buildaccel", "constructing", "shipconstruction", &Make<ProgressState>},
    {"research", 3, "active", "buildaccel", "researching", "research_[type.techType]", &Make<ProgressState>},
    {"craft", 3, "active", "craft", "crafting", "craft", &Make<ProgressState>},
    {"repairfleet", 4, "active", "accel", "repairing", "repair", &Make<RepairingFleetState>},
    {"prod", 4, "normal", "normal", {}, {}, &Make<GeneratingState>},
    {"idle", PRIORITY_MAX, "normal", "normal", {}, {}, &Make<State>},
};

ModuleStateManager::ModuleStateManager(ModuleController& module) : mModule(&module) {}

void ModuleStateManager::Start() {
    const State::Kind& idle = std::end(KINDS)[-1];
    mStates[PRIORITY_MAX] = mFocused = idle.Make(idle, *this);
    SetActiveProcess(mFocused.Get());
    mModule->StateChanged();
}

void ModuleStateManager::Dispose() {
    Disposable::Dispose();
    mFocused = nullptr;
    for (Ref<State>& state : mStates) SafeDispose(state);
    mModule = nullptr;
}

State* ModuleStateManager::FirstHeld() const {
    const auto found = std::ranges::find_if(mStates, &Ref<State>::Get);
    return found == mStates.end() ? nullptr : found->Get();
}

State* ModuleStateManager::Find(Text tag) const {
    const auto found = std::ranges::find_if(
        mStates, [&](const Ref<State>& state) { return state && state->Tag() == tag; });
    return found == mStates.end() ? nullptr : found->Get();
}

State* ModuleStateManager::CurrentState() const {
    const auto found = std::ranges::find_if(mStates, [this](const Ref<State>& state) {
        return state && mModule && (state->Tag() == "idle" || state->Tag() == mModule->ActiveProcessTag());
    });
    return found == mStates.end() ? nullptr : found->Get();
}

std::vector<std::string_view> ModuleStateManager::ModuleStateNames() const {
    std::vector<Text> names;
    for (const Ref<State>& state : mStates)
        if (state) names.push_back(state->Tag());
    return names;
}

void ModuleStateManager::AddActivity(Text tag, double duration, double completed, bool paused) {
    completed = duration > 0 ? std::clamp(completed, 0.0, 1.0) : 1;
    if (const Ref<State> held = Find(tag)) {
        if (completed >= 1 && dynamic_cast<ProgressState*>(held.Get()))
            log.Error("Building ", mModule->Id(), " Cannot complete activity on refresh: ", tag);
        else held->Refresh(duration, completed, paused);
        return;
    }
    const auto kind = std::ranges::find(KINDS, tag, &State::Kind::Tag);
    if (kind == std::end(KINDS)) return log.Error("Building ", mModule->Id(), " Unknown Activity: ", tag);
    // Activities with the same priority replace each other. If another activity replaces the construction, the building
    // is finished.
    if (const Ref<State> replaced = mStates[static_cast<size_t>(kind->Priority)])
        RemoveActivity(replaced->Tag(), replaced->Tag() == "build" ? End::COMPLETED : End::CANCELLED);
    if (IsDisposed()) return;
    const Ref<State> state = kind->Make(*kind, *this);
    // an event handler may have started another activity meanwhile
    if (const Ref<State> another = std::exchange(mStates[static_cast<size_t>(kind->Priority)], state))
        another->Dispose();
    if (state->IsDisposed()) return;
    if (completed >= 1 && dynamic_cast<ProgressState*>(state.Get())) return RemoveActivity(tag, End::COMPLETED);
    state->OnInit(duration, completed, paused);
    if (!state->IsDisposed()) MoveFocus();
    if (state->IsDisposed()) return;
    SetActiveProcess(state.Get());
    SetProcessProductRedirect(state.Get());
    LogStates();
    mModule->StateChanged();
}

void ModuleStateManager::RemoveActivity(Text tag, End end) {
    const std::string ended(tag);  // a copy, as `tag` may belong to the activity that is removed here
    log.Info("Building ", mModule->Id(), end == End::COMPLETED ? " Completing" : " Cancelling", " Activity: ", ended);
    const Ref<ModuleController> module = mModule.Get();
    if (const Ref<State> removed = Find(ended)) {
        mStates[static_cast<size_t>(removed->Priority())] = nullptr;
        MoveFocus();
        removed->Dispose();
    }
    if (IsDisposed()) return;
    SetActiveProcess(FirstHeld());
    SetProcessProductRedirect(CurrentState());
    LogStates();
    module->StateChanged();
    if (!IsDisposed()) module->OnActivityRemoved.Raise(ended, end == End::COMPLETED);
}

void ModuleStateManager::MoveFocus() {
    const Ref<State> next = FirstHeld();
    if (std::exchange(mFocused, next) != next && next) next->UpdateVisState();
}

void ModuleStateManager::SetActiveProcess(State* state) {
    Context& node = mModule->Node();
    if (const auto* progress = dynamic_cast<ProgressState*>(state)) {
        node.SetItem("activeProcess", ">!/" + progress->ProcessFullContextString());
        mModule->SetActiveProcessTag(progress->Tag());
    } else {
        node.SetItem("activeProcess", STATIC_PROCESS_PATH_REDIRECT);
        mModule->SetActiveProcessTag(node.GetValueOrElse("type.tag", "") == "Production" ? "prod" : "idle");
    }
}

void ModuleStateManager::SetProcessProductRedirect(State* state) {
    if (CurrentProgress() && state && !state->ProcessContext().empty())
        mModule->Node().SetItem(
            "product", ">/" + mModule->FullContextStr() + "." + std::string(state->ProcessContext()));
}

void ModuleStateManager::AccelerateActivity(Text tag, int remaining) {
    const Ref<State> state = Find(tag);
    const auto* progress = dynamic_cast<ProgressState*>(state.Get());
    if (!progress || !progress->Process()) return;
    const double duration = progress->Process()->Duration();
    state->Refresh(duration, duration > 0 ? std::clamp(1 - remaining / duration, 0.0, 1.0) : 1, false);
}

void ModuleStateManager::HelpActivity(Text tag, int helped, int time) {
    if (const Ref<State> state = Find(tag))
        if (const auto* progress = dynamic_cast<ProgressState*>(state.Get()); progress && progress->Process())
            progress->Process()->Help(helped, time);
}

void ModuleStateManager::OnValue(Text name) {
    for (const Ref<State>& state : std::array(mStates))
        if (state && !state->IsDisposed()) state->OnValue(name);
}

void ModuleStateManager::DisableProgressCompleteAndReset(bool disabled) {
    for (const Ref<State>& state : std::array(mStates)) {
        const auto* progress = dynamic_cast<ProgressState*>(state.Get());
        const Ref<ProgressWithCostProcess> process = progress ? progress->Process() : nullptr;
        if (!process) continue;
        process->DisableCompleteAndReset(disabled);
        // The timer may have run out meanwhile. The scheduler has then removed it, so it is added again.
        if (!disabled) Scheduler::Inst().Register(process);
    }
}

void ModuleStateManager::LogStates() const {
    if (!Log::HasTargets()) return;
    std::string states;
    for (Text name : ModuleStateNames()) states += " " + std::string(name);
    log.Info("Building ", mModule->Id(), " States:", states);
}

}  // namespace qd
