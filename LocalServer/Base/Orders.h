#pragma once
#include "LocalServer/Base/BaseChange.h"
#include <span>

namespace qd::server {

using Words = std::vector<std::string_view>;

// An order to an object of a base. The client sends it as "c ID WORD,VALUE,VALUE", where ID is the object's id. `Run`
// either carries out the order and returns null, or changes nothing and returns the reason. The client has a text for
// each reason, at "dialog.messagebox" in the definitions.
struct OrderHandler {
    // The kind of object that can get the order: "Module" for all buildings, "*" for any object. Empty if the order
    // isn't for an object; its line then contains only the word and the values.
    std::string_view ObjectKind;
    std::string_view Word;
    size_t MinValues;
    const char* (*Run)(BaseChange& base, BaseObject& object, const Words& values);
};

// What happens when work with this tag ends or is cancelled.
struct WorkHandler {
    std::string_view Tag;
    void (*End)(BaseChange& base, BaseObject& object, const Activity& work);
    // Called when the player cancels such work. The player gets back the price anyway, so this is only needed if more
    // must be undone.
    void (*Undo)(BaseChange& base, BaseObject& object, const Activity& work) = nullptr;
};

// The orders and the work of one subject, such as ships.
struct HandlerTables {
    std::span<const OrderHandler> Orders;
    std::span<const WorkHandler> Works;
};
extern const HandlerTables MODULE_HANDLERS, RESEARCH_HANDLERS, SHIP_HANDLERS, FLEET_HANDLERS, ITEM_HANDLERS,
    MISSION_HANDLERS, RAID_HANDLERS, INVITE_HANDLERS, FIGHT_HANDLERS, BOOKMARK_HANDLERS, BLITZ_HANDLERS, HUNT_HANDLERS,
    ACTIVITY_HANDLERS;

// Starts work that costs resources and time, or completes it at once for coins. Returns null, or the reason why that
// isn't possible.
const char* Buy(BaseChange& base, BaseObject& object, std::string_view tag, const Amounts& cost, double seconds,
    std::string_view about, bool isInstant);
Amounts AddCoinsIfInstant(const BaseChange& base, Amounts cost, double seconds, bool isInstant);
void End(BaseChange& base, BaseObject& object);  // completes the object's present work
const char* RunOrder(BaseChange& base, std::string_view line);
std::string_view KindOf(const BaseChange& base, const BaseObject& object);
// Replaces underscores by blanks. Clients send underscores in place of the blanks in a player's text.
std::string WithBlanks(std::string_view word);
inline bool IsSet(const Words& values, size_t index) { return index < values.size() && values[index] == "1"; }

}  // namespace qd::server
