#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/ResearchRules.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/EquipmentList.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Game/Utils/Stats/SlotRules.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"

namespace qd {

using namespace BaseNames;

static const Context& NodeOf(const ModuleController& module) { return module.Node(); }

static std::string TextOf(const ModuleController& module, std::string_view path) {
    return NodeOf(module).GetValueOrElse(path, "");
}

static int LevelOf(const ModuleController& module) { return NodeOf(module).GetValueOrElse("type.level", 100); }

static std::string TypeOfQueue(std::string_view queue) {
    return Context::Root().GetValueOrElse("buildqueues." + std::string(queue) + ".type", "");
}

static float Resource(std::string_view resource, std::string_view value) {
    return Context::Root().GetValueOrElse("instances.base." + std::string(resource) + "." + std::string(value), 0.0f);
}

BaseQueueAgent::BaseQueueAgent(BaseController& base, Ref<GameState> gameState)
    : mBase(&base), mGameState(std::move(gameState)) {
    doors::RootView::QueueAgent.SetObject(this);
    base.OnNewBaseObject.Add<&BaseQueueAgent::ResponseOnNewBaseObject>(this);
    base.OnObjectRemoved.Add<&BaseQueueAgent::Request>(this);
    base.OnIngredientQuantityChanged.Add<&BaseQueueAgent::Request>(this);
    base.OnInitialDataLoaded.Add<&BaseQueueAgent::Request>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&BaseQueueAgent::Request>(this);
    ClientSettingsManager::Inst().OnClientSettingsLoadedCallback.Add<&BaseQueueAgent::LoadClientSettings>(this);
    ClientSettingsManager::Inst().OnValueChanged.Add<&BaseQueueAgent::OnSettingsChanged>(this);
    LoadClientSettings();
}

void BaseQueueAgent::LoadClientSettings() {
    const ClientSettingsManager& settings = ClientSettingsManager::Inst();
    mEnableCTA = settings.HasDataLoaded() && settings.GetSettingOrElse(CLIENT_SETTING_ENABLE_CTA, false)
        && !settings.GetSettingOrElse(CLIENT_SETTING_DISABLE_CTA, false);
    Request();
}

void BaseQueueAgent::ResponseOnNewBaseObject(BaseObjectController& object) {
    // New missions may unlock kinds of work, or ask for the upgrade of another building.
    if (auto* missions = dynamic_cast<MissionsController*>(&object))
        missions->OnMissionsChanged.Add<&BaseQueueAgent::Request>(this);
    auto* module = dynamic_cast<ModuleController*>(&object);
    if (!module || dynamic_cast<EditModuleController*>(module)) return;
    module->OnQueuedModuleChange.Add<&BaseQueueAgent::Request>(this);
    module->OnIsPoweredChanged.Add<&BaseQueueAgent::Request>(this);
    Request();
}

void BaseQueueAgent::Update(float) {
    if (!mBase || !mBase->InitialDataLoaded() || !std::exchange(mIsStale, false)) return;
    UpdateCurrentData();
    OnCTAUpdate.Raise();
}

// ---- Values of the base ----

void BaseQueueAgent::UpdateCurrentData() {
    mBase->Counts().RequestModuleCount();
    mUnresearchedTech.clear();
    if (mGameState)
        for (const auto list : {&DefinitionLists::ResearchListTAL, &DefinitionLists::ResearchListNAL,
                 &DefinitionLists::ResearchListWEL, &DefinitionLists::ResearchListACA})
            for (const std::string& id : mGameState->Lists().*list) {
                const Context* tech = Context::Root().Exists("objects." + id);
                if (tech && ResearchRules::CanBegin(*tech))
                    mUnresearchedTech.push_back(tech->GetValueOrElse("techType", ""));
            }
}

std::vector<Ref<ModuleController>> BaseQueueAgent::Modules() const {
    std::vector<Ref<ModuleController>> modules = mBase ? mBase->FindAllObjectsOf<ModuleController>()
                                                       : std::vector<Ref<ModuleController>>();
    std::erase_if(modules, [](const Ref<ModuleController>& module) {
        return module->IsDisposed() || !module->CurrentContext() || dynamic_cast<EditModuleController*>(module.Get());
    });
    return modules;
}

template <class Fits> static ModuleController* First(
    const std::vector<Ref<ModuleController>>& modules, const Fits& fits) {
    const auto found = std::ranges::find_if(
        modules, [&](const Ref<ModuleController>& module) { return fits(*module); });
    return found == modules.end() ? nullptr : found->Get();
}

ModuleController* BaseQueueAgent::GetFirstModuleWithTag(Text tag) const {
    return First(Modules(), [&](const ModuleController& module) { return TextOf(module, "type.tag") == tag; });
}

ModuleController* BaseQueueAgent::GetLabControllerWithTechType(Text techType) const {
    return First(Modules(), [&](const ModuleController& module) {
        const std::string tag = TextOf(module, "type.tag");
        return (tag == TAG_RESEARCH || tag == TAG_ACADEMY) && TextOf(module, "type.techType") == techType;
    });
}

bool BaseQueueAgent::IsPowered(const ModuleController& module) {
    return module.IsPowered() || TextOf(module, "type.tag") == TAG_MINEFEILD;
}

bool BaseQueueAgent::IsDamagedOrRepairing(const ModuleController& module) {
    return module.Health() < 1 && TextOf(module, "type.tag") != TAG_MINEFEILD;
}

bool BaseQueueAgent::IsModuleIdleOrProducing(const ModuleController& module) {
    const Text state = module.GetCurrentStateTag();
    return (state == "idle" || state == "prod") && IsPowered(module) && !IsDamagedOrRepairing(module);
}

static bool IsIdle(const ModuleController* module) {
    return module && BaseQueueAgent::IsModuleIdleOrProducing(*module) && module->GetCurrentStateTag() == "idle";
}

// ---- Queues ----

bool BaseQueueAgent::IsQueueEmpty(Text queue) { return TypeOfQueue(queue) == "none"; }

ModuleController* BaseQueueAgent::GetModuleInQueue(Text queue) const {
    const std::string type = TypeOfQueue(queue);
    if (type.empty() || type == "none" || !mBase) return nullptr;
    return mBase->Queues().GetCurrentBuildingModule(queue);
}

bool BaseQueueAgent::IsMissionActive(Text id) const {
    const auto* missions = mBase ? mBase->FindFirstObj<MissionsController>() : nullptr;
    const Context* mission = missions ? missions->Mission(id) : nullptr;
    return mission && MissionsController::IsMissionUnclaimed(*mission);
}

// Whether the player already knows the kind of work in this queue, for example since a lesson has explained it.
bool BaseQueueAgent::IsQueueUnlocked(Text queue) const {
    static constexpr struct {
        Text Queue, Tech, Mission;
    } LESSONS[] = {{BUILD_QUEUE_RESEARCH_NAL, "objects.RES_HUL_REB_FLA_MET_01", "MIS_NAV_TEC_03"},
        // For this queue, it is enough to have researched one of two hulls.
        {BUILD_QUEUE_RESEARCH_NAL, "objects.RES_HUL_REB_CRU_MET_01", "MIS_NAV_TEC_03"},
        {BUILD_QUEUE_RESEARCH_TAL, "objects.RES_SHI_REB_HUL_SPE_01_01", "MIS_NAV_TEC_06"},
        {BUILD_QUEUE_RESEARCH_WEL, "objects.RES_WEA_REB_HUL_SPE_01_02", "MIS_NAV_TEC_01"}};

    const Ref<ScriptTriggerController> triggers = ScriptTriggerController::Current();
    const auto isLearnt = [&](Text lesson) { return !triggers || triggers->IsTriggerCompleted(lesson); };
    if (queue == BUILD_QUEUE_BUILD) return isLearnt("RF1");
    // This mission asks for a new building. An upgrade would take its queue and ore.
    if (queue == CTA_UPGRADE) return isLearnt("UM1") && !IsMissionActive("MIS_CON_RES_03");
    if (queue == BUILD_QUEUE_CRAFTING)
        return doors::RootView::FeatureState(GameFeatureController::FLAG_CRAFTING) != 0
            && GetFirstModuleWithTag(TAG_WORKSHOP);
    return std::ranges::any_of(LESSONS, [&](const auto& lesson) {
        return lesson.Queue == queue
            && (Context::Root().GetValueOrElse(std::string(lesson.Tech) + ".cur", 0) == 1
                || IsMissionActive(lesson.Mission));
    });
}

// ---- The best advice for each building ----

std::vector<BaseQueueAgent::Mark> BaseQueueAgent::Marks() const {
    std::vector<Mark> marks;
    if (!mBase || !mBase->InitialDataLoaded() || doors::RootView::BaseInCombat()) return marks;
    const Ref<ScriptTriggerController> triggers = ScriptTriggerController::Current();
    const auto advise = [&](ModuleController* module, Text queue) {
        // true: a lesson already points at this building
        const bool isMarked = module && triggers && triggers->HasActiveContextMenuBreadcrumb(module);
        if (module && mEnableCTA && IsPowered(*module) && !isMarked)
            marks.push_back({module, std::string(queue), false});
    };
    for (const Text queue : BUILD_QUEUES) {
        if (ModuleController* busy = GetModuleInQueue(queue)) {
            if (IsPowered(*busy) && !IsDamagedOrRepairing(*busy)) marks.push_back({busy, std::string(queue), true});
        } else if (!IsQueueEmpty(queue)) continue;
        else if (queue == BUILD_QUEUE_BUILD) {
            ModuleController* upgrade = IsQueueUnlocked(CTA_UPGRADE) && UpgradableModulesExist() == "upgrade"
                ? RecommendUpgradeTarget(true)
                : nullptr;
            // The advice doesn't mark a building while the player still saves for its upgrade.
            if (upgrade && !CanAffordModule(*upgrade)) upgrade = nullptr;
            advise(upgrade, CTA_UPGRADE);
            ModuleController* outpost = IsQueueUnlocked(queue) && CanBuildModules() ? GetFirstModuleWithTag(TAG_OUTPOST)
                                                                                    : nullptr;
            if (outpost && IsModuleIdleOrProducing(*outpost)) advise(outpost, queue);
        } else if (queue.starts_with(BUILD_QUEUE_RESEARCH)) {
            const Text field = queue.substr(queue.rfind('_') + 1);
            ModuleController* lab = IsQueueUnlocked(queue) && UnresearchedTechReadyForLabType(field)
                ? GetLabControllerWithTechType(field)
                : nullptr;
            if (IsIdle(lab)) advise(lab, queue);
        } else if (queue == BUILD_QUEUE_CRAFTING && IsQueueUnlocked(queue)) {
            ModuleController* workshop = GetFirstModuleWithTag(TAG_WORKSHOP);
            if (workshop && IsModuleIdleOrProducing(*workshop) && DoesCompleteRecipeExist()) advise(workshop, queue);
        }
    }
    return marks;
}

// ---- Upgrades ----

// Whether the upgrade can begin. The upgrade's dialog uses the same rules.
static bool CanUpgrade(const ModuleController& module) {
    const Context* next = NodeOf(module).Exists("type.upgradesTo");
    return next && BaseCounts::HasRoom(*next)
        && BaseQueueAgent::GetUnsatisfiedModuleUpgradePrerequisits(module).empty();
}

// One of the first missions may ask the player to upgrade a certain building. Returns that building, or null.
ModuleController* BaseQueueAgent::GetUpgradeMissionTarget() const {
    static constexpr Text MISSIONS[] = {"MIS_CON_RES_04", "MIS_CON_RES_03", "MIS_CON_RES_06", "MIS_CON_RES_09",
        "MIS_CON_UPG_01", "MIS_CON_UPG_02", "MIS_CON_UPG_03", "MIS_CON_UPG_04", "MIS_CON_UPG_05", "MIS_CON_UPG_09",
        "MIS_CON_UPG_07", "MIS_CON_UPG_10"};
    const auto* missions = mBase->FindFirstObj<MissionsController>();
    for (const Text id : MISSIONS) {
        ModuleController* target = IsMissionActive(id) ? missions->FindShowModuleTargetController(id) : nullptr;
        if (target && IsModuleIdleOrProducing(*target) && CanAffordModule(*target) && CanUpgrade(*target))
            return target;
    }
    return nullptr;
}

bool BaseQueueAgent::CanAffordModule(const ModuleController& module) {
    const Context* next = NodeOf(module).Exists("type.upgradesTo");
    return !next || std::ranges::all_of(RESOURCE_TYPES_MAIN, [&](Text resource) {
        return next->GetValueOrElse("cost." + std::string(resource), 0.0f) <= Resource(resource, "cur");
    });
}

std::string BaseQueueAgent::IsStorageSufficientForModuleUpgrade(const ModuleController& module) {
    const Context* next = NodeOf(module).Exists("type.upgradesTo");
    if (!next) return "";
    if (Resource(RESOURCE_ORE, "max") < next->GetValueOrElse("cost.Ore", 0.0f)) return "ore";
    return Resource(RESOURCE_VOID, "max") < next->GetValueOrElse("cost.Void", 0.0f) ? "void" : "";
}

std::vector<std::string> BaseQueueAgent::GetUnsatisfiedModuleUpgradePrerequisits(const ModuleController& module) {
    std::vector<std::string> missing;
    const std::string needs = TextOf(module, "type.upgradesTo.dependsOn");
    for (const Text path : Split(needs, ','))
        if (const Context* need = path.empty() ? nullptr : Context::Root().Exists(path);
            need && need->GetValueOrElse("cur", 1) < 1)
            missing.emplace_back(path);
    return missing;
}

// Looks at all buildings whose upgrade can begin, and remembers the best of each kind.
class UpgradeSearch {
public:
    explicit UpgradeSearch(const BaseQueueAgent& agent) : mAgent(agent) {}

