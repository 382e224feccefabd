#include "Platform/Device/Scenario.h"
#include "Platform/Base/Text.h"
#include <map>

namespace qd {

static constexpr Scenario::Switch SWITCHES[] = {
    {"signin", "guest|ask", "how a new player of the local world signs in"},
    {"signin.google", "unsupported|ok|cancel|never|throw", "the phone's own sign-in"},
    {"signin.social", "off|ok|cancel|error", "the social network's sign-in"},
    {"billing", "ok|cancel|queryfail|silent|none", "the store of the device"},
    {"billing.owned", "|*", "products that were paid but never delivered, between commas"},
    {"gateway.login", "|*", "a code with which the game's server refuses the player, such as SUSPENDED"},
    {"gateway.payment", "ok|nostart|noreceipt", "what the game's server says to a purchase"},
    {"gateway.lag", "|*", "seconds until an answer of the game's servers is there: 0.3 is far away"},
    {"gateway.playtime", "|*", "minutes after which the game's server ends a session"},
    {"gateway.maintenance", "|*", "minutes until the game's servers go down"},
    {"gateway.lessons", "on|off", "whether new players are led through their first hours"},
    {"gateway.neighbours", "on|off", "whether the captains of the ring speak, write and ask for things"},
    {"gateway.day", "|*", "the day and hour that it is in the ring from now on: \"8 20.5\""},
    {"gateway.event", "|*", "what begins in the ring at once, and for how many minutes: \"war 30\""},
    {"gateway.gallery", "|on", "shows all that a battle can tell as the battle and the recording \"gallery\""},
    {"age", "verified|supervised|unknown|pending|denied|error|none", "what is known of the player's age"},
    {"achievements", "unsupported|ok|retry|error", "the games service"},
    {"image", "chooser|cancel|*", "the picture that the player picks: a file's path"},
    {"push", "|*", "the token for push messages"},
    {"ping", "real|fail", "whether pings are answered"},
};
static std::map<std::string, std::string, std::less<>> sGiven;

std::span<const Scenario::Switch> Scenario::Switches() { return SWITCHES; }

bool Scenario::IsSwitch(std::string_view name) {
    return std::ranges::find(SWITCHES, name, &Switch::Name) != std::end(SWITCHES);
}

bool Scenario::Set(std::string_view name, std::string_view value) {
    const Switch* found = std::ranges::find(SWITCHES, name, &Switch::Name);
    if (found == std::end(SWITCHES)) return false;
    const auto values = Split(found->Values, '|');
    if (std::ranges::find(values, value) == values.end() && values.back() != "*") return false;
    sGiven[std::string(name)] = value;
    return true;
}

std::string_view Scenario::Get(std::string_view name) {
    if (const auto given = sGiven.find(name); given != sGiven.end()) return given->second;
    const Switch* found = std::ranges::find(SWITCHES, name, &Switch::Name);
    return found == std::end(SWITCHES) ? std::string_view() : found->Values.substr(0, found->Values.find('|'));
}

void Scenario::Reset() { sGiven.clear(); }

}  // namespace qd
