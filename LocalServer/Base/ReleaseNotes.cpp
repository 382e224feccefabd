#include "LocalServer/Base/ReleaseNotes.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Text.h"
#include <fmt/format.h>

namespace qd::server {

// The oldest note comes first. The index of a note is its number.
static constexpr struct Note {
    std::string_view Date, Heading, Title, Text, Item, Theme;
} NOTES[] = {
    {"1797328800", "A place to build", "Your own workshop",
        "Scrap isn't waste any more. Build a workshop in your base, and it turns what your fleets bring home into parts, kits and boxes.\n\n"
        "The boxes that missions bring hold parts for it as well.",
        "MOD_REB_WOR_01", "workshop"},
    {"1797674400", "New hulls", "The Trident takes to the stars",
        "A destroyer for captains who like to be close. It has room for a heavy gun, two light ones and a special part.\n\n"
        "Find the pieces of its blueprint, or get the missing ones for coins, then order it in your ship factory.",
        "HUL_REB_DES_MET_01", "shipyard"},
    {"1798020000", "Commanders wanted", "Fleets with a face",
        "Give a fleet a commander: each has talents of their own, and learns with every battle. Your first one is already waiting under “Fleets”.\n\n"
        "You can also line up your ships as you like. New formations are taught in the academy.\n\nTell others how you fly: <URL>https://captains.example</URL>",
        "CMD_REB_01", "hangar"},
};

static constexpr int COUNT = static_cast<int>(std::size(NOTES));

static Value* ValueOf(Base& base, std::string_view key) {
    BaseObject* manager = base.Find("WhatsNewManager");
    if (!manager) return nullptr;
    const auto found = std::ranges::find(manager->Values, key, &std::pair<std::string, Value>::first);
    return found == manager->Values.end() ? nullptr : &found->second;
}

void TellNewestNote(Base& base) {
    if (Value* newest = ValueOf(base, "newest")) *newest = ToText(COUNT);
}

std::string NoteLines(Base& base, std::string_view from, int direction) {
    BaseObject* manager = base.Find("WhatsNewManager");
    int number = 0;
    if (!manager || !FromText(from, number) || std::abs(direction) > 1) return {};
    number = number == 0 ? COUNT : number + direction;
    if (number < 1 || number > COUNT) return {};
    const Note& note = NOTES[number - 1];
    std::string lines = fmt::format("v,{},wnr,{},{},{},AD:{}:H:{}:T:{}:TX:{}:DT:{}:I:{}\n", manager->Id, number,
        number - 1, number == COUNT ? 0 : number + 1, note.Date, ToBase64(note.Heading), ToBase64(note.Title),
        ToBase64(note.Text), note.Theme, ToBase64(note.Item));
    if (Value* seen = ValueOf(base, "lastSeen"); seen && number == COUNT)
        AppendValueLine(lines, ToText(manager->Id), "lastSeen", *seen = ToText(COUNT));
    return lines;
}

}  // namespace qd::server