    bool LookAt(ModuleController& module) {  // returns false if the building's tag isn't in `KINDS`
        const auto kind = std::ranges::find(KINDS, TextOf(module, "type.tag"), &Kind::Tag);
        if (kind == std::end(KINDS)) return false;
        (this->*kind->Look)({module, LevelOf(module), BaseQueueAgent::CanAffordModule(module),
            BaseQueueAgent::IsStorageSufficientForModuleUpgrade(module)});
        return true;
    }

    ModuleController* Best() const {
        ModuleController* const order[] = {
            mFactory.IfPayable(),
            mLab.IfPayable(),
            mTooSmall == "ore" ? mOreStorage.Module : nullptr,
            mTooSmall == "void" ? mVoidStorage.Module : nullptr,
            mOreMine.IfPayable(),
            mRadsMine.IfPayable(),
            mLowest.IfPayable() ? nullptr : mWorkshop.IfPayable(),
            mLowest.Module,
            mMinefield.Module,
        };
        const auto first = std::ranges::find_if(order, [](const ModuleController* module) { return module; });
        return first == std::end(order) ? nullptr : *first;
    }
private:
    struct Candidate {
        ModuleController& Module;
        int Level;
        bool IsPayable;
        // the resource whose storage can't hold the upgrade's price, "ore" or "void"; else empty
        std::string TooSmall;
    };
    struct Cheapest {  // keeps the building with the lowest level; among equal ones, the first
        ModuleController* Module = nullptr;
        int Level = 50;

