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
inline Slot<void(float steps)> ItemFinishedLoading;  // a start has 14 steps
inline Slot<bool()> IsLoadingScreenActive;
inline Slot<void(bool isPaused)> PauseLoadingTexts;  // while the player chooses something
inline Slot<void(bool canTimeOut)> SetLoadingScreenTimeOut;
inline Slot<float()> TimeSinceLoadingScreenDisabled;  // seconds; 0 while it is up

// the area of the target's fleet tab, in units from the middle of the screen; nothing if it has no tab
inline Slot<std::optional<Rect>(const ObjectController& target)> TabOf;
// Does what a tap on it does; tabs count from 1. True when the key is used up.
inline Slot<bool(int index)> SelectFleetTab;
inline Slot<void(bool isDisabled)> SetFleetSelectionDisabled;  // by scripts: tabs choose no fleet
inline Slot<void(int state)> SetFleetTrayState;                // full, half open or closed: from 0 on
// what slides out of a button: "missions", "bookmarks", "sectors"
inline Slot<void(std::string_view name)> OpenFlyout;
inline Slot<bool()> AreShortcutKeysOff;  // a script wants the player to use what they see

// ---- The context menu. What its buttons do stands in `MenuActions` beside each family of dialogs ----

// Selects what the player has tapped, on a map or on the display: it alone is marked, and has the menu. Null, or the
// same object once more, selects nothing.
inline Slot<void(ObjectController* target)> Choose;
// Gives the selected fleet the usual order for that target: it attacks a foe, or enters a gate. Without a target it
// flies to the place, or leaves the planet if that is beyond its border. False if it can't: a menu there says why.
inline Slot<bool(ObjectController* target, Vector2 place)> SendFleet;
// Opens the menu for a place on a map without an object, such as empty space: content knows it by tag and state.
inline Slot<void(std::string_view tag, std::string_view state, std::string_view contextPath, Vector2 place)>
    SpawnCustomContextMenu;
inline Slot<Vector2()> GetContextMenuTargetPoint;           // that place
inline Slot<void(bool isDisabled)> SetContextMenuDisabled;  // by scripts; closes it either way
inline Slot<bool(int action)> TriggerContextMenuFromKey;    // an `ACTION_TYPE`; true when a button took it
inline Slot<bool()> IsContextMenuOpen;
inline Slot<bool(const ObjectController& object)> IsCurrentContextTarget;
// Its name and its buttons, in units from the middle of the screen; nothing while it is closed. Valid until it is asked
// again.
inline Slot<std::span<const Rect>()> ContextMenuAreas;

}  // namespace qd::doors::Hud
