#pragma once
#include "Game/Utils/Stats/StatRules.h"

namespace qd {

// What the info button of a stat shows: a text, and rows with further stats.
struct StatTopic {
    std::string Title, Text, Icon;
    std::vector<StatRow> Rows = {};
};

// Returns what the info buttons show. Items are given by their paths in the data tree.
namespace StatTopics {

// All stats of a group that the item has; `HIDDEN` leaves out values of 0. Without an item, the topic only has a text.
enum class Zeros { SHOWN, HIDDEN };
StatTopic OfGroup(const std::string& item, std::string_view contextKey, Zeros zeros);
StatTopic OfRole(std::string_view stat);  // explains a role of ships, such as "stats_ship_role_fighter"
StatTopic OfSpawnedShip(const std::string& ship);
// These functions explain an item that only works under a condition, or a list of such items. `other` and `others` are
// the paths of items to compare with, or empty.
StatTopic OfTrigger(const std::string& item, const std::string& other);
StatTopic OfConditionalWeapon(const std::string& weapon, const std::string& other);
StatTopic OfConditionalWeapons(const std::string& list, const std::string& others);

bool IsConditionalTrigger(std::string_view stat);
bool IsConditionalWeapon(const Context& item);

}  // namespace StatTopics
}  // namespace qd