        void Take(const Candidate& seen) {
            if (seen.Level >= Level) return;
            Module = &seen.Module;
            Level = seen.Level;
        }

        ModuleController* IfPayable() const {
            return Module && BaseQueueAgent::CanAffordModule(*Module) ? Module : nullptr;
        }
    };
    struct Kind {
        std::string_view Tag;
        void (UpgradeSearch::*Look)(const Candidate&);
    };
    static const Kind KINDS[9];

    static bool IsLow(std::string_view resource, float part) {
        return Resource(resource, "cur") < Resource(resource, "max") * part;
    }

    void TakeLowest(const Candidate& seen) {
        if (seen.Level > mLowest.Level || (seen.Level == mLowest.Level && (!seen.IsPayable || mLowest.IfPayable())))
            return;
        mLowest.Module = &seen.Module;
        mLowest.Level = seen.Level;
    }

    void LookAtOutpost(const Candidate& seen) {
        if (!seen.TooSmall.empty()) mTooSmall = seen.TooSmall;
    }

    void LookAtLab(const Candidate& seen) {
        const std::string field = TextOf(seen.Module, "type.techType");
        const bool isExhausted = !field.empty() && !mAgent.UnresearchedTechReadyForLabType(field);
        if (isExhausted) mLab.Take(seen);
        if (!mLowest.Module || isExhausted) TakeLowest(seen);
    }

