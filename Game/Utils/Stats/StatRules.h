#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <optional>

namespace qd {

// One line of an item's stats. All places are paths of the data tree from its root, so that labels can follow their
// values.
struct StatRow {
    std::string Stat;       // as lists name it, "[/s.stats_dps]"; or a finished text
    std::string Item;       // whose stat it is: the item's, or that of one of its modifiers
    std::string Info = {};  // what its info button explains; empty: there is no more to say
    // Empty: the icon and the colour of the stat itself.
    std::string Icon = {}, Color = {};  // a sprite, and a colour of the data as "#FF8000"
    // The stat that the info button explains; without `Info`, it explains that in words only.
    std::string Topic = {};
    std::string About = {};      // whom or what the stat holds for, as a finished text
    std::string Other = {};      // the item to compare it with, if not the one of the whole list
    bool IsHighlighted = false;  // it needs the player's attention
    bool IsLost = false;         // only what the item is compared with has it
    bool operator==(const StatRow&) const = default;
};

// Which stats an item shows, and how: the same for all lists, tables and popups. Only reads; what is missing gives no
// row.
namespace StatRules {

using Text = std::string_view;

// "stats_dps" of "[/s.stats_dps@finalItemType]".
std::string KeyOf(Text stat);

// ---- Rows ----

// Names the list of stats that an item has for each purpose: `keyStats` is its key in the definition.
enum class StatType { stats, keyStats, commonStats, bonusStats };
std::vector<StatRow> RowsOf(const std::string& item, StatType type, Text otherList = {});

// For panels with little room: stats that the item itself lists, then those of a list for its kind.
struct Selection {
    std::string Direct = {};  // the path of the item's own list
    std::string List = {};    // the name of the list for its kind, or where the item says it: "[type.keyStats]"
    bool UsesBoth = false;    // else `List` is only used when `Direct` is empty
    bool SaysThatThereAreNone = false;
    int Most = 6;  // rows; beyond that the least important ones are left out
};
std::vector<StatRow> RowsOf(const std::string& item, const Selection& selection);

// The row of one stat; none if the item can't have it.
std::optional<StatRow> RowOf(const std::string& item, Text stat);
bool HasStat(const Context& item, Text stat);  // also true for a stat that doesn't show a value of the item
// the place that has the stat: the item, or one of its modifiers; empty: none
std::string FindStat(std::string item, Text stat);

// A fixed list of what a ship, a design or a module can do, "Ship" of "dialog.shipStats". Each has a condition.
std::vector<StatRow> RowsOfShip(const std::string& ship, Text list);
// such as "shield_health > 0"; with fewer than three words it always holds
bool Holds(const Context& item, Text condition);

// ---- What a row shows ----

// "Damage" and "[dps:,]": labels fill in the second one.
std::pair<std::string, std::string> NameAndValue(Text stat);
std::string IconOf(Text stat, const Context& item);  // a sprite

// ---- Comparing ----

std::string PropertyOf(const Context& item, Text stat);  // the item's value that the stat shows, "dps"; or nothing
struct Change {
    // "+38": what the item has more than the other one; or that it is new
    std::string Text;
    bool IsBetter = false;
    bool IsMixed = false;  // neither better nor worse: its info button tells what differs
    bool IsMore = false;   // the number is greater, which is worse for weights and durations
    const char* ColorName() const {
        if (IsMixed) return "textDim";
        return IsBetter ? "good" : "badLight";
    }
};
std::optional<Change> Compare(const Context& item, const Context& other, Text stat);  // none: the same
// "360 \u2013 490" for what comes in levels; empty: the same in all
std::string RangeOf(const Context& item, const Context& highest, Text stat);
bool Differs(const Context& item, const Context& other, Text stat);  // also if only effects under a condition differ

}  // namespace StatRules
}  // namespace qd
