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

// Advises the player which work to begin next, such as an upgrade or research. Functions name a queue by its key in
// `BaseNames::BUILD_QUEUES`. `CTA_UPGRADE` stands for upgrades, although these use the queue "build". Main thread.
class BaseQueueAgent : public Disposable {
    using Text = std::string_view;
public:
    static constexpr Text CLIENT_SETTING_ENABLE_CTA = "base.enablemodulequeuecta", CTA_UPGRADE = "upgrade";
    // Switches the advice off; only some servers have this setting.
    static constexpr Text CLIENT_SETTING_DISABLE_CTA = "meta.disablemodulequeuecta";
    static constexpr Text CLIENT_SETTING_MINER_FULL = "base.enableminerfullcta";
    BaseQueueAgent(BaseController& base, Ref<GameState> gameState);
    void Update(float dt);

    Event<> OnCTAUpdate;  // the advice may have changed; raised once a frame at most

    // ---- Advice at buildings ----

    struct Mark {
        Ref<ModuleController> Module;
        std::string Queue;
        bool IsBusy;  // true: the work is running; false: the player could begin it
    };
    std::vector<Mark> Marks() const;
    bool EnableCTA() const { return mEnableCTA; }  // whether the player has the advice switched on

    // ---- Queues ----

    // Whether the queue is free for new work. Returns false if the data tree doesn't have the queue.
    static bool IsQueueEmpty(Text queue);
    bool IsQueueUnlocked(Text queue) const;  // the player has learnt about the queue
    ModuleController* GetModuleInQueue(Text queue) const;

    // ---- Buildings ----

    static bool IsPowered(const ModuleController& module);
    static bool IsDamagedOrRepairing(const ModuleController& module);
    static bool IsModuleIdleOrProducing(const ModuleController& module);
    ModuleController* GetFirstModuleWithTag(Text tag) const;
    ModuleController* GetLabControllerWithTechType(Text techType) const;

    // ---- Advice ----

    // Whether the player can pay for the building's next level.
    static bool CanAffordModule(const ModuleController& module);
    // The resource whose storage can't hold the price of the next level: "ore", "void" or empty.
    static std::string IsStorageSufficientForModuleUpgrade(const ModuleController& module);
    // What the player still has to build or research before the next level, as paths in the data tree.
    static std::vector<std::string> GetUnsatisfiedModuleUpgradePrerequisits(const ModuleController& module);
    // The building to upgrade next, or null. `onlyReady` leaves out buildings whose upgrade can't begin now.
    ModuleController* RecommendUpgradeTarget(bool onlyReady) const;
    // "upgrade" if a building can be upgraded now. If not, the reason: "busy", "damaged", "unpowered" or "none".
    Text UpgradableModulesExist() const;
    bool CanBuildModules() const;
    bool UnresearchedTechReadyForLabType(Text techType) const;
    // What the laboratory for this field of research should do:
    // - "none": the player has no such laboratory
    // - "terminate": there is nothing to research now, and the laboratory has its highest level
    // - the laboratory's path and ",upgradeLab": there is nothing to research now, but the laboratory has a next level
    // - the laboratory's path, a comma and the laboratory's state, such as "repair": there is something to research
    std::string RecommendOptimalLabItem(Text techType) const;
    ModuleController* RecommendOptimalRefitItem() const;
    std::string RecommendOptimalRepairItem() const;  // the id of the fleet to repair next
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
    // one entry for each technology that can be researched now: its field of research
    std::vector<std::string> mUnresearchedTech;
    bool mEnableCTA = false, mIsStale = true;
};

}  // namespace qd