    void LookAtFactory(const Candidate& seen) {
        if (seen.IsPayable) mFactory.Take(seen);
        if (seen.Level > mLowest.Level || (seen.Level == mLowest.Level && !seen.IsPayable)) return;
        if (seen.TooSmall.empty()) mLowest.Module = &seen.Module;
        else mTooSmall = seen.TooSmall;
    }

    void LookAtMinefield(const Candidate& seen) { mMinefield.Take(seen); }

    void LookAtMine(const Candidate& seen) {
        TakeLowest(seen);
        const std::string produces = TextOf(seen.Module, "type.produces");
        if (produces == RESOURCE_ORE && IsLow(RESOURCE_ORE, 0.08f)) mOreMine.Take(seen);
        if (produces == RESOURCE_RADS && IsLow(RESOURCE_RADS, 0.06f)) mRadsMine.Take(seen);
    }

    void LookAtOther(const Candidate& seen) {
        TakeLowest(seen);
        if (TextOf(seen.Module, "type.filter").find("Resource") == std::string::npos) return;
        const bool isForVoid = TextOf(seen.Module, "type.type").find("MOD_REB_ANT") != std::string::npos;
        (isForVoid ? mVoidStorage : mOreStorage).Take(seen);
    }

    void LookAtWorkshop(const Candidate& seen) {
        mWorkshop.Module = &seen.Module;
        if (!mLowest.IfPayable() && seen.IsPayable) mLowest.Module = &seen.Module;
    }

