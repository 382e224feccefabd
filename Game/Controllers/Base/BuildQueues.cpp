#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Modules/ModuleStateManager.h"

namespace qd {

static std::string QueuePath(std::string_view queue) {
    return std::string(BuildQueues::BUILD_QUEUE) + "." + std::string(queue);
}

BuildQueues::BuildQueues(BaseController& base) : mBase(base) {
    for (const Text queue : BaseNames::BUILD_QUEUES) Find(queue);
}

BuildQueues::Queue& BuildQueues::Find(Text queue) {
    const auto found = std::ranges::find(mCurrentBuildingModules, queue, &Queue::Name);
    return found != mCurrentBuildingModules.end()
        ? *found
        : mCurrentBuildingModules.emplace_back(Queue{std::string(queue), {}, {}});
}

void BuildQueues::WriteDefaults() const {
    for (const Queue& queue : mCurrentBuildingModules) CreateDefaultQueueContext(queue.Name);
}

void BuildQueues::CreateDefaultQueueContext(Text queue) {
    const Ref<Context> node = Context::Root().Get(QueuePath(queue));
    node->SetItem("type", "none");
    for (const Text key : {"contype", "buildingId", "building", "build"}) node->SetItem(key, "");
    node->SetItem("helpable", 1);
}

void BuildQueues::OnStartConstruction(ModuleController& module, const ProgressState& state, Text queue) {
    log.Info("OnStartConstruction for module ", module.Id(), ". State:", state.Tag(), ". Queue:", queue);
    const Context* from = module.CurrentContext();
    if (!from) return;
    if (from->Item("type.name").IsText() && from->Item("type.type").IsText()) {
        const Ref<Context> node = Context::Root().Get(QueuePath(queue));
        node->SetItem("type", from->GetValueOrElse("type.type", ""));
        node->SetItem("contype", state.Tag());
        node->SetItem("buildingId", module.Id());
        node->SetItem("building", ">/" + module.FullContextStr());
        node->SetItem("build", ">/" + state.ProcessFullContextString());
        node->SetItem("helpable", state.Tag() == "repairfleet" ? 0 : 1);
    }
    Queue& held = Find(queue);
    held.Holder = &module;
    held.Work = state.Process();
    mBase.HandleOnConstructionStateChange.Raise();
}

void BuildQueues::OnStopConstruction(ModuleController& module, Text queue) {
    log.Info("OnStopConstruction for module ", module.Id(), ". Queue:", queue);
    if (Queue& held = Find(queue); held.Holder.Hold().Get() == &module) {
        held.Holder = {};
        CreateDefaultQueueContext(queue);
    }
    mBase.HandleOnConstructionStateChange.Raise();
}

ModuleController* BuildQueues::GetCurrentBuildingModule(Text queue) const {
    const auto found = std::ranges::find(mCurrentBuildingModules, queue, &Queue::Name);
    ModuleController* module = found == mCurrentBuildingModules.end() ? nullptr : found->Holder.Hold().Get();
    return Disposable::IsAlive(module) ? module : nullptr;
}

Ref<ProgressWithCostProcess> BuildQueues::WorkIn(Text queue) const {
    const auto found = std::ranges::find(mCurrentBuildingModules, queue, &Queue::Name);
    Ref<ProgressWithCostProcess> work = GetCurrentBuildingModule(queue) ? found->Work.Hold() : nullptr;
    return work && !work->IsDisposed() ? work : nullptr;
}

std::string BuildQueues::TagOfWorkIn(Text queue) {
    return Context::Root().GetValueOrElse(QueuePath(queue) + ".contype", "");
}

ModuleController* BuildQueues::ShowWorkOf(Text queue) {
    ModuleController* module = GetCurrentBuildingModule(queue);
    if (!module) return nullptr;
    const Context* work = &module->Node();
    if (queue == BaseNames::BUILD_QUEUE_REPAIR)
        work = Context::Root().Exists("instances.fleet." + work->GetValueOrElse("repairing.Id", ""));
    UpdateActiveProcessRedirect(work, false);
    return module;
}

std::string BuildQueues::GetShortestQueue() const {
    std::string shortest;
    float best = std::numeric_limits<float>::infinity();
    for (const Queue& queue : mCurrentBuildingModules) {
        float remaining = 0;
        if (!GetCurrentBuildingModule(queue.Name)
            || !Context::Root().TryGetValue(QueuePath(queue.Name) + ".build.rem", remaining) || remaining >= best)
            continue;
        best = remaining;
        shortest = "/" + QueuePath(queue.Name) + ".build";
    }
    return shortest;
}

void BuildQueues::UpdateActiveProcessRedirect(const Context* process, bool forceBuilding) {
    constexpr Text REPAIR_FLEET = "repairfleet";
    auto* yard = mBase.GetMainBaseObject<ModuleController>(BaseNames::TAG_REPAIRYARD);
    Context* node = yard ? yard->CurrentContext() : nullptr;
    if (!process || !node || mActiveProcessUpdated || node->GetValueOrElse("repairing.state", "") != "repairing")
        return;
    const std::string callerTag = process->GetValueOrElse("activeProcess.tag", "");
    Text shown = REPAIR_FLEET, product = ".repairing";
    if (forceBuilding || callerTag != REPAIR_FLEET || node->GetValueOrElse("activeProcess.tag", "") == REPAIR_FLEET) {
        if (callerTag == REPAIR_FLEET && process->GetValueOrElse("Id", "") != yard->Id()) return;
        const std::vector<Text> tags = yard->GetAllActiveQueueNames();
        const auto other = std::ranges::find_if(
            tags, [&](Text tag) { return tag != yard->ActiveProcessTag() && tag != REPAIR_FLEET && tag != "idle"; });
        if (other == tags.end()) return;
        shown = *other;
        product = ".type";
    }
    if (!node->Exists(shown)) return;
    mActiveProcessUpdated = true;
    const std::string tag(shown), path = ">!/" + yard->FullContextStr();
    node->SetItem("activeProcess", path + "." + tag);
    yard->SetActiveProcessTag(tag);
    node->SetItem("product", path + std::string(product));
}

}  // namespace qd
