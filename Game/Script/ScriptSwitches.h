#pragma once
#include <functional>
#include <string_view>

// Remembers what scripts have switched off or changed in the game, such as the interface, and restores it when no
// script is left, also after errors, and at the session's end. Main thread.
namespace qd::ScriptSwitches {

// A function that switches one thing on or off. If there are several, such as types of notices, `what` says which.
using Set = void (*)(std::string_view what, bool isOn);

void Switch(Set set, bool isOn, std::string_view what = {});  // calls `set` only if that changes something
bool IsOff(Set set, std::string_view what = {});

// For changes that aren't just on or off. To be called before each change; only the first call for `what` counts. When
// `putBack` runs, the objects that it uses may be gone.
void PutBackLater(std::string_view what, std::function<void()> putBack);

void AllOn();

}  // namespace qd::ScriptSwitches
