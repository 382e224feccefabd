#include "Game/Script/ScriptSwitches.h"
#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace qd {

static std::vector<std::pair<ScriptSwitches::Set, std::string>> sSwitchedOff;

void ScriptSwitches::Switch(Set set, bool isOn, std::string_view what) {
    const std::pair<Set, std::string> entry(set, what);
    const auto off = std::ranges::find(sSwitchedOff, entry);
    if (isOn == (off == sSwitchedOff.end())) return;
    if (isOn) sSwitchedOff.erase(off);
    else sSwitchedOff.push_back(entry);
    set(what, isOn);
}

void ScriptSwitches::AllOn() {
    for (const auto& [set, what] : std::exchange(sSwitchedOff, {})) set(what, true);
}

}  // namespace qd
