#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include <string>

namespace qd {
class CommonView;
class Worker;
enum class ViewType;
struct CombatInitParams;
struct ViewRequest;
}  // namespace qd

// Shows the player another part of the game. The object that is shown is `ICommonView::Current()`, its kind
// `doors::RootView::CurrentViewType()`. The view switcher opens this door.
namespace qd::doors::Views {

// These requests change the view. A worker says what happens once it is there, such as where the camera goes; null for
// the usual.
inline Slot<void(ViewRequest request)> RequestView;  // any kind, with what makes it: `Game/Views/ViewRequest.h`
inline Slot<void(Ref<Worker> viewSwitchWorker)> RequestBaseView;
inline Slot<void()> GoHome;  // to the base, and to its defence while raiders are there
inline Slot<void(int mapId, Ref<Worker> viewSwitchWorker)> RequestMetaView;  // a planet or a sector
// joins the battle, or watches it: `Game/Views/ViewInitParams.h`
inline Slot<void(const CombatInitParams& battle)> RequestCombatView;
// shows the replay of a battle, by its name in the battle's report
inline Slot<void(std::string_view filename)> RequestCombatReplayView;
inline Slot<bool(std::string_view encounterId, int fleetIndex, std::string_view fleetEncounterId)>
    RequestCombatEncounterView;
// the place of the battle that is shown: "MAP,X,Y" as players read it; empty without one
inline Slot<std::string()> BattlePlace;
inline Slot<void()> LeaveBattle;      // does nothing if there is no battle
inline Slot<void()> LeaveLostBattle;  // called once the player has read that the battle is lost
inline Slot<int()> CurrentMapId;      // -1 while no map is shown
inline Slot<bool()> ChangeViewPending;

// the objects of the view are known, perhaps after they were sent again
inline Event<> OnControllerDataLoaded;
// The view also has the pictures of its objects: the camera can follow them, and the player sees them.
inline Event<> OnReady;
// The old view has gone, and a view of this type comes, which may be a battle. Listeners are what lies over the views,
// and whoever refers to objects of the old view.
inline Event<ViewType> OnViewTypeChanged;
inline Event<CommonView&> OnViewSwitchComplete;  // a base, planet or sector is shown
inline Event<> OnMapIdChanged;
inline Event<bool> OnFullscreenStateChanged;

}  // namespace qd::doors::Views
