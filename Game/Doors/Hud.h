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

// The heads-up display and what covers it.
namespace qd::doors::Hud {

inline Slot<void(ViewType target)> EnableLoadingScreen;
inline Slot<void()> DisableLoadingScreen;
// moves the progress of the loading screen on; the start of the game has 14 steps
inline Slot<void(float steps)> ItemFinishedLoading;
inline Slot<bool()> IsLoadingScreenActive;
inline Slot<void(bool isPaused)> PauseLoadingTexts;  // while the player has to choose something
inline Slot<void(bool canTimeOut)> SetLoadingScreenTimeOut;
inline Slot<float()> TimeSinceLoadingScreenDisabled;  // seconds; 0 while the loading screen is shown

// the area of the target's fleet tab, in units from the middle of the screen; nothing if it has no tab
inline Slot<std::optional<Rect>(const ObjectController& target)> TabOf;
// Does what a tap on a fleet's tab does. Tabs count from 1. True when the tab has used the key.
inline Slot<bool(int index)> SelectFleetTab;
inline Slot<void(bool isDisabled)> SetFleetSelectionDisabled;  // for scripts: taps on tabs then select no fleet
inline Slot<void(int state)> SetFleetTrayState;                // full, half open or closed: from 0 on
// opens the panel that slides out of a button: "missions", "bookmarks", "sectors"
inline Slot<void(std::string_view name)> OpenFlyout;
inline Slot<bool()> AreShortcutKeysOff;  // while a script wants the player to use the buttons on the screen

// ---- The context menu. `MenuActions` beside each family of dialogs has the actions of its buttons ----

// Selects what the player has tapped, on a map or on the HUD: it alone is marked, and has the menu. Null, or the
// same object once more, selects nothing.
inline Slot<void(ObjectController* target)> Choose;
// Gives the selected fleet the usual order for that target: it attacks a foe, or enters a gate. Without a target it
// flies to the place, or leaves the planet if that is beyond its border. False if it can't: a menu there says why.
inline Slot<bool(ObjectController* target, Vector2 place)> SendFleet;
// Opens the menu for a place on a map without an object, such as empty space: content knows it by tag and state.
inline Slot<void(std::string_view tag, std::string_view state, std::string_view contextPath, Vector2 place)>
    SpawnCustomContextMenu;
inline Slot<Vector2()> GetContextMenuTargetPoint;           // the place on the map for which the menu is open
inline Slot<void(bool isDisabled)> SetContextMenuDisabled;  // for scripts; also closes the menu
// `action` is an `ACTION_TYPE`; true when a button has used it
inline Slot<bool(int action)> TriggerContextMenuFromKey;
inline Slot<bool()> IsContextMenuOpen;
inline Slot<bool(const ObjectController& object)> IsCurrentContextTarget;
// The areas of the menu's title and buttons, in units from the middle of the screen. Nothing while the menu is closed.
// Valid until this is called again.
inline Slot<std::span<const Rect>()> ContextMenuAreas;

}  // namespace qd::doors::Hud
