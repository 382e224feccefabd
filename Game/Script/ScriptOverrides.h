#pragma once
#include <functional>
#include <string_view>

// Remembers what scripts have switched off or changed in the game, such as parts of the interface. Restores it when no
// script is left, even after errors, and at the end of the session. Main thread.
namespace qd::ScriptOverrides {

// A function that switches something on or off. If it is for several things, such as types of notices, `what` says
// which one.
using Set = void (*)(std::string_view what, bool isOn);

void Switch(Set set, bool isOn, std::string_view what = {});  // calls `set` only if the state changes
bool IsOff(Set set, std::string_view what = {});

// For changes that aren't just on or off. Call it before each change; only the first call for each `what` has an
// effect. When `restore` runs, the objects that it uses may be gone.
void RestoreLater(std::string_view what, std::function<void()> restore);

void AllOn();

}  // namespace qd::ScriptOverrides
