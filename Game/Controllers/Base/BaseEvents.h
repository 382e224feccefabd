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

// Events of the player's base. The code that notices a change raises its event:
// `Controller()->OnWarpGateClosed.Raise(sector)`. Any handler may dispose the event's arguments, or the base.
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
    Event<Text> OnTimeTokenCreated, OnTimeTokenDestroyed;  // the tokens' ids
    Event<Text> OnWarpGateClosed;                          // the gate's sector

    // ---- Ships ----
    Event<BaseShipController&> OnNewShipController;
    Event<BaseShipController&, Text> OnShipUpgraded;  // the ship, and the id that it had before
    Event<Text> OnNewEditHull;                        // the id of the edited hull
    Event<Text> OnFleetConfigurationChanged;          // the id of a ship that a fleet has just got

    // ---- Store, boxes and offers ----
    Event<MysteryBoxController&> OnMysteryBoxReady;
    Event<int, int, Text> OnAllMysteryBoxesOpened;  // how many boxes, how many failed, and what was in them
    Event<Text> OnLootTableOverrideComplete;        // the id of the loot table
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
    // Raised when the encounter's times have changed, or the places where it is shown. Not raised before the server has
    // sent all of the encounter.
    Event<TimedEncounter&> OnTimedEncounterChanged;
    Event<TimedEncounter&, bool> OnTimedEncounterNotifChanged;  // true: the player may have dismissed its notice
    Event<TLCEventController&> OnTLCMarkedAsSeen, OnTLCRunStarted, OnTLCRunEnded, OnTLCCompleted, OnTLCStateChanged,
        OnTLCEligibilityChanged;
    Event<TLCRunthroughController&> OnTLCResult;  // a battle of a campaign has ended, and the player is in the base
    Event<const AllianceWarOutpostUnderAttackMessage&> OnAllianceWarOutpostUnderAttack;

    // ---- Activities: everything that goes on for a limited time, events too ----
    // An activity is new, or another phase of it has begun. True: the player was there when it happened, so a sound may
    // play.
    Event<ZezuRoduActivityController&, bool> OnActivityChanged;
    Event<Text> OnActivityRemoved;    // the id of the activity
    Event<int> OnFleetTemplatesSent;  // the number of the request that asked for them

    // ---- The player ----
    Event<Text> OnDailyMission;                    // the id of a new mission; empty: there is none any more
    Event<FWRController&, float, bool> OnFWROpen;  // seconds, and whether the prize must be taken
    Event<FWRController&> OnFWRTimerUpdated, OnFWRTimerCompleted;
    Event<NewPlayerIncentiveController&> OnTriggerNewPlayerIncentiveNotification;
    Event<MaintenanceAnnouncerController&, bool> OnMaintenanceAnnoucementChanged;  // true: only sectors are closed
    Event<int> OnTutorialVersionRecieved, OnSkipButtonStateReceived;
    // Four times: until the session ends, until the player is warned, between two warnings, and how long players may
    // play at most.
    Event<int64_t, int64_t, int64_t, int64_t> OnAntiAddictionKickScheduled;
};

}  // namespace qd
