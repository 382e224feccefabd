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

// Advises the player what to begin next: which building to upgrade, which laboratory could research something. Other
// classes show the advice. Queues are named by their keys in `BaseNames::BUILD_QUEUES`. The name "upgrade" stands for
// upgrades, although these use the queue "build". Main thread.
class BaseQueueAgent : public Disposable {
    using Text = std::string_view;
public:
    static constexpr Text CLIENT_SETTING_ENABLE_CTA = "base.enablemodulequeuecta", CTA_UPGRADE = "upgrade";
    // Switches the advice off; only some servers have this setting.
    static constexpr Text CLIENT_SETTING_DISABLE_CTA = "meta.disablemodulequeuecta";
    static constexpr Text CLIENT_SETTING_MINER_FULL = "base.enableminerfullcta";
    BaseQueueAgent(BaseController& base, Ref<GameState> gameState);
    void Update(float dt);  // once a frame

    Event<> OnCTAUpdate;  // the advice may have changed; raised once a frame at most

    // ---- What to mark in the base ----

    struct Mark {
        Ref<ModuleController> Module;
        std::string Queue;
        bool IsBusy;  // true: the work is running; false: the player could begin it
    };
    std::vector<Mark> Marks() const;
    bool EnableCTA() const { return mEnableCTA; }  // whether the player wants advice

    // ---- Queues ----

    // Whether the queue is free for new work. A queue that isn't in the data tree is neither empty nor busy.
    static bool IsQueueEmpty(Text queue);
    bool IsQueueUnlocked(Text queue) const;  // the player has learnt what the queue is for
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
    // The storage that is too small for the price of the next level: "ore", "void" or empty.
    static std::string IsStorageSufficientForModuleUpgrade(const ModuleController& module);
    // Paths in the data tree of what the player still lacks for the next level.
    static std::vector<std::string> GetUnsatisfiedModuleUpgradePrerequisits(const ModuleController& module);
    // The building to upgrade next; null: there is none. With `onlyReady` it is one whose upgrade can begin now.
    ModuleController* RecommendUpgradeTarget(bool onlyReady) const;
    // Whether a building can be upgraded, or what prevents it: "upgrade", "busy", "damaged", "unpowered" or "none".
    Text UpgradableModulesExist() const;
    bool CanBuildModules() const;  // at least one building can be built now
    bool UnresearchedTechReadyForLabType(Text techType) const;
    // What the laboratory for this field should do: "PLACE,STATE", "PLACE,upgradeLab", "terminate" or "none". PLACE is
    // the path of the laboratory's node.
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
    std::vector<std::string> mUnresearchedTech;  // the field of each technology that could be researched now
    bool mEnableCTA = false, mIsStale = true;
};

}  // namespace qd
