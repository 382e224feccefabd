#pragma once
#include <functional>
#include <string_view>

// What scripts have switched off or changed in the game, such as the interface. It comes back when no script is left to
// do so, whatever went wrong in them, and with the session's end. Main thread.
namespace qd::ScriptSwitches {

// Switches one thing on or off. `what` may say which of several, such as a type of notices.
using Set = void (*)(std::string_view what, bool isOn);

void Switch(Set set, bool isOn, std::string_view what = {});  // calls `set` only if that changes something
bool IsOff(Set set, std::string_view what = {});

// For what has more than two states. To be called before each change: the first call counts. By the time `putBack`
// runs, the objects that it names may be gone.
void PutBackLater(std::string_view what, std::function<void()> putBack);

void AllOn();

}  // namespace qd::ScriptSwitches
