#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/ComponentController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"

namespace qd {

// Which class mirrors what. All others are plain `BaseObjectController`s.
void BaseController::RegisterTypes() {
    using namespace BaseNames;
    SetDefaultType<BaseObjectController>();
    Register<BaseResourceController>(TAG_RESOURCE);
    for (const Name kind : {TAG_MODULE, TAG_REPAIRYARD, TAG_ACADEMY}) Register<ModuleController>(kind);
    Register<OutpostController>(TAG_OUTPOST);
    Register<WorkshopController>(TAG_WORKSHOP);
    Register<ModuleController>(TAG_SHIPFACTORY);
    Register<ResearchModuleController>(TAG_RESEARCH);
    Register<ProductionModuleController>(TAG_PRODUCTION);
    Register<GoldMineController>(TAG_GOLDMINE);
    Register<MinefieldController>(TAG_MINEFEILD);
    Register<GameFeatureController>(TAG_GAME_FEATURES);
    Register<ComponentController>("Component");
    Register<WeaponComponentController>("Weapon");

    // Each of these gets a class of its own with its room. The two kinds for a hull that is being edited share one, of which
    // there is one instance.
    NOT_BUILT("ShipFactoryController", TAG_SHIPFACTORY);
    NOT_BUILT("Ships and fleets", "Fleet", "Hull", "EditHullEquipment", "RefitHullEquipment", "EditModuleEquipment", "BonusNode", "FleetCommander", "Blueprint");
    NOT_BUILT("Components", "PersistentComponent", "PersistentWeapon");
    NOT_BUILT("Store", "BuyCoins", "Store", "BuyBulkResources", "TimedSale", "Consumable", "MysteryBox", "PurchaseManager", "ItemMarket", "VIP", "TimeToken", "NewPlayerIncentive");
    NOT_BUILT("Events", "Missions", "MetaMapEscalation", "BaseEncounterEvent", "DestroyCargoEvent", "CivilWarEvent", "NPCAttackPlayerBaseEvent", "ScriptTriggerSystem",
        "TimedMission", "ZezuRodu", "AllianceWarEvent", "Blitz", "TLCEvent", "TLCRunthrough");
    NOT_BUILT("Players", "PlayerInfo", "FirstWeekRetention", "BattleResult", "BaseAlliance", "BaseAllianceIncomingInvite", "BaseAllianceInviteRequest", "Bookmark", "BookmarkTag",
        "PersistingEventMessageManager", "Achievements", "RateGameTracker", "PrivateConversation", "SocialInviteSystem", "Friends", "MaintenanceAnnouncer", "WhatsNewManager");
}

}  // namespace qd
