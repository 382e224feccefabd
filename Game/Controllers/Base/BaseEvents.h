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
    // true: the server has sent the whole base; false: it has sent everything about the star maps
    Event<bool> OnInitialDataLoaded;
    Event<BaseObjectController&> OnNewBaseObject;
    Event<int> OnPowerDistanceChanged;
    Event<> HandleOnConstructionStateChange;  // work in a build queue has begun or ended
    Event<GoldMineController&, bool> OnGoldMineReadyForUpgrade;
    Event<EditModuleController&> OnNewEditModule;
    Event<BlueprintController&, Text> OnBlueprintComplete;
    Event<> OnIngredientQuantityChanged;
    Event<Text> OnTimeTokenCreated, OnTimeTokenDestroyed;
    Event<Text> OnWarpGateClosed;  // the gate's sector

    // ---- Ships ----
    Event<BaseShipController&> OnNewShipController;
    Event<BaseShipController&, Text> OnShipUpgraded;  // the ship, and the id that it had before the upgrade
    Event<Text> OnNewEditHull;
    Event<Text> OnFleetConfigurationChanged;  // the id of the ship that was added to a fleet

    // ---- Store, boxes and offers ----
    Event<MysteryBoxController&> OnMysteryBoxReady;
    // how many boxes were opened, how many couldn't be opened, and the items from them
    Event<int, int, Text> OnAllMysteryBoxesOpened;
    Event<Text> OnLootTableOverrideComplete;
    Event<bool> OnBulkPurchaseAccept;
    Event<PurchaseManagerController&> OnOfferNotifChanged;
    Event<ActiveEngagement&> OnNewEngagement;
    Event<ItemMarketController&> OnMarketNotifChanged;
    Event<Text, Text, Context&> OnMarketOfferDataLoaded;                        // id, path and node of the offer
    Event<Text, Text, Text, ItemMarketController&> OnMarketDirectPurchaseFail;  // id, category, reason
    Event<Text> OnMarketOfferDataDeleted;

    // ---- Timed encounters and campaigns. The `bool` says whether to play a sound ----
    Event<TimedEncounter&, bool> OnEventStarted, OnEventCompleted;
    Event<TimedEncounter&> OnEventPrizeClaim, OnTimedEncounterMarkedAsRead, OnTimedEncounterDisposed;
    // Raised when the times of the encounter or the places where it is shown have changed.
    Event<TimedEncounter&> OnTimedEncounterChanged;
    // true: the player may dismiss the notice
    Event<TimedEncounter&, bool> OnTimedEncounterNotifChanged;
    Event<TLCEventController&> OnTLCMarkedAsSeen, OnTLCRunStarted, OnTLCRunEnded, OnTLCCompleted, OnTLCStateChanged,
        OnTLCEligibilityChanged;
    Event<TLCRunthroughController&> OnTLCResult;  // the result of a campaign's battle can be shown now
    Event<const AllianceWarOutpostUnderAttackMessage&> OnAllianceWarOutpostUnderAttack;

    // ---- Activities: everything that runs for a limited time, including events ----
    // An activity is new, or another phase of it has begun. True: the player was there when it happened, so a sound may
    // play.
    Event<ZezuRoduActivityController&, bool> OnActivityChanged;
    Event<Text> OnActivityRemoved;
    Event<int> OnFleetTemplatesSent;  // the number of the client's request for them

    // ---- The player ----
    Event<Text> OnDailyMission;  // the id of a new mission; empty: there is none any more
    // the server sends the last two values, but the client doesn't use them
    Event<FWRController&, float, bool> OnFWROpen;
    Event<FWRController&> OnFWRTimerUpdated, OnFWRTimerCompleted;
    Event<NewPlayerIncentiveController&> OnTriggerNewPlayerIncentiveNotification;
    Event<MaintenanceAnnouncerController&, bool> OnMaintenanceAnnoucementChanged;  // true: only sectors are closed
    Event<int> OnTutorialVersionRecieved, OnSkipButtonStateReceived;
    // In milliseconds: the time until the session ends, the time until the first warning, the time between two
    // warnings, and the longest time that a player may play.
    Event<int64_t, int64_t, int64_t, int64_t> OnAntiAddictionKickScheduled;
};

}  // namespace qd
