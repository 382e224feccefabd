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

// Shows other parts of the game to the player. `ISceneView::Current()` returns the present view,
// `doors::RootView::CurrentViewType()` its type. The view switcher provides these functions.
namespace qd::doors::Views {

// These functions request another view. Once the view is there, the game runs the worker: a task that can, for example,
// move the camera. Null stands for the view's default worker.
inline Slot<void(ViewRequest request)> RequestView;  // for views of any kind; see `Game/Views/ViewRequest.h`
inline Slot<void(Ref<Worker> viewSwitchWorker)> RequestBaseView;
inline Slot<void()> GoHome;  // shows the base, or its defence if it is under attack
inline Slot<void(int mapId, Ref<Worker> viewSwitchWorker)> RequestMetaView;  // a planet or a sector
// Joins a battle, or watches it; see `Game/Views/ViewInitParams.h`.
inline Slot<void(const CombatInitParams& battle)> RequestCombatView;
// Shows the replay of a battle. `filename` is in the battle's report.
inline Slot<void(std::string_view filename)> RequestCombatReplayView;
inline Slot<bool(std::string_view encounterId, int fleetIndex, std::string_view fleetEncounterId)>
    RequestCombatEncounterView;
// The position of the battle that is shown, as players read it: "MAP,X,Y". Empty if no battle is shown.
inline Slot<std::string()> BattlePlace;
inline Slot<void()> LeaveBattle;
inline Slot<void()> LeaveLostBattle;  // called once the player has read that the battle is lost
inline Slot<int()> CurrentMapId;      // -1 while no map is shown
inline Slot<bool()> ChangeViewPending;

// The data of the view's objects is complete. Raised again if the server sends it again.
inline Event<> OnControllerDataLoaded;
// The pictures of the view's objects are there, too. From now on the player sees them, and the camera can follow them.
inline Event<> OnReady;
// The old view is gone, and a view of this type follows, such as a battle. Event handlers should forget all objects of
// the old view.
inline Event<ViewType> OnViewTypeChanged;
inline Event<CommonView&> OnViewSwitchComplete;  // a base, a planet or a sector is shown
inline Event<> OnMapIdChanged;
inline Event<bool> OnFullscreenStateChanged;

}  // namespace qd::doors::Views