    const BaseQueueAgent& mAgent;
    Cheapest mLowest, mFactory, mLab, mOreMine, mRadsMine, mOreStorage, mVoidStorage, mWorkshop, mMinefield;
    std::string mTooSmall;
};
const UpgradeSearch::Kind UpgradeSearch::KINDS[] = {
    {TAG_OUTPOST, &UpgradeSearch::LookAtOutpost},
    {TAG_RESEARCH, &UpgradeSearch::LookAtLab},
    {TAG_SHIPFACTORY, &UpgradeSearch::LookAtFactory},
    {TAG_REPAIRYARD, &UpgradeSearch::LookAtFactory},
    {TAG_PRODUCTION, &UpgradeSearch::LookAtMine},
    {TAG_MODULE, &UpgradeSearch::LookAtOther},
    {TAG_ACADEMY, &UpgradeSearch::LookAtOther},
    {TAG_WORKSHOP, &UpgradeSearch::LookAtWorkshop},
    {TAG_MINEFEILD, &UpgradeSearch::LookAtMinefield},
};

// Chooses among the buildings whose upgrade can begin. The advice is the first of these that exists:
//   1. the outpost, if the player can pay for it
//   2. the building that one of the first missions asks for
//   3. the lowest ship factory or repair yard that the player can pay for, then a laboratory with nothing left to
//   research
//   4. the storage for ore or void, if the price of an upgrade doesn't fit into it
//   5. a mine for a resource of which little is left
//   6. the workshop, if the player can pay for it, but not for the building with the lowest level
//   7. the building with the lowest level, then the minefield, then the outpost, even if the player has to save for it
ModuleController* BaseQueueAgent::RecommendUpgradeTarget(bool onlyReady) const {
    if (doors::RootView::BaseInCombat()) return nullptr;
    ModuleController* outpost = GetFirstModuleWithTag(TAG_OUTPOST);
    if (!outpost) return log.Error("Outpost is null, it should have loaded before this could be called."), nullptr;
    const bool canOutpostGrow = !outpost->IsMaxLevel();
    if (canOutpostGrow && CanUpgrade(*outpost) && CanAffordModule(*outpost)
        && (!onlyReady || IsModuleIdleOrProducing(*outpost)))
        return outpost;
    if (ModuleController* wanted = GetUpgradeMissionTarget()) return wanted;
    UpgradeSearch search(*this);
    for (const Ref<ModuleController>& module : Modules())
        if (!module->IsMaxLevel() && TextOf(*module, "type.tag") != TAG_GOLDMINE && IsModuleIdleOrProducing(*module)
            && CanUpgrade(*module) && !search.LookAt(*module))
            log.Error("Unknown module tag detected: ", TextOf(*module, "type.tag"),
                " - Please implement upgrade target behaviour for this module type");
    if (ModuleController* best = search.Best()) return best;
    const bool isReady = canOutpostGrow && IsModuleIdleOrProducing(*outpost) && CanUpgrade(*outpost);
    return !onlyReady || isReady ? outpost : nullptr;
}

std::string_view BaseQueueAgent::UpgradableModulesExist() const {
    enum Obstacle { NOTHING_THERE, UNPOWERED, DAMAGED, BUSY };
    constexpr Text ANSWERS[] = {"none", "unpowered", "damaged", "busy"};
    Obstacle answer = NOTHING_THERE;
    for (const Ref<ModuleController>& module : Modules()) {
        if (module->IsMaxLevel() || TextOf(*module, "type.tag") == TAG_GOLDMINE) continue;
        if (IsModuleIdleOrProducing(*module)) {
            if (CanUpgrade(*module)) return "upgrade";
        } else if (!IsPowered(*module)) answer = std::max(answer, UNPOWERED);
        else if (IsDamagedOrRepairing(*module)) answer = std::max(answer, DAMAGED);
        else answer = BUSY;
    }
    return ANSWERS[answer];
}

bool BaseQueueAgent::CanBuildModules() const {
    return mGameState && std::ranges::any_of(mGameState->Lists().ModuleList, [](const std::string& id) {
        const Context* module = Context::Root().Exists("objects." + id);
        return module && BaseCounts::IsOffered(*module) && BaseCounts::CanBuild(*module);
    });
}

// ---- Other advice ----

bool BaseQueueAgent::UnresearchedTechReadyForLabType(Text techType) const {
    return std::ranges::find(mUnresearchedTech, techType) != mUnresearchedTech.end();
}

std::string BaseQueueAgent::RecommendOptimalLabItem(Text techType) const {
    const ModuleController* lab = GetLabControllerWithTechType(techType);
    if (!lab) return "none";
    const std::string place = lab->FullContextStr() + ",";
    if (!UnresearchedTechReadyForLabType(techType)) return lab->IsMaxLevel() ? "terminate" : place + "upgradeLab";
    if (!IsPowered(*lab)) return place + "unpowered";
    if (IsDamagedOrRepairing(*lab)) return place + "repair";
    return place + std::string(lab->GetCurrentStateTag());
}

// Whether the building can carry more equipment: it has a free slot, and its mass limit isn't reached.
static bool CanEquipMore(const ModuleController& module) {
    const Context* type = NodeOf(module).Exists("type");
    const auto taken = std::ranges::count_if(
        module.EquipedComponents(), [](const EquipedComponent& entry) { return !TypeNameOf(entry).empty(); });
    return type && std::ssize(SlotRules::SlotsOf(*type)) > taken
        && type->GetValueOrElse("maxMass", 0.0f) > NodeOf(module).GetValueOrElse("mass", 0.0f);
}

// Chooses the building that can take the most equipment. Turrets are preferred, as they gain most from equipment.
ModuleController* BaseQueueAgent::RecommendOptimalRefitItem() const {
    ModuleController *pick = nullptr, *other = nullptr;
    float pickRoom = 0, otherRoom = 0;
    for (const Ref<ModuleController>& module : Modules()) {
        if (!CanEquipMore(*module)) continue;
        const std::string type = TextOf(*module, "type.type");
        const float room = NodeOf(*module).GetValueOrElse("type.maxMass", 0.0f)
            - NodeOf(*module).GetValueOrElse("mass", 0.0f);
        const bool isTurret = type.find("MOD_REB_DEF_") != std::string::npos;
        if (type.find("MOD_REB_POP") != std::string::npos) {
            if (!pick && IsIdle(module.Get())) pick = module.Get();
        } else if (isTurret && room > pickRoom && IsIdle(module.Get())) {
            pick = module.Get();
            pickRoom = room;
        } else if (!isTurret && !pick && room > otherRoom && IsModuleIdleOrProducing(*module)) {
            other = module.Get();
            otherRoom = room;
        }
    }
    return pick ? pick : other;
}

// How urgently a fleet needs repair: a higher number is more urgent.
static int RepairRankOf(const BaseFleetController& fleet) {
    if (fleet.IsEmpty()) return 1;
    if (!fleet.IsDocked()) return 2;
    const bool isHurt = fleet.Node().GetValueOrElse("health", 1.0f) < 1;
    return isHurt ? 4 : 3;
}

std::string BaseQueueAgent::RecommendOptimalRepairItem() const {
    if (!mBase) return "";
    const BaseFleetController* chosen = nullptr;
    int best = 0;
    for (const Ref<BaseFleetController>& fleet : mBase->FindAllObjectsOf<BaseFleetController>()) {
        const int rank = RepairRankOf(*fleet);
        if (rank <= best) continue;
        chosen = fleet.Get();
        best = rank;
    }
    return chosen ? chosen->Id() : "";
}

bool BaseQueueAgent::DoesCompleteRecipeExist() const {
    if (!mGameState) return false;
    return std::ranges::any_of(mGameState->Lists().RecipeList, [](const std::string& id) {
        const Context* recipe = id.find("RECIPE_TOK_") == std::string::npos ? nullptr
                                                                            : Context::Root().Exists("objects." + id);
        if (!recipe || !IsRecipeListed(*recipe)) return false;
        const RecipeCheck check(*recipe);
        return !check.Parts.empty() && check.CanCraft();
    });
}

}  // namespace qd
