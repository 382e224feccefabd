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

// A worker says what happens once the view is there, such as where the camera goes; null for what is usual.
inline Slot<void(ViewRequest request)> RequestView;  // any kind, with what makes it: `Game/Views/ViewRequest.h`
inline Slot<void(Ref<Worker> viewSwitchWorker)> RequestBaseView;
inline Slot<void()> GoHome;  // to the base, and to its defence while raiders are there
inline Slot<void(int mapId, Ref<Worker> viewSwitchWorker)> RequestMetaView;  // a planet or a sector
// joins it, or watches it: `Game/Views/ViewInitParams.h`
inline Slot<void(const CombatInitParams& battle)> RequestCombatView;
// a stored one, by its name in the battle's report
inline Slot<void(std::string_view filename)> RequestCombatReplayView;
inline Slot<bool(std::string_view encounterId, int fleetIndex, std::string_view fleetEncounterId)>
    RequestCombatEncounterView;
inline Slot<std::string()> BattlePlace;  // of the one on the screen: "MAP,X,Y" as players read it; empty without one
inline Slot<void()> LeaveBattle;         // whatever it is about; nothing without one
inline Slot<void()> LeaveLostBattle;     // once the player has read of it
inline Slot<int()> CurrentMapId;         // -1 while no map is shown
inline Slot<bool()> ChangeViewPending;

inline Event<> OnControllerDataLoaded;  // the view that is shown knows its objects, perhaps anew
// The view has the objects' pictures, too: the camera can follow one, and the player sees it.
inline Event<> OnReady;
// The old view has gone and one of this kind comes, also a battle. For the display over the views, and for whoever
// refers to objects of the old one.
inline Event<ViewType> OnViewTypeChanged;
inline Event<CommonView&> OnViewSwitchComplete;  // a base, planet or sector is shown
inline Event<> OnMapIdChanged;
inline Event<bool> OnFullscreenStateChanged;

}  // namespace qd::doors::Views
