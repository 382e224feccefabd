#pragma once
#include "Game/Utils/Stats/StatRules.h"

namespace qd {

// What the info button of a stat explains: some words, and more stats. Texts are finished.
struct StatTopic {
    std::string Title, Text, Icon;
    std::vector<StatRow> Rows = {};
};

// Items are places of the data tree, as in a `StatRow`; what isn't there gives an empty topic. Only reads.
namespace StatTopics {

// All stats of a group that the item has; `HIDDEN` leaves out values of 0. Without an item the topic has only words.
enum class Zeros { SHOWN, HIDDEN };
StatTopic OfGroup(const std::string& item, std::string_view contextKey, Zeros zeros);
StatTopic OfRole(std::string_view stat);  // "stats_ship_role_fighter"
StatTopic OfSpawnedShip(const std::string& ship);
// for an item that has an effect under a condition, or a list of such items
StatTopic OfTrigger(const std::string& item, const std::string& other);
StatTopic OfConditionalWeapon(const std::string& weapon, const std::string& other);
StatTopic OfConditionalWeapons(const std::string& list, const std::string& others);

bool IsConditionalTrigger(std::string_view stat);
bool IsConditionalWeapon(const Context& item);

}  // namespace StatTopics
}  // namespace qd
