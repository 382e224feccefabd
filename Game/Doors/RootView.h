#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include <span>
#include <string_view>

namespace qd {
enum class ViewType;
enum class TutorialStateType;
class AllianceController;
class BaseController;
class BaseQueueAgent;
class CombatController;
class FleetManager;
class GameInfoRequestManager;
class LeaderboardRequestManager;
class PlayerInfoQueryManager;
class PlayerRelations;
class PrivateMessagingController;
class SocialFriendsController;
class BaseGatewayConnection;
class PelorixGatewayConnection;
class SectorGatewayConnection;
}  // namespace qd

// The player's objects and connections, and the events about them:
//
//     const Ref<ModuleController> module = FindInBase<ModuleController>(id);  // one object; see BaseController.h
//     doors::RootView::Base()->OnNewBaseObject.Add<&Dialog::ShowNew>(this);   // an event of the base
//     doors::RootView::BaseComms()->Upgrade(id, false);                       // an order
//     doors::RootView::OnActionDenied.Add<&Dialog::ShowRefusal>(this);        // the server has refused an order
//
// These functions return null between sessions. Using such a result throws an exception, which only ends the handling
// of the current event. Test the result where it may be null.
namespace qd::doors::RootView {

// ---- The objects that servers have sent ----

inline Slot<Ref<BaseController>()> Base;
inline Slot<Ref<FleetManager>()> Fleets;
// the work that is being done in the base, and the work that the player could start
inline Slot<Ref<BaseQueueAgent>()> QueueAgent;
inline Slot<Ref<AllianceController>()> Alliance;
inline Slot<Ref<PlayerRelations>()> Relations;  // knows who is an ally, a friend or a foe
inline Slot<Ref<PrivateMessagingController>()> Messages;
inline Slot<Ref<SocialFriendsController>()> Friends;
inline Slot<Ref<CombatController>()> Combat;  // the battle or replay that is shown

// ---- Requests for data of other players; see Game/Controllers/Queries ----

inline Slot<Ref<PlayerInfoQueryManager>()> PlayerInfo;  // loads data of one player from the base's server
inline Slot<Ref<GameInfoRequestManager>()> GameInfo;    // loads data of many players from the social service
inline Slot<Ref<LeaderboardRequestManager>()> Leaderboards;

// ---- Connections to servers; `doors::Session` has the one to the account services ----

inline Slot<Ref<BaseGatewayConnection>()> BaseComms;
inline Slot<Ref<SectorGatewayConnection>()> SectorComms;
inline Slot<Ref<PelorixGatewayConnection>()> PelorixComms;  // chat, alliance, friends

// ---- Events. Their listeners may stay registered when a session ends ----

// The server refuses an order. The values are the object's id and the reason. A popup shows the reason already, so a
// dialog only has to stop waiting.
inline Event<std::string_view, std::string_view> OnActionDenied;
// The server has answered an order: with a new object in the base, a change of what a fleet does, or an offer of
// missing resources.
inline Event<> OnOrderAnswered;
inline Event<> OnFullBaseDataLoaded;
inline Event<> OnTutorialState;
// Raised at most once a frame, if the server has changed something in the base or the state of some work has changed.
// Dialogs then update what they show.
inline Event<> OnBaseChanged;
inline Event<bool> OnBaseCombatStateChanged;  // an attack on the player's base has begun (true) or is over (false)
// The server has sent an event that it keeps until the client has confirmed it. The values are the event's id and time,
// the event itself, and whether it is from an earlier session. If the base isn't loaded yet, the event waits.
inline Event<std::span<const std::string_view>, std::span<const std::string_view>, bool> OnPersistentNotification;
// The server has checked a name that the player has typed. The values are the name, and whether it is allowed.
inline Event<std::string_view, bool> OnNameValidate;
inline Event<> OnMessagesSuspended;  // for a while, the player may not write private messages

// ---- The state of the session ----

inline Slot<int(int flag)> FeatureState;  // the server's value of a feature flag, by its index
inline Slot<bool()> IsInitialBaseDataLoaded;
inline Slot<bool()> BaseInCombat;  // the base is under attack, and orders to it have to wait
// An attack on the base will begin soon. Until then, the player can do everything as usual.
inline Slot<bool()> IsRaidAnnounced;
inline Slot<ViewType()> CurrentViewType;
bool IsBattleShown();  // also true for a replay
inline Slot<TutorialStateType()> TutorialState;
inline Slot<bool()> IsInBase;  // the base is loaded, and no battle is shown
// Whether a script is running, or has ended at most `seconds` ago. `FoughtWithin` tells the same about battles of the
// player's fleets.
inline Slot<bool(float seconds)> RanScriptWithin, FoughtWithin;

// The price in coins for finishing work at once. Work that takes no longer than the free time costs nothing.
inline Slot<int(float seconds, float discount)> CalculateInstantCost;
inline Slot<int()> FreeTimeSeconds;
inline Slot<void(bool isEnabled)> SetCostDiscountEnabled;

inline constexpr int FLAG_MODULE_VERSION = 6, FLAG_UDP_MODE = 19, FLAG_TOTAL_PLAYED_TRACKING_THRESHOLD = 47,
                     FLAG_SHOULD_TRACK_FIRST_PVP_BATTLE = 48;

}  // namespace qd::doors::RootView
