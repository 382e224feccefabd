#pragma once
#include <functional>
#include <string_view>

// Remembers what scripts have switched off or changed in the game, such as parts of the interface. Restores it when no
// script is left, even after errors, and at the end of the session. Main thread.
namespace qd::ScriptOverrides {

// A function that switches something on or off. `what` says which thing, if the function is for several.
using Set = void (*)(std::string_view what, bool isOn);

void Switch(Set set, bool isOn, std::string_view what = {});  // calls `set` only if the state changes
bool IsOff(Set set, std::string_view what = {});

// Remembers how to undo a change that isn't just on or off. Call this before each change. Only the first `restore` for
// each `what` is kept. It must check that the objects it uses still exist.
void RestoreLater(std::string_view what, std::function<void()> restore);

void AllOn();

}  // namespace qd::ScriptOverrides
