#include "Game/Controllers/Base/AchievementController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseFeedController.h"
#include "Game/Controllers/Base/BattleResults/BattleResultController.h"
#include "Game/Controllers/Base/BlitzController.h"
#include "Game/Controllers/Base/Blueprints.h"
#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/BuyBulkResourcesController.h"
#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/Events/BaseMetaEscalationController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/MaintenanceAnnouncerController.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/NewPlayerIncentiveController.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/Base/Player/BasePlayerInfoController.h"
#include "Game/Controllers/Base/Player/FriendsController.h"
#include "Game/Controllers/Base/Player/PrivateConversationManagerController.h"
#include "Game/Controllers/Base/RateGameController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Controllers/Base/SocialInviteSystemController.h"
#include "Game/Controllers/Base/Store/BuyCoinsController.h"
#include "Game/Controllers/Base/Store/FWRController.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Controllers/Base/Store/PurchaseManagerController.h"
#include "Game/Controllers/Base/Store/StoreController.h"
#include "Game/Controllers/Base/Store/TimedSaleController.h"
#include "Game/Controllers/Base/Store/VIPIncentivesController.h"
#include "Game/Controllers/Base/TimedMissionController.h"
#include "Game/Controllers/Base/TimeTokenController.h"
#include "Game/Controllers/Base/WhatsNewManagerController.h"

namespace qd {

// Chooses the class for each kind of object in the base. The kind is the "tag" of the object's definition. Objects of
// other kinds are plain `BaseObjectController`s.
void BaseController::RegisterTypes() {
    SetDefaultType<BaseObjectController>();

    // ---- Buildings and other things in the base ----
    Register<ModuleController>("Module");
    Register<ModuleController>("RepairYard");
    Register<ModuleController>("Academy");
    Register<OutpostController>("Outpost");
    Register<WorkshopController>("Workshop");
    Register<ShipFactoryController>("ShipFactory");
    Register<ResearchModuleController>("Research");
    Register<ProductionModuleController>("Production");
    Register<GoldMineController>("GoldMine");
    Register<MinefieldController>("Minefield");
    Register<BonusNodeController>("BonusNode");

    // ---- Ships and their equipment ----
    Register<ComponentController>("Component");
    Register<WeaponComponentController>("Weapon");
    Register<PersistentComponentController>("PersistentComponent");
    Register<PersistentWeaponController>("PersistentWeapon");
    Register<BaseFleetController>("Fleet");
    Register<BaseShipController>("Hull");
    Register<EditHullController>("EditHullEquipment", Instances::ONE);
    Register<EditHullController>("RefitHullEquipment", Instances::ONE);
    Register<EditModuleController>("EditModuleEquipment", Instances::ONE);
    Register<FleetCommanderController>("FleetCommander");
    Register<BlueprintController>("Blueprint");

    // ---- Items and purchases ----
    Register<BaseResourceController>("Resource");
    Register<BuyCoinsController>("BuyCoins");
    Register<StoreController>("Store");
    Register<BuyBulkResourcesController>("BuyBulkResources");
    Register<TimedSaleController>("TimedSale");
    Register<ConsumableController>("Consumable");
    Register<MysteryBoxController>("MysteryBox");
    Register<PurchaseManagerController>("PurchaseManager");
    Register<ItemMarketController>("ItemMarket");
    Register<VIPIncentivesController>("VIP");
    Register<TimeTokenController>("TimeToken");
    Register<NewPlayerIncentiveController>("NewPlayerIncentive");

    // ---- Events and missions ----
    Register<MissionsController>("Missions");
    Register<TimedMissionController>("TimedMission");
    Register<BaseMetaEscalationController>("MetaMapEscalation");
    Register<BaseEncounterEventController>("BaseEncounterEvent");
    Register<DestroyCargoEventController>("DestroyCargoEvent");
    Register<CivilWarController>("CivilWarEvent");
    Register<NPCAttackPlayerBaseEventController>("NPCAttackPlayerBaseEvent");
    Register<AllianceWarController>("AllianceWarEvent");
    Register<BlitzController>("Blitz");
    Register<TLCEventController>("TLCEvent");
    Register<TLCRunthroughController>("TLCRunthrough");
    Register<ZezuRoduController>("ZezuRodu");
    Register<ScriptTriggerController>("ScriptTriggerSystem");

    // ---- The player and other players ----
    Register<GameFeatureController>("GameFeatures");
    Register<BasePlayerInfoController>("PlayerInfo");
    Register<FWRController>("FirstWeekRetention");
    Register<BattleResultController>("BattleResult");
    Register<BaseAllianceController>("BaseAlliance");
    Register<BaseAllianceInviteController>("BaseAllianceIncomingInvite");
    Register<BaseAllianceInviteRequestController>("BaseAllianceInviteRequest");
    Register<BookmarkController>("Bookmark");
    Register<BookmarkTagController>("BookmarkTag");
    Register<BaseFeedController>("PersistingEventMessageManager");
    Register<AchievementController>("Achievements");
    Register<RateGameController>("RateGameTracker");
    Register<PrivateConversationManagerController>("PrivateConversation");
    Register<SocialInviteSystemController>("SocialInviteSystem");
    Register<FriendsController>("Friends");
    Register<MaintenanceAnnouncerController>("MaintenanceAnnouncer");
    Register<WhatsNewManagerController>("WhatsNewManager");
}

}  // namespace qd
