#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include <optional>
#include <span>
#include <string_view>

namespace qd {
class ObjectController;
enum class ViewType;
}  // namespace qd

// The heads-up display, and what covers it.
namespace qd::doors::Hud {

inline Slot<void(ViewType target)> EnableLoadingScreen;
inline Slot<void()> DisableLoadingScreen;
// Advances the progress bar of the loading screen. The start of the game has 14 steps.
inline Slot<void(float steps)> ItemFinishedLoading;
inline Slot<bool()> IsLoadingScreenActive;
inline Slot<void(bool isPaused)> PauseLoadingTexts;  // pauses the texts while the player has to choose something
inline Slot<void(bool canTimeOut)> SetLoadingScreenTimeOut;
inline Slot<float()> TimeSinceLoadingScreenDisabled;  // seconds; 0 while the loading screen is shown

// The area of the tab that selects this fleet, relative to the middle of the screen. No value if there is no such tab,
// or if it is hidden.
inline Slot<std::optional<Rect>(const ObjectController& target)> TabOf;
// Does the same as a tap on the tab of the fleet with this number. Always returns true, so that nothing else handles
// the number key that calls this.
inline Slot<bool(int index)> SelectFleetTab;
// for scripts: while disabled, a tap on a tab doesn't select its fleet
inline Slot<void(bool isDisabled)> SetFleetSelectionDisabled;
inline Slot<void(int state)> SetFleetTrayState;  // 0: full, 1: half open, 2: closed
// Opens the panel that slides out of a button: "missions", "bookmarks" or "sectors".
inline Slot<void(std::string_view name)> OpenFlyout;
inline Slot<bool()> AreShortcutKeysOff;  // true while a script wants the player to use the buttons on the screen

// ---- The context menu; see `MenuActions` for what its buttons do ----

// Selects an object that the player has tapped on a map or on the HUD. The object is marked, and its menu opens. Null,
// or the object that is selected already, clears the selection.
inline Slot<void(ObjectController* target)> SelectObject;
// Gives the selected fleet the usual order for the target or, without a target, for the place. Returns false if the
// fleet can't do that; a menu at that place then shows the reason.
inline Slot<bool(ObjectController* target, Vector2 place)> SendFleet;
// Opens the menu for an empty place on a map. `tag` and `state` name a menu in the file "ContextMenuData.asset".
inline Slot<void(std::string_view tag, std::string_view state, std::string_view contextPath, Vector2 place)>
    SpawnCustomContextMenu;
inline Slot<Vector2()> GetContextMenuTargetPoint;           // the place on the map to which the menu belongs
inline Slot<void(bool isDisabled)> SetContextMenuDisabled;  // for scripts; also closes the menu
// Presses the menu's button for an `ACTION_TYPE`. Returns false if there is none.
inline Slot<bool(int action)> TriggerContextMenuFromKey;
inline Slot<bool()> IsContextMenuOpen;
inline Slot<bool(const ObjectController& object)> IsCurrentContextTarget;
// The areas of the menu's title and buttons, relative to the middle of the screen. Empty while the menu is closed. The
// span is valid until the next call.
inline Slot<std::span<const Rect>()> ContextMenuAreas;

}  // namespace qd::doors::Hud
