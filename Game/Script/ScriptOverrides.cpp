#include "Game/Script/ScriptOverrides.h"
#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace qd {

static std::vector<std::pair<ScriptOverrides::Set, std::string>> sSwitchedOff;
static std::vector<std::pair<std::string, std::function<void()>>> sChanged;

void ScriptOverrides::Switch(Set set, bool isOn, std::string_view what) {
    const std::pair<Set, std::string> entry(set, what);
    const auto off = std::ranges::find(sSwitchedOff, entry);
    if (isOn == (off == sSwitchedOff.end())) return;
    if (isOn) sSwitchedOff.erase(off);
    else sSwitchedOff.push_back(entry);
    set(what, isOn);
}

bool ScriptOverrides::IsOff(Set set, std::string_view what) {
    return std::ranges::find(sSwitchedOff, std::pair<Set, std::string>(set, what)) != sSwitchedOff.end();
}

void ScriptOverrides::RestoreLater(std::string_view what, std::function<void()> restore) {
    if (std::ranges::find(sChanged, what, [](const auto& each) -> std::string_view { return each.first; })
        == sChanged.end())
        sChanged.emplace_back(what, std::move(restore));
}

void ScriptOverrides::AllOn() {
    for (const auto& [set, what] : std::exchange(sSwitchedOff, {})) set(what, true);
    for (const auto& [what, restore] : std::exchange(sChanged, {})) restore();
}

}  // namespace qd
