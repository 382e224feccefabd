#pragma once
#include "Platform/Base/Event.h"
#include <string_view>

namespace qd {

class ActiveEngagement;
class BaseObjectController;
class BaseShipController;
class BlueprintController;
class BookmarkController;
class Context;
class EditModuleController;
class FWRController;
class GoldMineController;
class ItemMarketController;
class MaintenanceAnnouncerController;
class MysteryBoxController;
class NewPlayerIncentiveController;
class PurchaseManagerController;
class TLCEventController;
class TLCRunthroughController;
class TimedEncounter;
class ZezuRoduActivityController;
struct AllianceWarOutpostUnderAttackMessage;

// What happens in the player's base, for everybody who has its scope. Whoever learns of it raises it:
// `Controller()->OnWarpGateClosed.Raise(sector)`. Any handler may dispose what it is told of, or the scope.
struct BaseEvents {
    using Text = std::string_view;

    // ---- The base ----
    Event<bool> OnInitialDataLoaded;  // true: the server has sent all of the base; false: all of the maps
    Event<BaseObjectController&> OnNewBaseObject;
    Event<int> OnPowerDistanceChanged;
    Event<> HandleOnConstructionStateChange;  // a module takes or leaves a build queue
    Event<GoldMineController&, bool> OnGoldMineReadyForUpgrade;
    Event<EditModuleController&> OnNewEditModule;
    Event<BlueprintController&, Text> OnBlueprintComplete;
    Event<> OnIngredientQuantityChanged;
    Event<Text> OnTimeTokenCreated, OnTimeTokenDestroyed;  // ids
    Event<Text> OnWarpGateClosed;                          // the sector

    // ---- Ships ----
    Event<BaseShipController&> OnNewShipController;
    Event<BaseShipController&, Text> OnShipUpgraded;  // the id that it had
    Event<Text> OnNewEditHull;                        // its id
    Event<Text> OnFleetConfigurationChanged;          // the id of a ship that a fleet has just got

    // ---- Store, boxes and offers ----
    Event<MysteryBoxController&> OnMysteryBoxReady;
    Event<int, int, Text> OnAllMysteryBoxesOpened;  // how many, how many failed, and what was in them
    Event<Text> OnLootTableOverrideComplete;        // the table
    Event<bool> OnBulkPurchaseAccept;
    Event<PurchaseManagerController&> OnOfferNotifChanged;
    Event<ActiveEngagement&> OnNewEngagement;
    Event<ItemMarketController&> OnMarketNotifChanged;
    Event<Text, Text, Context&> OnMarketOfferDataLoaded;                        // id, path and node of the offer
    Event<Text, Text, Text, ItemMarketController&> OnMarketDirectPurchaseFail;  // id, category, reason
    Event<Text> OnMarketOfferDataDeleted;

    // ---- Timed encounters and campaigns; the flag says whether to play a sound ----
    Event<TimedEncounter&, bool> OnEventStarted, OnEventCompleted;
    Event<TimedEncounter&> OnEventPrizeClaim, OnTimedEncounterMarkedAsRead, OnTimedEncounterDisposed;
    // its times have changed, or where it is shown; not raised before the server has sent all of it
    Event<TimedEncounter&> OnTimedEncounterChanged;
    Event<TimedEncounter&, bool> OnTimedEncounterNotifChanged;  // whether the player may have dismissed its notice
    Event<TLCEventController&> OnTLCMarkedAsSeen, OnTLCRunStarted, OnTLCRunEnded, OnTLCCompleted, OnTLCStateChanged,
        OnTLCEligibilityChanged;
    Event<TLCRunthroughController&> OnTLCResult;  // a battle of a campaign has ended, and the player is in the base
    Event<const AllianceWarOutpostUnderAttackMessage&> OnAllianceWarOutpostUnderAttack;

    // ---- Activities: all that goes on for a time, events too ----
    // one is new, or another phase of it has begun; true: while the player was there, so a sound may play
    Event<ZezuRoduActivityController&, bool> OnActivityChanged;
    Event<Text> OnActivityRemoved;    // its id
    Event<int> OnFleetTemplatesSent;  // the number of the request that asked for them

    // ---- The player ----
    Event<Text> OnDailyMission;                    // a new one waits; empty: there is none to be told of any more
    Event<FWRController&, float, bool> OnFWROpen;  // seconds, and whether the prize must be taken
    Event<FWRController&> OnFWRTimerUpdated, OnFWRTimerCompleted;
    Event<NewPlayerIncentiveController&> OnTriggerNewPlayerIncentiveNotification;
    Event<MaintenanceAnnouncerController&, bool> OnMaintenanceAnnoucementChanged;  // true: of sectors only
    Event<int> OnTutorialVersionRecieved, OnSkipButtonStateReceived;
    // time until the end, until the notice, between notices, and of play at most
    Event<int64_t, int64_t, int64_t, int64_t> OnAntiAddictionKickScheduled;
};

}  // namespace qd
