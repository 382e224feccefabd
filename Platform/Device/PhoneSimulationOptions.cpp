#include "Platform/Device/PhoneSimulationOptions.h"
#include "Platform/Base/Text.h"
#include <map>

namespace qd {

static constexpr PhoneSimulationOptions::Switch SWITCHES[] = {
    {"signin", "guest|ask", "how a new player signs in to the local server"},
    {"signin.google", "unsupported|ok|cancel|never|throw", "the phone's own sign-in"},
    {"signin.social", "off|ok|cancel|error", "the social network's sign-in"},
    {"billing", "ok|cancel|queryfail|silent|none", "how the device's store answers a purchase"},
    {"billing.owned", "|*", "products that were paid but never delivered, between commas"},
    {"gateway.login", "|*", "a code with which the game's server refuses the player, such as SUSPENDED"},
    {"gateway.payment", "ok|nostart|noreceipt", "what the game's server says to a purchase"},
    {"gateway.lag", "|*", "seconds by which all answers of the servers are delayed: 0.3 is what most players have"},
    {"gateway.playtime", "|*", "minutes after which the game's server ends a session"},
    {"gateway.maintenance", "|*", "minutes until the game's servers go down"},
    {"gateway.lessons", "on|off", "whether new players get lessons"},
    {"gateway.neighbours", "on|off", "whether the computer's captains speak, write and ask for things"},
    {"gateway.day", "|*", "the server's day of the month and hour: \"8 20.5\""},
    {"gateway.event", "|*", "an event that begins at once, and its minutes: \"war 30\""},
    {"gateway.gallery", "|on",
        "offers a battle and a recording, both named \"gallery\", of all that a server can tell of a battle"},
    {"age", "verified|supervised|unknown|pending|denied|error|none", "what the phone says about the player's age"},
    {"achievements", "unsupported|ok|retry|error", "how the phone's games service answers"},
    {"image", "chooser|cancel|*", "the picture that the player picks: a file's path"},
    {"push", "|*", "the token for push messages"},
    {"ping", "real|fail", "whether pings are answered"},
};
static std::map<std::string, std::string, std::less<>> sGiven;

std::span<const PhoneSimulationOptions::Switch> PhoneSimulationOptions::Switches() { return SWITCHES; }

bool PhoneSimulationOptions::IsSwitch(std::string_view name) {
    return std::ranges::find(SWITCHES, name, &Switch::Name) != std::end(SWITCHES);
}

bool PhoneSimulationOptions::Set(std::string_view name, std::string_view value) {
    const Switch* found = std::ranges::find(SWITCHES, name, &Switch::Name);
    if (found == std::end(SWITCHES)) return false;
    const auto values = Split(found->Values, '|');
    if (std::ranges::find(values, value) == values.end() && values.back() != "*") return false;
    sGiven[std::string(name)] = value;
    return true;
}

std::string_view PhoneSimulationOptions::Get(std::string_view name) {
    if (const auto given = sGiven.find(name); given != sGiven.end()) return given->second;
    const Switch* found = std::ranges::find(SWITCHES, name, &Switch::Name);
    return found == std::end(SWITCHES) ? std::string_view() : found->Values.substr(0, found->Values.find('|'));
}

void PhoneSimulationOptions::Reset() { sGiven.clear(); }

}  // namespace qd
