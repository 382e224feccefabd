#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <optional>

namespace qd {

// One line in the list of an item's stats. All paths start at the root of the data tree, so that labels can be bound to
// the values.
struct StatRow {
    std::string Stat;  // a placeholder for the stat's text, such as "[/s.stats_dps]", or the text itself
    // the path of the object that has the stat: the item, or another one that adds stats to the item
    std::string Item;
    std::string InfoItem = {};  // the path of the object that the info button explains; empty: there is no info button
    // A sprite, and a colour such as "#FF8000". If they are empty, the stat's own icon and colour are used.
    std::string Icon = {}, Color = {};
    // The stat that the info button explains, if it isn't `Stat`. If this is set and `InfoItem` is empty, the info
    // button shows only a text.
    std::string InfoStat = {};
    std::string AppliesTo = {};  // a text that says to what the stat applies
    // the path of the item with which this row is compared; empty: the same one as for the other rows
    std::string Other = {};
    bool IsHighlighted = false;
    bool IsLost = false;  // whether only the item for the comparison has this stat
    bool operator==(const StatRow&) const = default;
};

// Decides which stats of an item are shown, and how. All lists, tables and popups use these rules. The functions only
// read the data tree.
namespace StatRules {

using Text = std::string_view;

// Returns the key of a stat's text, such as "stats_dps" for the placeholder "[/s.stats_dps]".
std::string KeyOf(Text stat);

// ---- Rows ----

// The lists of stats that an item has for different purposes. Each name is also the key of the list in the definition.
enum class StatType { stats, keyStats, commonStats, bonusStats };
std::vector<StatRow> RowsOf(const std::string& item, StatType type, Text otherList = {});

// The stats for panels with little room. They come from two lists: one of the item itself, and one for all items of its
// kind.
struct Selection {
    std::string Direct = {};
    // the name of a list for all items of this kind, or a placeholder that is replaced by this name, such as
    // "[type.keyStats]"
    std::string List = {};
    bool UsesBoth = false;  // false: `List` is only used if `Direct` is empty
    bool ShowsEmptyText = false;
    int Most = 6;  // the highest number of rows; the least important rows are left out
};
std::vector<StatRow> RowsOf(const std::string& item, const Selection& selection);

// The row of one stat; no value if the item can't have the stat.
std::optional<StatRow> RowOf(const std::string& item, Text stat);
bool HasStat(const Context& item, Text stat);  // also true for stats that only have a text and show no value
// Returns the path of the object that has the stat: the item, or another one that adds stats to the item. Empty if none
// of them has it.
std::string FindStat(std::string item, Text stat);

// The abilities of a ship or module, from a fixed list. `list` is the key of this list in "dialog.shipStats", such as
// "Ship". Abilities whose condition is false are left out.
std::vector<StatRow> RowsOfShip(const std::string& ship, Text list);
// Evaluates a condition such as "shield_health > 0". A condition with fewer than three words is always true.
bool Holds(const Context& item, Text condition);

// ---- The content of a row ----

// Returns the name of a stat and its value. The value may be a placeholder, which labels fill in.
std::pair<std::string, std::string> NameAndValue(Text stat);
std::string IconOf(Text stat, const Context& item);

// ---- Comparing ----

// the key of the value that the stat shows, such as "dps"; may be empty
std::string PropertyOf(const Context& item, Text stat);
struct Change {
    // The difference from the other item, such as "+38", or a text which says that the stat is new.
    std::string Text;
    bool IsBetter = false;
    bool IsMixed = false;  // neither better nor worse; the info button explains the difference
    bool IsMore = false;   // whether the number is higher, which is worse for weights and durations
    const char* ColorName() const {
        if (IsMixed) return "textDim";
        return IsBetter ? "good" : "badLight";
    }
};
// no value if there is no difference
std::optional<Change> Compare(const Context& item, const Context& other, Text stat);
// Returns the lowest and the highest value of a stat, as one text, for an item that has several levels. Empty if all
// levels have the same value.
std::string RangeOf(const Context& item, const Context& highest, Text stat);
// Also true if the items differ only in effects that need a condition.
bool Differs(const Context& item, const Context& other, Text stat);

}  // namespace StatRules
}  // namespace qd
