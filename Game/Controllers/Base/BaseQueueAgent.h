#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class BaseController;
class BaseObjectController;
class Context;
class GameState;
class ModuleController;

// Advises the player what to begin next: which building to upgrade, which laboratory has something to find out. It
// draws nothing. Queues are known by their keys, `BaseNames::BUILD_QUEUES`, and "upgrade" for an upgrade, which would
// go into "build". Main thread.
class BaseQueueAgent : public Disposable {
    using Text = std::string_view;
public:
    static constexpr Text CLIENT_SETTING_ENABLE_CTA = "base.enablemodulequeuecta", CTA_UPGRADE = "upgrade";
    static constexpr Text CLIENT_SETTING_DISABLE_CTA = "meta.disablemodulequeuecta";  // which some servers have, too
    static constexpr Text CLIENT_SETTING_MINER_FULL = "base.enableminerfullcta";
    BaseQueueAgent(BaseController& base, Ref<GameState> gameState);
    void Update(float dt);  // once a frame

    Event<> OnCTAUpdate;  // the advice may be another one now; once a frame at most

    // ---- What to mark in the base ----

    struct Mark {
        Ref<ModuleController> Module;
        std::string Queue;
        bool IsBusy;  // it runs; else the player could begin it
    };
    std::vector<Mark> Marks() const;
    bool EnableCTA() const { return mEnableCTA; }  // the player wants advice

    // ---- Queues ----

    // Whether the queue can take work. One that isn't in the data tree is neither empty nor busy.
    static bool IsQueueEmpty(Text queue);
    bool IsQueueUnlocked(Text queue) const;  // the player has been shown what it is for
    ModuleController* GetModuleInQueue(Text queue) const;

    // ---- Buildings ----

    static bool IsPowered(const ModuleController& module);
    static bool IsDamagedOrRepairing(const ModuleController& module);
    static bool IsModuleIdleOrProducing(const ModuleController& module);
    ModuleController* GetFirstModuleWithTag(Text tag) const;
    ModuleController* GetLabControllerWithTechType(Text techType) const;

    // ---- Advice ----

    static bool CanAffordModule(const ModuleController& module);  // its next level
    // the storage that can't hold as much as the next level costs: "ore", "void" or empty
    static std::string IsStorageSufficientForModuleUpgrade(const ModuleController& module);
    // what is missing for the next level, as paths in the data tree
    static std::vector<std::string> GetUnsatisfiedModuleUpgradePrerequisits(const ModuleController& module);
    // Null where there is nothing to upgrade. `onlyReady`: one that can begin now; else one is named in any case.
    ModuleController* RecommendUpgradeTarget(bool onlyReady) const;
    Text UpgradableModulesExist() const;  // "upgrade", "busy", "damaged", "unpowered" or "none"
    bool CanBuildModules() const;         // at least one building, now
    bool UnresearchedTechReadyForLabType(Text techType) const;
    // "PLACE,STATE", "PLACE,upgradeLab", "terminate" or "none"
    std::string RecommendOptimalLabItem(Text techType) const;
    ModuleController* RecommendOptimalRefitItem() const;
    std::string RecommendOptimalRepairItem() const;  // a fleet's id
    bool DoesCompleteRecipeExist() const;

private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseQueueAgent>();
    void ResponseOnNewBaseObject(BaseObjectController& object);
    void Request() { mIsStale = true; }
    void LoadClientSettings();
    void OnSettingsChanged(Text key) {
        if (key == CLIENT_SETTING_ENABLE_CTA || key == CLIENT_SETTING_DISABLE_CTA) LoadClientSettings();
        if (key == CLIENT_SETTING_MINER_FULL) Request();
    }
    void UpdateCurrentData();
    bool IsMissionActive(Text id) const;
    ModuleController* GetUpgradeMissionTarget() const;
    std::vector<Ref<ModuleController>> Modules() const;
    WeakRef<BaseController> mBase;
    Ref<GameState> mGameState;
    std::vector<std::string> mUnresearchedTech;  // the field of each technology that could be found out
    bool mEnableCTA = false, mIsStale = true;
};

}  // namespace qd
