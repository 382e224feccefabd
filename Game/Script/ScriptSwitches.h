#pragma once
#include <functional>
#include <string_view>

// What scripts have switched off or changed in the game, such as the interface. It comes back when no script is left to
// do so, whatever went wrong in them, and with the session's end. Main thread.
namespace qd::ScriptSwitches {

// Does it: `what` may say which of several, such as a type of notices.
using Set = void (*)(std::string_view what, bool isOn);

void Switch(Set set, bool isOn, std::string_view what = {});  // once for each change
bool IsOff(Set set, std::string_view what = {});

// For what has more than two states: before the first change of it. Nothing that it names may be thought to live on.
void PutBackLater(std::string_view what, std::function<void()> putBack);

void AllOn();

}  // namespace qd::ScriptSwitches
