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

// What the player has, and what happens to them:
//
//     const Ref<ModuleController> module = FindInBase<ModuleController>(id);  // one object; see BaseController.h
//     doors::RootView::Base()->OnNewBaseObject.Add<&Dialog::ShowNew>(this);   // what happens there
//     doors::RootView::BaseComms()->Upgrade(id, false);                       // an order
//     doors::RootView::OnActionDenied.Add<&Dialog::ShowRefusal>(this);        // the server's no
//
// An empty answer throws when it is used, which costs one click; test it where it may be missing.
namespace qd::doors::RootView {

// ---- Scopes: the objects of the server, by their ids ----

inline Slot<Ref<BaseController>()> Base;
inline Slot<Ref<FleetManager>()> Fleets;        // the player's fleets, at home and on maps
inline Slot<Ref<BaseQueueAgent>()> QueueAgent;  // work that is under way in the base, and work that could be done
inline Slot<Ref<AllianceController>()> Alliance;
inline Slot<Ref<PlayerRelations>()> Relations;  // who is an ally, a friend or a foe
inline Slot<Ref<PrivateMessagingController>()> Messages;
inline Slot<Ref<SocialFriendsController>()> Friends;
inline Slot<Ref<CombatController>()> Combat;  // the battle or replay that is shown

// ---- Requests for data of other players; see Game/Controllers/Queries ----

inline Slot<Ref<PlayerInfoQueryManager>()> PlayerInfo;  // one player, by the base's server
inline Slot<Ref<GameInfoRequestManager>()> GameInfo;    // many players, by the social service
inline Slot<Ref<LeaderboardRequestManager>()> Leaderboards;

// ---- Channels: for orders and requests. `doors::Session` has that to the account services ----

inline Slot<Ref<BaseGatewayConnection>()> BaseComms;
inline Slot<Ref<SectorGatewayConnection>()> SectorComms;
inline Slot<Ref<PelorixGatewayConnection>()> PelorixComms;  // chat, alliance, friends

// ---- Events. They outlive a session, and so may their listeners ----

// The server refuses an order: the object's id, and the reason. A popup tells the player; a dialog only ends its
// waiting.
inline Event<std::string_view, std::string_view> OnActionDenied;
// An order was answered by a new object in the base, a new activity of a fleet, or an offer of missing resources.
inline Event<> OnOrderAnswered;
inline Event<> OnFullBaseDataLoaded;  // all objects of the base are there
inline Event<> OnTutorialState;       // the server has sent the state of the tutorial
// Raised once a frame if the server has sent news of the base, or a work there has changed. Dialogs then update what
// they show.
inline Event<> OnBaseChanged;
inline Event<bool> OnBaseCombatStateChanged;  // an attack on the player's base has begun, or is over
// An event that the server keeps until the player has seen it: the line up to its bar, the event after the bar, and
// whether it happened before the player came online. Raised once the base is known.
inline Event<std::span<const std::string_view>, std::span<const std::string_view>, bool> OnPersistentNotification;
// a name that the player has typed, and whether it is allowed
inline Event<std::string_view, bool> OnNameValidate;
inline Event<> OnMessagesSuspended;  // the player may write no private messages for a while

// ---- What is known ----

inline Slot<int(int flag)> FeatureState;  // the server's value of a feature flag, by its index
inline Slot<bool()> IsInitialBaseDataLoaded;
inline Slot<bool()> BaseInCombat;  // an attack has begun, and orders to the base have to wait
// raiders will come soon; until then the player can do everything as usual
inline Slot<bool()> IsRaidAnnounced;
inline Slot<ViewType()> CurrentViewType;
bool IsBattleShown();  // also true for a replay
inline Slot<TutorialStateType()> TutorialState;
inline Slot<bool()> IsInBase;  // the base is there, and no battle on the screen
// whether a script or a fight is under way, or ended at most `seconds` ago
inline Slot<bool(float seconds)> RanScriptWithin, FoughtWithin;

// What the player's definitions say of finishing at once; seconds up to the free time cost nothing.
inline Slot<int(float seconds, float discount)> CalculateInstantCost;
inline Slot<int()> FreeTimeSeconds;
inline Slot<void(bool isEnabled)> SetCostDiscountEnabled;

inline constexpr int FLAG_MODULE_VERSION = 6, FLAG_UDP_MODE = 19, FLAG_TOTAL_PLAYED_TRACKING_THRESHOLD = 47,
                     FLAG_SHOULD_TRACK_FIRST_PVP_BATTLE = 48;

}  // namespace qd::doors::RootView
