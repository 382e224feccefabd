#include "Game/Controllers/Base/TimeTokens.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Controllers/ViewChangeDetector.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/SessionValue.h"

namespace qd::TimeTokens {

using Text = std::string_view;
static constexpr Logger timeTokenLog("BaseController");

static bool IsProcessQueueValid(Text tokenQueue, Text processQueue, Text isRefitPath) {
    constexpr Text CONSTRUCT = "conship", REFIT = "refitship";
    if (processQueue != CONSTRUCT || (tokenQueue != CONSTRUCT && tokenQueue != REFIT))
        return tokenQueue == processQueue;
    if (!isRefitPath.empty())
        return tokenQueue == (Context::Root().GetValueOrElse("dialog.ShipFactory.isRefit", 0) == 1 ? REFIT : CONSTRUCT);
    const auto* factory = MainInBase<ShipFactoryController>(BaseNames::TAG_SHIPFACTORY);
    return factory && tokenQueue == (factory->IsCurrentShipConstruct() ? CONSTRUCT : REFIT);
}

// Whether a time token can be used for a product, such as a ship. Each condition names a property of the product or of
// its type, and lists the values that are allowed.
static bool DoesMeet(const Context& conditions, const Context& product) {
    for (const Text key : conditions.Keys()) {
        const std::string required = conditions.GetValueOrElse(key, ""), own = product.GetValueOrElse(key, ""),
                          actual = own.empty() ? product.GetValueOrElse("type." + std::string(key), "") : own;
        if (actual.empty() || std::ranges::count(Split(required, ','), Text(actual)) == 0) return false;
    }
    return true;
}

bool IsTimeTokenValidForQueue(const Context& token, const Context* product, Text processQueue, Text isRefitPath) {
    if (!product || !IsProcessQueueValid(token.GetValueOrElse("queue", ""), processQueue, isRefitPath)) return false;
    const Context* groups = token.Exists("conditions");
    if (!groups) return true;
    for (const Text name : groups->Keys()) {
        const Context* conditions = groups->Exists(name);
        if (!conditions) {
            timeTokenLog.Error("Condition Context is empty for Time Token: ", token.GetValueOrElse("type", ""));
            timeTokenLog.Remote(
                "ERROR.BaseController.GetTimeTokensForQueue", "Condition Context is empty for Time Token");
        }
        if (!conditions || !DoesMeet(*conditions, *product)) return false;
    }
    return true;
}

std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, Text processQueue, const Context* product, Text isRefitPath) {
    std::vector<std::string> tokens;
    for (const auto& object : base.AllObjects()) {
        if (object->Kind() != BaseNames::TAG_TIME_TOKEN || !object->CurrentContext()) continue;
        const Context* type = object->CurrentContext()->Exists("type");
        if (type && IsTimeTokenValidForQueue(*type, product, processQueue, isRefitPath))
            tokens.push_back(object->Path());
    }
    return tokens;
}

std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, const Context* process, const Context* product, Text processQueue) {
    const std::string queue = processQueue.empty() && process ? process->GetValueOrElse("activeProcess.tag", "")
                                                              : std::string(processQueue);
    if (product) return GetTimeTokensForQueue(base, queue, product, {});
    timeTokenLog.Warn("Warning: Product context is null for queue ", queue, " when processContext is ",
        process ? "not null" : "null");
    return {};
}

// Returns what a building builds, researches or repairs. A repair yard can repair a fleet and do other work at the same
// time, so `work` says which of the two is meant.
static const Context* ProductOf(const Context& building, Text work) {
    const std::string shown = building.GetValueOrElse("activeProcess.tag", "");
    if (shown == work) return building.Exists("product");
    if (shown == "repair" || shown == "unpow") return nullptr;  // the building must first be repaired or get power
    return building.Exists(work == "repairfleet" ? "repairing" : "type");
}

bool HasTokenFor(const BaseController& base, const Context& building, Text work) {
    const Context* product = ProductOf(building, work);
    return product && !GetTimeTokensForQueue(base, work, product, {}).empty();
}

// The building whose work the token would shorten. Among several, it is the building with the most time left, as the
// token saves most there.
static const Context* FindBusyBuilding(const Context& tokenType) {
    const Context* queues = Context::Root().Exists(BuildQueues::BUILD_QUEUE);
    const std::string wanted = tokenType.GetValueOrElse("queue", "");
    const Context* found = nullptr;
    float longest = -1;
    if (!queues || wanted.empty()) return nullptr;
    for (const std::string_view name : queues->Keys()) {
        const Context* queue = queues->Exists(name);
        const std::string kind = queue ? queue->GetValueOrElse("contype", "") : "";
        if (kind != wanted && !(wanted == "refitship" && kind == "conship")) continue;
        const Context* building = queue->Exists("building");
        const Context* product = building ? ProductOf(*building, kind) : nullptr;
        const bool canWork = product && building->GetValueOrElse("health", -1.f) == 1
            && building->GetValueOrElse("powered", 0) == 1;
        const float rest = canWork ? queue->GetValueOrElse("build.rem", 0.f) : 0;
        if (canWork && rest > longest && IsTimeTokenValidForQueue(tokenType, product, kind, {})) {
            found = building;
            longest = rest;
        }
    }
    return found;
}

std::string FindBuildingFor(const Context& tokenType) {
    const Context* building = FindBusyBuilding(tokenType);
    return building ? "/instances.base." + building->GetValueOrElse("Id", "") : "";
}

bool AreReleased() { return doors::RootView::FeatureState(GameFeatureController::FLAG_TIME_TOKENS) != 0; }

std::vector<std::string> FindFor(Text contextPath) {
    const Context* building = Context::Root().Exists(contextPath);
    const Ref<BaseController> base = doors::RootView::Base();
    return base && building && AreReleased() ? GetTimeTokensForQueue(*base, building, building->Exists("product"), {})
                                             : std::vector<std::string>();
}

bool CanSpeedUp(Text contextPath) {
    return Context::Root().GetValueOrElse(std::string(contextPath) + ".activeProcess.instCost", -1) >= 1
        && !FindFor(contextPath).empty();
}

static SessionValue<ViewChangeDetector> sViewWhenWanted;

void NoteTokensWanted() { sViewWhenWanted->Take(); }

// Whether the player has opened another view or dialog since `NoteTokensWanted` was called. Battles and the view of the
// base don't count.
bool HasPlayerOpenedSomethingElse() {
    constexpr int BASE = -1;
    return !doors::RootView::IsBattleShown() && sViewWhenWanted->HasPlayerLeft(BASE);
}

// The type of the building that the player has just placed. When its construction begins, a dialog offers time tokens.
static SessionValue<std::string> sQueuedModuleType;

void QueueTimeTokenUsagePopupOnModuleCreate(Text moduleType) { *sQueuedModuleType = moduleType; }

bool ShouldTimeTokenUsagePopupBeQueued(Text moduleType) {
    if (sQueuedModuleType->empty() || *sQueuedModuleType != moduleType) return false;
    sQueuedModuleType->clear();
    return true;
}

}  // namespace qd::TimeTokens
