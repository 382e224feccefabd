#pragma once
#include "LocalServer/Base/BaseChange.h"
#include <span>

namespace qd::server {

using Words = std::vector<std::string_view>;

// An order to an object of a base: "c ID WORD,VALUE,VALUE". `Run` answers with the reason when it refuses, and then has
// changed nothing; each reason has a text in the definitions (`dialog.messagebox`).
struct Order {
    // The kind of object that takes it; "Module": all buildings; "*": any; "": the line is "WORD VALUE VALUE".
    std::string_view Of;
    std::string_view Word;
    size_t Values;  // at least so many
    const char* (*Run)(BaseChange& base, BaseObject& object, const Words& values);
};

// What an object can be busy with.
struct Work {
    std::string_view Tag;
    void (*End)(BaseChange& base, BaseObject& object, const Activity& work);
    // What else happens when the work is cancelled; what was paid comes back in any case.
    void (*Undo)(BaseChange& base, BaseObject& object, const Activity& work) = nullptr;
};

struct Rulebook {
    std::span<const Order> Orders;
    std::span<const Work> Works;
};
extern const Rulebook MODULE_RULES, RESEARCH_RULES, SHIP_RULES, FLEET_RULES, ITEM_RULES, MISSION_RULES, RAID_RULES,
    INVITE_RULES, FIGHT_RULES, BOOKMARK_RULES, BLITZ_RULES, HUNT_RULES, ACTIVITY_RULES;

// For all that costs resources and time: begins it, or has it done at once for coins. Answers with the reason if it
// can't.
const char* Buy(BaseChange& base, BaseObject& object, std::string_view tag, const Amounts& cost, double seconds,
    std::string_view about, bool isInstant);
Amounts PriceWithCoins(const BaseChange& base, Amounts cost, double seconds, bool isInstant);
void End(BaseChange& base, BaseObject& object);                 // what it is busy with
const char* RunOrder(BaseChange& base, std::string_view line);  // one order may lead to another
std::string_view KindOf(const BaseChange& base, const BaseObject& object);
// What a player has written: blanks travel as underscores.
std::string WithBlanks(std::string_view word);
inline bool IsSet(const Words& values, size_t index) { return index < values.size() && values[index] == "1"; }

}  // namespace qd::server
